#include "app/ExportReply.h"
#include "app/ExternalCommLink.h"
#include "tests/app/MainWindow.h"
#include "tests/support/Loopback.h"

namespace
{
using Dialog = ExternalCommLink;
const std::string kVersionEntry = "ODU1.SEC6.TXT_INFO_VARO_VERSION:8.3.6 :";
const std::string kListening = "Listening For Connections!!!";

class Export : public MainWindow
{
protected:
    static void Store(int section, int code, std::string_view text, int kind = kLiteral, int unit = 0)
    {
        g_ItemQueue.Post({1, section, 1, code, kind, unit}, text);
        for (ITEM_MSG item; g_ItemQueue.Pop(item);)
            g_ItemStore.Store(item);
    }
    std::string Text(int label) { return dialog.Sheet().Label(label).GetText(); }
    void Listen(const std::string& on)
    {
        dialog.Sheet().Edit(Dialog::kPort).SetText(on);
        Probe::Click(*dialog.Child(Dialog::kListen));
    }
    int Client()
    {
        const int client = ConnectTo(port);
        EXPECT_TRUE(WaitForNet([this] { return Text(Dialog::kClient) == "127.0.0.1"; }));
        return client;
    }
    static std::string Ask(int client, bool last = false)
    {
        EXPECT_EQ(send(client, "?", 1, MSG_NOSIGNAL), 1);
        if (last)
            shutdown(client, SHUT_WR);
        std::string reply;
        WaitForNet([&] {
            ssize_t count = 0;
            for (char c; (count = read(client, &c, 1)) == 1;)
                reply += c;
            return reply.ends_with(']') || count == 0 || errno != EAGAIN;
        });
        return reply;
    }
    bool Waits()
    {
        return WaitForNet([this] { return Text(Dialog::kClient) == kListening; });
    }

    Dialog dialog;
    int port = 0;
};
} // namespace

TEST_F(Export, TheTextThatClientsRead)
{
    g_System.UnitOfODU = g_System.UnitOfIDU = 2;
    EXPECT_EQ(BuildExportReply(), "[" + kVersionEntry + "]");
    Store(6, 13, "Roof, north");
    EXPECT_EQ(BuildExportReply(), "[" + kVersionEntry + "]") << "it would seem to have no error";
    Store(6, 2, "kPa");
    Store(6, 3, "21-2");
    Store(6, 1, "1", kNumber);
    EXPECT_EQ(BuildExportReply(), "[ODU1..TXT_INFO_DRIVING_MODE:1:IPT_REAL,ODU1..TXT_INFO_ERROR:21-2:IPT_REAL,"
                                  "ODU1..TXT_INFO_MODEL_INFO:Roof/ north:IPT_REAL," +
                                      kVersionEntry + "]");

    Store(6, 4, "TXT_SET_CONNECT_COOLLER", kTextKey);
    EXPECT_NE(BuildExportReply().find("ODU1..TXT_INFO_PRODUCT_TYPE:Cooler:"), std::string::npos);
    Store(6, 4, "");

    // Points of the tables: a number of a cell, a column, a row for each unit.
    Store(1, 101, "High", kLiteral, 85);
    Store(1, 102, "2800/2790", kNumber);
    Store(5, 201, "Fan", kLiteral, 91);
    Store(5, 203, "950", kNumber);
    Store(2, 104, "7", kNumber);
    const ExportPoint points[] = {{1, 1, 1, 1, "P"}, {5, 1, 2, 1, "F"}, {2, 1, 0, 4, "E"}};
    EXPECT_EQ(BuildExportReply(points), "[ODU1..P:2800:UNIT_KPA,ODU2..P:2790:UNIT_KPA,ODU2..F:950:IPT_RPM,"
                                        "IDU1..E:7:IPT_REAL," +
                                            kVersionEntry + "]");
    Store(1, 102, "-/2790", kNumber); // a silent unit has no entry
    EXPECT_TRUE(BuildExportReply(points).starts_with("[ODU2..P:2790:"));
    g_bPlayback = 1; // those of a recording are not of now
    EXPECT_EQ(BuildExportReply(), "[" + kVersionEntry + "]");
    g_bPlayback = 0;
    BeginGap(); // the display is paused
    EXPECT_EQ(BuildExportReply(), "[" + kVersionEntry + "]");
    g_Setup.Temp = 1;
    for (const auto& [code, name] :
         {std::pair{4, "UNIT_FTEMP"}, {5, "UNIT_PSI"}, {8, "UNIT_MHFLUX"}, {20, "IPT_STRING"}, {21, "NONE"}})
        EXPECT_EQ(ExportTypeName(code), name);
}

