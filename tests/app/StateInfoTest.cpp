#include "proto/LinkState.h"
#include "tests/app/MainWindow.h"

namespace
{
class StatusPanel : public MainWindow
{
protected:
    void SetUp() override
    {
        MainWindow::SetUp();
        frame.Create();
        frame.Resize(CMainFrame::kPage);
        frame.Show();
        ASSERT_TRUE(panel.Create(&frame, 0, 0));
    }
    void TearDown() override
    {
        panel.DestroyWindow();
        MainWindow::TearDown();
    }

    CZtStatic& Label(int number) { return dynamic_cast<CZtStatic&>(*panel.Child(number)); }
    std::string Line(int n) { return Label(CStateInfo::kLines + n).GetText(); }
    std::string Lines()
    {
        std::string lines;
        for (int n = 1; !Line(n).empty(); ++n)
            lines += Line(n) + "|";
        return lines;
    }
    std::string Field(int code) { return Label(CStateInfo::kFields + code - 1).GetText(); }
    std::uint32_t ShowItem(int group, int section, int code, int kind, const std::string& text, int unit = 0)
    {
        g_ItemQueue.Post({group, section, 1, code, kind, unit, 0}, text);
        ITEM_MSG item;
        EXPECT_TRUE(g_ItemQueue.Pop(item));
        return panel.ShowInfoItem(item);
    }
    void Status(int category, int code, int times = 1)
    {
        for (int n = 0; n < times; ++n)
            PostToStatus(category, code);
        Application::Pump();
    }
    // The text has this colour somewhere.
    bool Shows(int line, Colour colour)
    {
        const Picture picture = Label(CStateInfo::kLines + line).Snapshot();
        for (int y = 0; y < picture.Extent().height; ++y)
            for (int x = 0; x < picture.Extent().width; ++x)
                if (picture.At({x, y}) == colour)
                    return true;
        return false;
    }

    CStateInfo panel;
};
} // namespace

TEST_F(StatusPanel, TellsOfALinkThatStaysBad)
{
    EXPECT_EQ(Line(0), GetText("TXT_INFO_COMM_WAIT"));
    const struct {
        int code, errors;
        const char* text;
    } cases[] = {
        {kBadLineFrame, 10, "TXT_INFO_CS_ERR"},  {kBadReply, 15, "TXT_INFO_PAGE_ERR"},
        {kBadChecksum, 10, "TXT_INFO_DATA_ERR"}, {kSuspended, 15, "TXT_INFO_COMM_WAIT"},
        {kNoAnswer, 15, "TXT_INFO_COMM_ERR"},    {0x8123, 15, "TXT_INFO_COMM_ERR"},
    };
    for (const auto& c : cases) {
        Status(0, kLinkAlive);
        Status(0, c.code, c.errors - 1);
        // A silent unit is not called connected, though it takes a while until it is called an error.
        EXPECT_EQ(Line(0), GetText(c.code == kNoAnswer ? "TXT_INFO_COMM_WAIT" : "TXT_INFO_COMM_OK")) << c.text;
        Status(0, c.code);
        EXPECT_EQ(Line(0), GetText(c.text));
    }

    // All kinds count together.
    Status(0, kLinkAlive);
    Status(0, kBadLineFrame, 9);
    Status(0, kBadReply, 5);
    EXPECT_EQ(Line(0), GetText("TXT_INFO_COMM_OK"));
    Status(0, kBadReply);
    EXPECT_EQ(Line(0), GetText("TXT_INFO_PAGE_ERR"));
}

TEST_F(StatusPanel, LinesMoveUp)
{
    Status(kRecordingLine, 1);
    Status(kFaultLine, 1);
    Status(kControlLine, 1);
    EXPECT_EQ(Lines(), "Recording|Test run|Control active|");
    Status(kPlaybackLine, 0); // not there
    Status(kRecordingLine, 0);
    Status(9, 1);
    EXPECT_EQ(Lines(), "Test run|Control active|");

    // Nine at most, twice the same too.
    Status(kControlLine, 1, 7);
    Status(kRecordingLine, 1);
    Status(kControlLine, 0, 8);
    EXPECT_EQ(Lines(), "Test run|");
}

