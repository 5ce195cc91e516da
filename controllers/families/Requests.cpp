#include "controllers/families/Requests.h"

void crc16::AddCheck(Frame& frame, CheckOrder order)
{
    if (order == CheckOrder::HighFirst)
        AddCrc16BE(frame);
    else
        AddCrc16LE(frame);
}

Frame crc16::BuildRequest(CheckOrder order, int code, int index, int key, int secondKey)
{
    Frame frame = {0x02, 0x08, std::uint8_t(code), std::uint8_t(index), std::uint8_t(key), std::uint8_t(secondKey)};
    AddCheck(frame, order);
    return frame;
}

// The gas heat pumps, which put the low byte first, also want an index.
Frame crc16::BuildIdentifyRequest(CheckOrder order, Code code)
{
    return BuildRequest(order, code, order == CheckOrder::LowFirst ? kFirstIndex : 0, 0);
}

Frame page14::BuildRequest(int command, int argument)
{
    Frame frame = {0x02, 0x0E, std::uint8_t(command), std::uint8_t(argument), 0, 0, 0, 0, 0, 0, 0, 0, 0};
    AddCrc8(frame);
    return frame;
}

Frame modbus::BuildRequest(int function, int first, int count)
{
    const auto byte = [](int value) { return std::uint8_t(value); };
    Frame frame = {kSlave, byte(function), byte(first >> 8), byte(first), byte(count >> 8), byte(count)};
    AddCrc16Modbus(frame);
    return frame;
}

Frame modbus::BuildCoilRequest(int coil, bool on)
{
    return BuildRequest(kWriteCoil, coil, on ? 0xFF00 : 0);
}

Frame modbus::BuildIdentifyRequest()
{
    return BuildRequest(kReadInputs, 1, 50);
}