TEST_F(Export, NoClientDoesHarm)
{
    dialog.Toggle(nullptr);
    for (const char* const none : {"0", "-1", "x", "65536"}) {
        Listen(none);
        EXPECT_EQ(Text(Dialog::kTrouble), "Please check the port number.") << none;
    }
    ServerSocket other;
    ASSERT_TRUE(other.Listen(0));
    port = other.Port();
    Listen(std::to_string(port));
    EXPECT_TRUE(Text(Dialog::kTrouble).starts_with("Unable to Listen on that port"));
    Probe::KeepPicture(dialog, "export-port-in-use");
    other.Close();
    dialog.Sheet().Edit(Dialog::kAddress).SetText("localhost?"); // must not come to mean all addresses
    Listen(std::to_string(port));
    EXPECT_EQ(Text(Dialog::kClient), "");
    dialog.Sheet().Edit(Dialog::kAddress).SetText("127.0.0.1");
    Listen(std::to_string(port));
    ASSERT_EQ(Text(Dialog::kClient), kListening);

    int client = Client();
    EXPECT_EQ(Ask(client), "[" + kVersionEntry + "]");
    Probe::KeepPicture(dialog, "export");
    const int second = ConnectTo(port);
    EXPECT_TRUE(WaitForNet([&] {
        char byte;
        return read(second, &byte, 1) == 0 || errno == ECONNRESET;
    }));
    close(second);
    Store(6, 1, "1");
    Store(6, 12, std::string(200, 'T'));
    const std::string reply =
        "[ODU1..TXT_INFO_DRIVING_MODE:1:IPT_REAL,ODU1..TXT_INFO_SITENAME:" + std::string(200, 'T') + ":IPT_REAL," +
        kVersionEntry + "]";
    EXPECT_EQ(Ask(client), reply);

    // One that resets the connection in the midst of its question.
    EXPECT_EQ(send(client, "?", 1, MSG_NOSIGNAL), 1);
    const linger atOnce{1, 0};
    setsockopt(client, SOL_SOCKET, SO_LINGER, &atOnce, sizeof atOnce);
    close(client);
    EXPECT_TRUE(Waits());

    // One that asks and asks, and never reads.
    client = Client();
    const std::string flood(1 << 20, '?');
    EXPECT_TRUE(WaitForNet([&] {
        send(client, flood.data(), flood.size(), MSG_NOSIGNAL);
        return Text(Dialog::kClient) == kListening;
    }));
    EXPECT_EQ(Text(Dialog::kTrouble), GetText("TXT_EXPORT_UNREAD"));
    close(client);

    client = Client();
    EXPECT_EQ(Ask(client), reply);
    Probe::Click(*dialog.Child(Dialog::kDisconnect));
    EXPECT_TRUE(WaitForNet([&] {
        char byte;
        return read(client, &byte, 1) == 0;
    }));
    close(client);
    EXPECT_EQ(Text(Dialog::kClient), "");
    EXPECT_TRUE(boxes.empty());
}

// He chooses another model or plays a recording, and the building's computer goes on asking.
TEST_F(Export, OutlivesThePages)
{
    Open(Type::Aeris5);
    const auto window = [this] {
        const auto all = Probe::PopUps(view);
        return dynamic_cast<Dialog*>(*std::ranges::find_if(all, [](Window* w) { return dynamic_cast<Dialog*>(w); }));
    };
    {
        ServerSocket free;
        ASSERT_TRUE(free.Listen(0));
        port = free.Port();
    }
    view.OpenTool(Tool::ExportServer);
    window()->Sheet().Edit(Dialog::kPort).SetText(std::to_string(port));
    Probe::Click(*window()->Child(Dialog::kListen));
    SendToView(kViewRebuild, 0);
    EXPECT_EQ(window()->Sheet().Label(Dialog::kClient).GetText(), kListening);
}

// A script connects, asks, and leaves, faster than the window looks.
TEST_F(Export, AHastyClientIsServed)
{
    dialog.Toggle(nullptr);
    {
        ServerSocket free;
        ASSERT_TRUE(free.Listen(0));
        port = free.Port();
    }
    Listen(std::to_string(port));
    const std::string reply = "[" + kVersionEntry + "]";

    int client = Client();
    for (const bool lastWord : {false, true}) {
        if (lastWord)
            send(client, "bye", 3, MSG_NOSIGNAL);
        close(client);
        client = ConnectTo(port);
        EXPECT_EQ(Ask(client), reply) << "it is no second client";
    }
    EXPECT_EQ(Ask(client, true), reply) << "the end of its question is not the end of its listening";
    close(client);
    EXPECT_TRUE(Waits());
    EXPECT_EQ(Text(Dialog::kTrouble), "");
}