TEST_F(StatusPanel, Blinks)
{
    constexpr Colour kGrey = 0x505050, kGreen = 0x59DA50, kRed = 0xFF6464;
    Status(kRecordingLine, 1);
    Advance(1400);
    EXPECT_TRUE(Shows(0, kRed) && Shows(1, kGreen));
    Advance(700);
    EXPECT_TRUE(Shows(0, kGrey) && Shows(1, kGrey));
    g_LinkAlive = 1;
    Advance(700);
    EXPECT_TRUE(Shows(0, kGreen) && Shows(1, kGreen));
}

TEST_F(StatusPanel, ShowsTheModel)
{
    EXPECT_EQ(ShowItem(1, 6, 1, kNumber, "2"), 0u);
    EXPECT_EQ(Field(1), "HEAT");
    EXPECT_EQ(ShowItem(1, 6, 1, kNumber, "7"), 0u);
    EXPECT_EQ(Field(1), "HEAT");
    ShowItem(1, 6, 1, kNumber, "0");
    EXPECT_EQ(Field(1), "OFF");

    const struct {
        const char *text, *shown;
        int error;
    } errors[] = {{"123-2", "123-2", 123}, {"21--", "21", 21}, {"", "", 21}, {"CH05", "CH05", 0}};
    for (const auto& c : errors) {
        ShowItem(1, 6, 3, kLiteral, c.text, c.error ? kAlert : kNormal);
        EXPECT_EQ(Field(3), c.shown);
        EXPECT_EQ(g_nCurrentError, c.error) << c.text;
    }

    EXPECT_EQ(ShowItem(1, 6, 13, kLiteral, "Tower 100%"), 0u);
    EXPECT_EQ(Field(13), "Tower 100%");
    EXPECT_EQ(ShowItem(1, 6, 14, kLiteral, "x"), kNoRow);
    EXPECT_EQ(ShowItem(1, 6, 0, kLiteral, "x"), kNoRow);
    EXPECT_EQ(ShowItem(1, 5, 1, kLiteral, "x"), kWrongSection);
    EXPECT_EQ(ShowItem(2, 6, 1, kLiteral, "x"), kBadGroup);
}

TEST_F(StatusPanel, EveryTextFits)
{
    for (const char* key :
         {"TXT_INFO_COMM_OK", "TXT_INFO_COMM_WAIT", "TXT_INFO_COMM_ERR", "TXT_INFO_COMM_STOP", "TXT_INFO_NO_PORT",
          "TXT_INFO_PORT_IN_USE", "TXT_INFO_PORT_REFUSED", "TXT_INFO_CS_ERR", "TXT_INFO_PAGE_ERR", "TXT_INFO_DATA_ERR",
          "TXT_INFO_DATA_SAVE", "TXT_INFO_DATA_LOAD", "TXT_INFO_DATA_FDD", "TXT_INFO_DATA_CONTROL"})
        EXPECT_LE(MeasureText(GetText(key), {Face::Sans, 11, 700}).width, 125) << key;
    for (const char* units : {"C , kgf/cm2\ngal/m,kBtu/h", "F , kPa\nm3/h,kW"})
        EXPECT_LE(MeasureText(units, {Face::Latin, 7, 400}).width, 56) << units;
    for (int n = 0; n < 17; ++n) {
        const CZtStatic& caption = Label(CStateInfo::kCaptions + n);
        const Rect place = caption.Place();
        const int width = MeasureText(caption.GetText(), {Face::Sans, 10, 500}).width;
        EXPECT_LE(width, 125) << caption.GetText();
        for (int field = 0; field < 13; ++field) {
            const Rect beside = Label(CStateInfo::kFields + field).Place();
            if (beside.top < place.bottom && place.top < beside.bottom)
                EXPECT_LE(place.left + 2 + width, beside.left) << caption.GetText();
        }
    }
}
