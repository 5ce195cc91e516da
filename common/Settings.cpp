#include "common/Settings.h"

#include <algorithm>

int NormalizeSavePeriod(int period)
{
    return std::clamp(period / 2 * 2, 2, 180);
}
