#include "tests/peer/PeerRegisters.h"

#include "platform/core/Text.h"
#include "proto/FrameCodes.h"

#include <cmath>

namespace
{
// Empty unless all consist of these characters.
std::vector<std::string_view> Words(std::string_view text, std::string_view allowed)
{
    std::vector<std::string_view> words;
    if (text.find_first_not_of(allowed) == text.npos)
        for (const std::string_view word : Split(text, ' '))
            if (!word.empty())
                words.push_back(word);
    return words;
}
} // namespace

bool PeerRegisters::ReadValues(std::string_view text)
{
    const auto words = Words(text, "0123456789 -~");
    if (words.size() < 3)
        return false;
    Place place = {ParseInt(words[0]), ParseInt(words[1])};
    for (const std::string_view word : std::span(words).subspan(2)) {
        const std::size_t wave = word.find('~');
        values[place] = {ParseInt(word), wave == word.npos ? 0 : ParseInt(word.substr(wave + 1))};
        ++place.second;
    }
    return place.first >= modbus::kReadDiscrete && place.first <= modbus::kReadInputs;
}

bool PeerRegisters::ReadCoil(std::string_view text)
{
    const auto words = Words(text, "0123456789 -+=!");
    if (words.size() != 4)
        return false;
    const std::string_view what = words[3];
    coils[ParseInt(words[0])] = {{ParseInt(words[1]), ParseInt(words[2])},
                                 what[0] == '-' ? '+' : what[0],
                                 ParseInt(what[0] == '-' ? what : what.substr(1))};
    return what.find_first_of("-+=!") == 0;
}

std::vector<std::uint8_t> PeerRegisters::Reply(std::span<const std::uint8_t> request, double wave)
{
    const int function = request[1], first = request[2] << 8 | request[3], count = request[4] << 8 | request[5];
    if (function == modbus::kWriteCoil) {
        if (const auto coil = coils.find(first); coil != coils.end() && count != 0) {
            const Effect& effect = coil->second;
            int& value = values[effect.place].value;
            value = effect.how == '!' ? !value : effect.amount + (effect.how == '+' ? value : 0);
        }
        return {request.begin(), request.begin() + 6};
    }
    const int bytes = function == modbus::kReadDiscrete ? (count + 7) / 8 : 2 * count;
    std::vector<std::uint8_t> reply = {request[0], request[1], std::uint8_t(bytes)};
    reply.resize(std::size_t(3 + bytes));
    for (int n = 0; n < count; ++n) {
        const Value& held = values[{function, first + n}];
        const int value = held.value + int(std::lround(held.swing * wave));
        if (function == modbus::kReadDiscrete) {
            reply[3 + n / 8] |= std::uint8_t((value != 0) << n % 8);
        } else {
            reply[3 + 2 * n] = std::uint8_t(value >> 8);
            reply[4 + 2 * n] = std::uint8_t(value);
        }
    }
    return reply;
}
