#include "platform/core/SerialPort.h"

#include "platform/core/Clock.h"

#include <gtest/gtest.h>

#include <numeric>
#include <thread>
#include <vector>

#include <fcntl.h>
#include <unistd.h>

namespace
{
using Bytes = std::vector<std::uint8_t>;

// The far end of a line, as a pseudo-terminal.
class Line : public testing::Test
{
protected:
    Line()
    {
        grantpt(far);
        unlockpt(far);
        name = ptsname(far);
    }
    ~Line() override { Unplug(); }
    void Unplug()
    {
        if (far >= 0)
            close(far);
        far = -1;
    }
    Bytes ReadFar(std::size_t count)
    {
        Bytes bytes(count);
        for (std::size_t have = 0; have < count;) {
            const ssize_t n = read(far, bytes.data() + have, count - have);
            if (n <= 0)
                return {};
            have += n;
        }
        return bytes;
    }
    int far = posix_openpt(O_RDWR | O_NOCTTY);
    std::string name;
    SerialPort port;
    std::uint8_t buffer[256];
};
} // namespace

TEST_F(Line, CarriesEveryByteBothWays)
{
    Bytes all(256);
    std::iota(all.begin(), all.end(), 0); // also those that a terminal would take for commands
    for (const int baud : {1200, 2400, 4800, 9600, 19200, 38400, 57600, 115200}) {
        ASSERT_TRUE(port.Open(name, baud)) << baud;
        EXPECT_EQ(port.Write(all, 1000), 256);
        EXPECT_EQ(ReadFar(256), all);
        ASSERT_EQ(write(far, all.data(), all.size()), 256);
        Bytes got;
        for (int n; got.size() < all.size() && (n = port.Read(buffer, 1000)) > 0;)
            got.insert(got.end(), buffer, buffer + n);
        EXPECT_EQ(got, all);
    }
    EXPECT_EQ(port.Read(buffer, 1), 0);
}

TEST_F(Line, IsOpenedForUsAlone)
{
    ASSERT_TRUE(port.Open(name, 9600));
    SerialPort second;
    EXPECT_FALSE(second.Open(name, 9600));
    port.Close();
    port.Close();
    EXPECT_TRUE(second.Open(name, 9600));
    EXPECT_FALSE(port.Open(name, 9600));
    EXPECT_EQ(port.Read(buffer, 1000), -1);
    EXPECT_EQ(port.Write(Bytes{1}, 1000), 0);
}

TEST_F(Line, RefusesWhatIsNoLine)
{
    for (const char* wrong : {"/dev/null", "/dev/none", "/etc/passwd", "/", "", "COM", "COM0", "COMx", "passwd"})
        EXPECT_FALSE(port.Open(wrong, 9600)) << wrong;
    EXPECT_FALSE(port.Open(name, 9601));
    EXPECT_FALSE(port.IsOpen());
    EXPECT_EQ(SerialPort::DevicePath("COM3"), "/dev/ttyS2");
    EXPECT_EQ(SerialPort::DevicePath("com12"), "/dev/ttyS11");
    EXPECT_EQ(SerialPort::DevicePath("/dev/ttyUSB0"), "/dev/ttyUSB0");
}

TEST_F(Line, DiscardsWhatWaits)
{
    ASSERT_TRUE(port.Open(name, 9600));
    ASSERT_EQ(write(far, "old", 3), 3);
    EXPECT_EQ(port.Write(Bytes{'o'}, 100), 1);
    while (port.Read({buffer, 1}, 1000) == 0) {
    }
    port.Discard();
    ASSERT_EQ(write(far, "new", 3), 3);
    EXPECT_EQ(port.Read(buffer, 1000), 3);
    EXPECT_EQ(buffer[0], 'n');
}

TEST_F(Line, WriteGivesUpInTime)
{
    ASSERT_TRUE(port.Open(name, 9600));
    const Bytes much(1 << 20); // nobody reads it
    const int sent = port.Write(much, 30);
    EXPECT_GT(sent, 0);
    EXPECT_LT(sent, 1 << 20);
}

TEST_F(Line, TellsOfAPulledPlug)
{
    ASSERT_TRUE(port.Open(name, 9600));
    std::thread pull([&] {
        Pause(20);
        Unplug();
    });
    EXPECT_EQ(port.Read(buffer, 10'000), -1);
    pull.join();
    EXPECT_EQ(port.Read(buffer, 10'000), -1);
    EXPECT_EQ(port.Write(Bytes{1, 2}, 100), 0);
    port.Close();
    EXPECT_FALSE(port.Open(name, 9600));
}

TEST_F(Line, CloseAndInterruptEndAWaitingRead)
{
    const std::int64_t begin = NowMs();
    for (int i = 0; i < 50; ++i) {
        ASSERT_TRUE(port.Open(name, 9600));
        std::thread reader([&] {
            std::uint8_t bytes[16];
            while (port.Read(bytes, 10'000) >= 0) {
            }
        });
        if (i % 2)
            Pause(1);
        port.Interrupt();
        std::thread closer([&] { port.Close(); });
        port.Close();
        reader.join();
        closer.join();
        EXPECT_FALSE(port.IsOpen());
    }
    EXPECT_LT(NowMs() - begin, 9'000);
    ASSERT_TRUE(port.Open(name, 9600));
    port.Interrupt();
    EXPECT_EQ(port.Read(buffer, 10'000), 0);
    EXPECT_EQ(port.Read(buffer, 1), 0) << "one call ends one wait";
}
