#include "platform/ui/Probe.h"
#include "tests/support/WindowTest.h"
#include "tests/ztlib/Panel.h"
#include "ztlib/ZtSheet.h"
#include "ztlib/ZtSlider.h"
#include "ztlib/ZtTinyCombo.h"

namespace
{
enum : int { kSend = 1, kOther, kSwitch, kField, kList, kDisabled, kHidden };
constexpr ZtLook kLook{.picture = 240, .faces = 2};
// Not in the order in which they are read.
constexpr ZtRow kRows[] = {
    {ZtKind::Button, kOther, Rect::At(100, 100, 0, 0), &kLook},
    {ZtKind::Button, kSend, Rect::At(10, 104, 0, 0), &kLook},
    {ZtKind::Button, kDisabled, Rect::At(10, 70, 0, 0), &kLook},
    {ZtKind::Button, kHidden, Rect::At(100, 70, 0, 0), &kLook, "", 0, true},
    {ZtKind::Check, kSwitch, Rect::At(10, 10, 0, 0), &kLook},
    {ZtKind::Edit, kField, Rect::At(100, 8, 80, 20)},
    {ZtKind::Label, 20, Rect::At(200, 8, 80, 20)},
};

class Keyboard : public WindowTest
{
protected:
    void SetUp() override
    {
        WindowTest::SetUp();
        SetPictureSource(PlainPicture);
        panel = std::make_unique<Panel>();
        sheet.Create(*panel, kRows);
        sheet.Button(kDisabled).Enable(false);
        list.Create(kList, panel.get(), 10, 40, 3, 80, true, kLook, {});
        list.SetListActiveItem(1, false);
        list.SetTopIndex(0);
    }
    void TearDown() override
    {
        panel.reset();
        WindowTest::TearDown();
    }
    void Keys(std::initializer_list<Key> keys)
    {
        for (const Key key : keys)
            Probe::PressKey(*panel, key);
    }
    void ShowAnew()
    {
        panel->Show(false);
        panel->Show();
        Application::Pump();
    }

    std::unique_ptr<Panel> panel;
    ZtSheet sheet;
    CZtTinyCombo list;
};
using enum Key;
} // namespace

TEST_F(Keyboard, TabReachesWhatCanBeUsedInReadingOrder)
{
    ShowAnew();
    EXPECT_TRUE(panel->HasFocus());
    Keys({Tab, Space, Tab});
    EXPECT_TRUE(sheet.Check(kSwitch).GetCheck());
    Probe::Type(*panel, "12");
    EXPECT_EQ(sheet.Edit(kField).GetText(), "12");
    Keys({Tab, Tab, Space, Tab, Space, Tab, Space});
    EXPECT_EQ(panel->commands, (std::vector<int>{kSwitch, kSend, kOther, kSwitch}));
    EXPECT_EQ(sheet.Check(kSwitch).Snapshot().At({0, 0}), kHighlightColour);
    Probe::PressKey(*panel, Tab, false, true);
    EXPECT_TRUE(sheet.Button(kOther).HasFocus());
    EXPECT_NE(sheet.Check(kSwitch).Snapshot().At({0, 0}), kHighlightColour);
}

TEST_F(Keyboard, NoStrayKeyPressesAButtonThatSends)
{
    for (int stop = 0; stop < 6; ++stop)
        Keys({Enter, Tab});
    sheet.Button(kSend).Focus();
    Probe::Click(*panel, {400, 300});
    Keys({Space});
    sheet.Button(kSend).Focus();
    ShowAnew();
    Keys({Space, Enter});
    EXPECT_TRUE(panel->commands.empty());

    Probe::Click(sheet.Button(kSend));
    Keys({Space});
    EXPECT_EQ(panel->commands, std::vector<int>{kSend});
}

TEST_F(Keyboard, EnterConfirmsSettings)
{
    panel->SetEnterButton(kSend);
    sheet.Edit(kField).SetText("old");
    ShowAnew();
    Probe::Type(*panel, "new");
    EXPECT_EQ(sheet.Edit(kField).GetText(), "new");
    Keys({Enter, Tab, Tab, Tab, Enter});
    EXPECT_EQ(panel->commands, (std::vector<int>{kSend, kOther}));
    sheet.Button(kSend).Enable(false);
    Keys({Tab, Enter});
    EXPECT_EQ(panel->commands.size(), 2u);
}

TEST_F(Keyboard, AnOpenListHasTheKeysAndGoesWithItsDialog)
{
    panel->SetEnterButton(kSend);
    list.Focus();
    Keys({Down, Down, Enter}); // over the inactive line
    EXPECT_EQ(list.GetTopIndex(), 2);
    EXPECT_EQ(panel->commands, std::vector<int>{kList});

    Keys({Space, Up, Escape});
    EXPECT_FALSE(list.GetList().IsShown());
    EXPECT_EQ(list.GetTopIndex(), 2);
    EXPECT_TRUE(panel->IsShown());
    Keys({Escape});
    EXPECT_FALSE(panel->IsShown());

    panel->Show();
    list.SetDropList(true);
    panel->Show(false);
    EXPECT_FALSE(list.GetList().IsShown());
}

TEST_F(Keyboard, ArrowsMoveASlider)
{
    CZtSlider slider;
    slider.Create(9, panel.get(), 10, 200, {kSliderPicture, 20, 19, 0, 0, 200});
    slider.SetRange(0, 2);
    slider.Focus();
    Keys({Left, Right, Right, Right, Left});
    EXPECT_EQ(panel->messages,
              (std::vector<std::pair<int, Param>>{{kScrollMessage, 1}, {kScrollMessage, 2}, {kScrollMessage, 1}}));
}
