#include "proto/TransferState.h"

bool AnyTransfer()
{
    return g_BlackBoxMode || g_ItrMode || g_ProductInfoRead || g_ItrInfoRead;
}

void ClearReportedTexts()
{
    g_ItrText = {};
    g_OduCapacity = 0;
    g_MainSwVersion = g_EepromSwVersion = {};
    g_OduModelText = g_OduSerialText = g_OduVersion = {};
    g_IduModelText = g_IduSerialText = {};
}
