#include "platform/ui/Probe.h"
#include "tests/support/WindowTest.h"
#include "tests/ztlib/Panel.h"
#include "tests/ztlib/SamePixels.h"
#include "ztlib/ZtDTabCtrl.h"
#include "ztlib/ZtLogEdit.h"
#include "ztlib/ZtSheet.h"
#include "ztlib/ZtSlider.h"
#include "ztlib/ZtTinyCombo.h"

#include <gtest/gtest.h>

class ZtControls : public WindowTest
{
protected:
    void SetUp() override
    {
        WindowTest::SetUp();
        SetPictureSource(PlainPicture);
        panel = std::make_unique<Panel>();
    }
    void TearDown() override
    {
        panel.reset();
        WindowTest::TearDown();
    }

    std::unique_ptr<Panel> panel;
};

constexpr Point kOn = {5, 5}, kBeside = {95, 300};
constexpr ZtLook kTab{.picture = 250, .faces = 2};

TEST_F(ZtControls, FacesFollowTheState)
{
    const struct {
        int faces;
        bool disabledThird;
        int normal, hover, held, heldOutside, disabled; // faces in the order of the picture; -1: a pale one
    } cases[] = {
        {2, false, 0, 0, 1, 0, -1}, {3, false, 0, 2, 1, 0, -1}, {3, true, 0, 0, 1, 0, 2},
        {4, false, 0, 2, 1, 0, 3},  {4, true, 0, 3, 1, 0, 2},
    };
    for (const auto& c : cases) {
        CZtButton button;
        ASSERT_TRUE(button.Create(1, panel.get(), 0, 0,
                                  {.picture = c.faces * 100 + 20, .faces = c.faces, .disabledThird = c.disabledThird}));
        EXPECT_EQ(FaceOf(button), c.normal);
        Probe::Move(button, kOn);
        EXPECT_EQ(FaceOf(button), c.hover) << c.faces << c.disabledThird;
        Probe::Press(button, kOn);
        EXPECT_EQ(FaceOf(button), c.held);
        Probe::Move(button, kBeside);
        EXPECT_EQ(FaceOf(button), c.heldOutside);
        Probe::Release(button, kBeside);
        button.Enable(false);
        EXPECT_EQ(FaceOf(button), c.disabled);
        Probe::Click(button);
        button.Enable();
        EXPECT_EQ(FaceOf(button), c.normal);
    }
    EXPECT_TRUE(panel->commands.empty());
}

TEST_F(ZtControls, PictureGivesTheSize)
{
    CZtButton button;
    EXPECT_FALSE(button.Create(1, panel.get(), 0, 0)); // no picture
    EXPECT_TRUE(button.SetImageList(330, 3));
    EXPECT_FALSE(button.SetImageList(530, 5));
    ASSERT_TRUE(button.Create(1, panel.get(), 7, 8));
    EXPECT_FALSE(button.Create(1, panel.get(), 0, 0));
    EXPECT_EQ(button.Place(), Rect::At(7, 8, 30, 10));
    button.SetImageList(240, 2);
    EXPECT_EQ(button.Place(), Rect::At(7, 8, 40, 10));

    CZtStatic label;
    label.SetImageList(320, 3);
    ASSERT_TRUE(label.Create(2, panel.get(), Rect::At(0, 50, 0, 0)));
    EXPECT_EQ(label.Place().Extent(), (Size{20, 10}));
    for (auto [index, shown] : {std::pair{2, 2}, {3, 0}, {-1, 2}, {1, 1}}) {
        EXPECT_TRUE(label.SetBkIndex(index));
        EXPECT_EQ(FaceOf(label), shown);
    }
    label.SetBkImageList(330, 3); // begins with its first frame
    EXPECT_EQ(std::pair(label.GetBkIndex(), label.Place().Width()), std::pair(0, 30));
    label.SetBkImage(0);
    EXPECT_FALSE(label.SetBkIndex(0) || label.SetAnimation(100));
}

TEST_F(ZtControls, ClickMayDestroyTheControl)
{
    for (bool check : {false, true}) {
        ZtSheet sheet;
        static constexpr ZtLook look{.picture = 320, .faces = 3};
        const ZtRow rows[] = {{check ? ZtKind::Check : ZtKind::Button, 7, Rect::At(0, 0, 0, 0), &look, "x"}};
        ASSERT_TRUE(sheet.Create(*panel, rows));
        panel->onCommand = [&](int) { sheet.Destroy(); };
        Probe::Click(*panel, kOn);
        EXPECT_EQ(sheet.Any(7), nullptr);
        panel->onCommand = nullptr;
    }
    EXPECT_EQ(panel->commands, (std::vector{7, 7}));

    CZtButton button;
    button.SetImageList(320, 3);
    button.Create(1, panel.get(), 0, 0);
    Probe::Click(button);
    Probe::Click(button); // a quick second one counts
    Probe::Press(button, kOn);
    Probe::Release(button, kBeside);
    EXPECT_EQ(panel->commands, (std::vector{7, 7, 1, 1}));
}

TEST_F(ZtControls, RadioButtonsClearTheirGroup)
{
    CZtCheck box[5];
    const int groups[] = {7, 7, 7, 8, 0};
    for (int i = 0; i < 5; ++i) {
        box[i].SetImageList(220, 2);
        ASSERT_TRUE(box[i].Create(i, panel.get(), 0, 20 * i, groups[i], i == 2));
    }
    auto states = [&] {
        std::string text;
        for (const CZtCheck& b : box)
            text += b.GetCheck() ? '1' : '0';
        return text;
    };
    std::string seen; // what the parent reads while it handles the click
    panel->onCommand = [&](int) { seen = states(); };
    const struct {
        int click;
        const char* states;
    } steps[] = {{0, "10000"}, {3, "10010"}, {4, "10011"}, {1, "01011"},
                 {1, "01011"}, {2, "00111"}, {2, "00011"}, {4, "00010"}};
    for (const auto& step : steps) {
        Probe::Click(box[step.click]);
        EXPECT_EQ(seen, step.states) << step.click;
        seen.clear();
    }
    box[3].SetCheck(false); // only another one clears it
    EXPECT_TRUE(box[3].GetCheck());
    box[4].Enable(false);
    box[4].SetCheck(true);
    EXPECT_TRUE(box[4].GetCheck());
}

TEST_F(ZtControls, CheckBoxIsAsLargeAsItsCaption)
{
    CZtCheck box;
    box.SetLook({.picture = 215, .faces = 2, .ground = 0x123456, .insets = {4, 0, 0, 0}});
    ASSERT_TRUE(box.Create(1, panel.get(), 0, 0));
    EXPECT_EQ(box.Place().Width(), 15);
    box.SetText("Cooling");
    const Size text = MeasureText("Cooling", Font{});
    EXPECT_EQ(box.Place().Extent(), (Size{15 + 4 + text.width, std::max(10, text.height)}));
    EXPECT_EQ(box.Snapshot().At({17, 0}), 0x123456u);
    box.SetFont({Face::Sans, 14});
    EXPECT_EQ(box.GetWidth(), 15 + 4 + MeasureText("Cooling", {Face::Sans, 14}).width);
    Probe::Click(box, {30, 5}); // the caption belongs to it
    EXPECT_TRUE(box.GetCheck());
}

TEST_F(ZtControls, LabelsLetThePointerThroughOrTellOfClicks)
{
    CZtButton below;
    below.SetImageList(240, 2);
    below.Create(1, panel.get(), 0, 0);
    CZtStatic label;
    label.Create(2, panel.get(), Rect::At(0, 0, 40, 10));
    Probe::Click(label);
    label.EnableClick();
    Probe::Click(label);
    Probe::Press(label, kOn);
    Probe::Release(label, kBeside);
    EXPECT_EQ(panel->commands, (std::vector{1, 2}));
}

// The words of another language may be longer than the place that was made for ours.
TEST_F(ZtControls, ATextThatFindsNoRoomIsWrittenSmaller)
{
    const std::string text = "IIIIIIIIII";
    const ZtLook look{.font = {Face::Sans, 10, 700}, .ground = kWhite};
    const Size size = MeasureText(text, look.font);
    CZtStatic label;
    label.Create(1, panel.get(), Rect::At(0, 0, size.width * 3 / 4, size.height), look);
    label.SetText(text);
    const Picture picture = label.Snapshot();
    int letters = 0;
    for (int x = 0; x < picture.Extent().width; ++x) {
        const auto isInk = [&](int at) { return at >= 0 && (picture.At({at, size.height / 2}) & 0xFF) < 0xA0; };
        letters += isInk(x) && !isInk(x - 1);
    }
    EXPECT_EQ(letters, int(text.size()));
}

class CountedLabel : public CZtStatic
{
public:
    int paints = 0;

protected:
    void OnPaint(Canvas& canvas) override
    {
        ++paints;
        CZtStatic::OnPaint(canvas);
    }
};

TEST_F(ZtControls, WhatChangesNothingRepaintsNothing)
{
    CountedLabel label;
    constexpr ZtLook look{.picture = 230, .faces = 2, .text = kWhite};
    ASSERT_TRUE(label.Create(1, panel.get(), Rect::At(0, 0, 30, 10), look));
    label.SetText("12.5");
    Application::Pump();
    const auto set = [&](std::string_view text, int frame) {
        label.SetLook(look);
        label.SetText(text);
        label.SetTextColor(kWhite);
        label.SetBkIndex(frame);
        Application::Pump();
    };
    label.paints = 0;
    set("12.5", 0);
    EXPECT_EQ(label.paints, 0);
    set("12.6", 0);
    EXPECT_EQ(label.paints, 1);
    set("12.6", 1);
    EXPECT_EQ(label.paints, 2);
}

TEST_F(ZtControls, TabsShowTheirPages)
{
    CZtTabCtrl tabs;
    EXPECT_FALSE(tabs.Create(9, panel.get(), {}, 3, kTab, 1025));
    EXPECT_FALSE(tabs.Create(9, panel.get(), {}, 3, kTab, 3, 3));
    ASSERT_TRUE(tabs.Create(9, panel.get(), {}, 3, kTab, 3, 1));
    EXPECT_EQ(tabs.Place().Width(), 156);
    CZtDialog pages[2];
    for (CZtDialog& page : pages)
        page.Create(panel.get(), 0, 50, 100, 100, false);
    tabs.SetTab(0, &pages[0], "one");
    tabs.SetTab(1, &pages[1], "two");
    tabs.SetTab(2, &pages[1]); // two tabs, one page
    auto shown = [&] { return std::pair(pages[0].IsShown(), pages[1].IsShown()); };
    EXPECT_EQ(shown(), std::pair(false, true));
    Probe::Click(tabs, {110, 5});
    EXPECT_EQ(tabs.GetActive(), 2);
    EXPECT_EQ(shown(), std::pair(false, true));
    Probe::Click(tabs, {110, 5}); // active already
    Probe::Click(tabs, {51, 5});  // the gap
    Probe::Click(tabs, {5, 5});
    EXPECT_EQ(shown(), std::pair(true, false));
    EXPECT_EQ(panel->commands, (std::vector{9, 9}));
    EXPECT_TRUE(tabs.SetActive(1));
    EXPECT_FALSE(tabs.SetActive(3) || tabs.SetActive(-1));
    Application::Pump();
    EXPECT_EQ(panel->commands.size(), 2u);
    EXPECT_EQ(tabs.GetText(0) + tabs.GetText(1) + tabs.GetText(2) + tabs.GetText(3), "onetwo");
}

TEST_F(ZtControls, ArrowsStepInsideTheActiveTab)
{
    CZtDTabCtrl tabs;
    ASSERT_TRUE(tabs.Create(9, panel.get(), {}, 0, kTab, {310, 308, {2, 0}}, 3));
    const struct {
        int x, active, direction;
    } clicks[] = {{3, 0, -1}, {45, 0, 1}, {103, 2, 0}, {103, 2, -1}, {145, 2, 1}, {45, 0, 0}};
    for (const auto& c : clicks) {
        Probe::Click(tabs, {c.x, 5});
        EXPECT_EQ(std::pair(tabs.GetActive(), tabs.GetDirection()), std::pair(c.active, c.direction)) << c.x;
    }
    EXPECT_EQ(panel->commands, std::vector(6, 9));
}

static void Fill(CZtTinyCombo& combo, std::initializer_list<const char*> texts)
{
    int item = 0;
    for (const char* text : texts)
        combo.SetListString(item++, text);
}

TEST_F(ZtControls, DropListTakesTheChoice)
{
    CZtTinyCombo combo;
    combo.SetImageList(360, 3);
    ASSERT_TRUE(combo.Create(4, panel.get(), 10, 10, 5, -1));
    Fill(combo, {"R22", "R410A", "r410a", "R32", "none"});
    combo.SetListActiveItem(3, false);
    CZtTinyList& list = combo.GetList();
    EXPECT_EQ(list.Place().Extent(), (Size{60, 96}));
    EXPECT_TRUE(combo.SetTopIndex(0));
    EXPECT_FALSE(combo.SetTopIndex(5) || combo.SetTopIndex(-1));
    EXPECT_EQ(combo.GetText(), "R22");
    EXPECT_EQ(combo.FindString("r410a") * 10 + combo.FindStringNoCase("r410a"), 21);

    Probe::Click(combo);
    EXPECT_TRUE(combo.IsDropList() && list.IsShown());
    EXPECT_EQ(list.GetCursorItem(), 0);
    EXPECT_EQ(list.ScreenPlace().Corner(), combo.ToScreen({0, 10}));
    Probe::Click(list, {20, 3 + 3 * 18 + 5}); // not active
    EXPECT_TRUE(combo.IsDropList() && panel->commands.empty());
    Probe::Click(list, {20, 3 + 2 * 18 + 5});
    EXPECT_FALSE(combo.IsDropList() || list.IsShown());
    EXPECT_EQ(combo.GetText(), "r410a");
    EXPECT_EQ(combo.GetTopIndex() * 10 + combo.GetLastClickItem(), 22);
    EXPECT_EQ(panel->commands, std::vector{4});

    Probe::Click(combo);
    Probe::Click(combo); // a press on the open one closes it
    EXPECT_FALSE(combo.IsDropList());
    Probe::Click(combo);
    Probe::Click(*panel, kBeside);
    EXPECT_FALSE(combo.IsDropList());
    combo.Enable(false);
    combo.SetDropList(true);
    EXPECT_FALSE(combo.IsDropList());

    // Made anew with fewer items it has forgotten the choice.
    combo.DestroyWindow();
    ASSERT_TRUE(combo.Create(4, panel.get(), 10, 10, 1, 0));
    EXPECT_EQ(combo.GetTopIndex(), -1);
    combo.SetListString(0, "as wide as this line needs it");
    EXPECT_GT(list.Place().Width(), MeasureText("as wide as this line needs it", Font{}).width);
}

TEST_F(ZtControls, ListFitsItsLook)
{
    CZtTinyList list;
    ASSERT_TRUE(list.Create(1, panel.get(), 0, 0, 3, 0, false));
    list.SetListString(2, "the longest");
    const auto room = [&](const Font& font) { return MeasureText("the longest", font).width; };
    EXPECT_EQ(list.Place().Extent(), (Size{room({}) + 18, 3 * 18 + 6}));
    EXPECT_TRUE(list.SetFont({Face::Sans, 12}));
    EXPECT_FALSE(list.SetFont({Face::Sans, 0}));
    list.SetMargin(1, 4, 1, -4);
    list.SetPadding(10);
    list.SetBorder(2, kBlack);
    EXPECT_EQ(list.Place().Extent(), (Size{room({Face::Sans, 12}) + 26, 3 * (4 + 16 + 2) + 8}));
    list.SetLineHeight(30);
    EXPECT_EQ(list.Place().Height(), 3 * 30 + 8);
    Probe::Click(list, {20, 92}); // the last line can be reached
    EXPECT_EQ(list.GetLastClickItem(), 2);
}

TEST_F(ZtControls, FieldShowsTheBeginningOfALongText)
{
    CZtEdit edit;
    ASSERT_TRUE(edit.Create(1, panel.get(), Rect::At(0, 0, 60, 20)));
    edit.SetText("Distributor of the south");
    const Picture south = edit.Snapshot();
    edit.SetText("Distributor of the north");
    EXPECT_TRUE(SamePixels(south, edit.Snapshot()));
}

TEST_F(ZtControls, MenuBarFollowsThePointer)
{
    CZtTinyCombo menus[3];
    for (int i = 0; i < 3; ++i) {
        menus[i].SetImageList(360, 3);
        ASSERT_TRUE(menus[i].Create(i, panel.get(), 60 * i, 0, 2, 0, false));
        Fill(menus[i], {"first", "second"});
        menus[i].SetText("Menu");
        if (i < 2)
            menus[i].SetChain(&menus[0]);
    }
    auto open = [&] { return menus[0].IsDropList() + 2 * menus[1].IsDropList() + 4 * menus[2].IsDropList(); };
    Probe::Move(menus[1], kOn);
    EXPECT_EQ(open(), 0);
    Probe::Click(menus[0]);
    Probe::Move(menus[1], kOn);
    EXPECT_EQ(open(), 2);
    Probe::Move(menus[2], kOn); // belongs to no bar
    EXPECT_EQ(open(), 2);
    Probe::Click(menus[1].GetList(), {20, 30});
    EXPECT_EQ(open(), 2); // the parent closes it
    EXPECT_EQ(menus[1].GetText() + std::to_string(menus[1].GetLastClickItem()), "Menu1");
    menus[1].SetDropList(false);
    EXPECT_EQ(panel->commands, std::vector{1});
}

TEST_F(ZtControls, SliderTurnsPlacesIntoPositions)
{
    constexpr ZtSliderLook look{kSliderPicture, 20, 19, 10, 5, 200, true};
    constexpr int kNotify = kUserMessage + 1;
    CZtSlider slider;
    ZtSliderLook bad = look;
    bad.trackHeight = 30; // no room for the thumb's picture
    EXPECT_FALSE(slider.Create(3, panel.get(), 0, 0, bad));
    ASSERT_TRUE(slider.Create(3, panel.get(), 0, 0, look));
    slider.SetNotify(kNotify);
    auto thumb = [&] {
        const Picture picture = slider.Snapshot();
        for (int x = 0; x < 300; ++x)
            if (picture.At({x, 6}) == kThumb)
                return x;
        return -1;
    };
    using Told = std::vector<std::pair<int, Param>>;

    slider.SetRange(1000, 0);
    slider.SetPos(500);
    EXPECT_EQ(thumb(), 110);
    slider.SetGaugePos(250);
    EXPECT_EQ(slider.Snapshot().At({59, 6}), kGauge);
    EXPECT_EQ(slider.Snapshot().At({60, 6}), kTrack);
    Probe::Press(slider, {115, 10});
    Probe::Move(slider, {65, 10});
    slider.SetPos(700); // not while it is held
    EXPECT_EQ(std::pair(slider.GetPos(), thumb()), std::pair(250, 60));
    Probe::Release(slider, {65, 10});
    EXPECT_EQ(panel->messages, (Told{{kNotify, 1}, {kScrollMessage, 250}, {kNotify, 0}}));

    panel->messages.clear();
    Probe::Click(slider, {250, 10}); // beside the thumb
    EXPECT_EQ(panel->messages, (Told{{kNotify, 0}}));

    // The parent refuses the move.
    panel->onMessage = [&](int message) {
        if (message == kScrollMessage)
            slider.ResetPos();
    };
    Probe::Press(slider, {65, 10});
    Probe::Move(slider, {165, 10});
    EXPECT_EQ(std::pair(slider.GetPos(), thumb()), std::pair(250, 60));
    Probe::Release(slider, {165, 10});
    panel->onMessage = nullptr;

    slider.SetRange(0, 2'000'000'000);
    EXPECT_EQ(thumb(), 10);
    slider.SetPos(1'500'000'000);
    EXPECT_EQ(thumb(), 160);
    panel->messages.clear();
    Probe::Drag(slider, {165, 10}, {900, 10});
    EXPECT_EQ(panel->messages[panel->messages.size() - 2], (std::pair(kScrollMessage, Param(2'000'000'000))));
}

TEST_F(ZtControls, ScrollBarHasItsLengths)
{
    const ZtScrollSpans s = CalcScrollSpans(200, 16, 100, 10, 45);
    EXPECT_EQ(std::tuple(s.arrow, s.thumb, s.thumbSize), std::tuple(16, 88, 24));
    EXPECT_FALSE(CalcScrollSpans(40, 16, 100, 10, 0).CanScroll());
    EXPECT_FALSE(CalcScrollSpans(200, 16, 10, 10, 0).CanScroll());
    EXPECT_EQ(CalcScrollSpans(20, 16, 100, 10, 0).arrow, 10);
}

TEST_F(ZtControls, ScrollBarMovesTheLog)
{
    CZtLogEdit log;
    ASSERT_TRUE(log.Create(1, panel.get(), Rect::At(0, 0, 160, 200)));
    ASSERT_TRUE(ZtLoadScroll(log, kScrollPicture));
    EXPECT_FALSE(ZtLoadScroll(log, kScrollPicture));
    auto& bar = *dynamic_cast<CZtScrollWnd*>(log.Children().back());
    EXPECT_EQ(bar.Place(), Rect::At(144, 0, 16, 200));
    for (int i = 0; i < 200; ++i)
        log.LogPrintf("line %d\n", i);
    Application::Pump();
    const int end = bar.GetPos();
    EXPECT_GT(end, 150);

    Probe::Press(bar, {8, 8}); // up, once at once, again after 500 ms, then every 100 ms
    EXPECT_EQ(bar.GetPos(), end - 1);
    Advance(500);
    EXPECT_EQ(bar.GetPos(), end - 2);
    Advance(300);
    EXPECT_EQ(bar.GetPos(), end - 5);
    Probe::Move(bar, {8, 60}); // no longer on the arrow
    Advance(300);
    EXPECT_EQ(bar.GetPos(), end - 5);
    Probe::Release(bar, {8, 60});

    Probe::Press(bar, {8, 60}); // pages until the thumb is under the pointer
    Advance(5000);
    const ZtScrollSpans s = CalcScrollSpans(200, 16, 201, 201 - end, bar.GetPos());
    EXPECT_TRUE(s.thumb <= 60 && 60 < s.thumb + s.thumbSize) << s.thumb;
    Probe::Release(bar, {8, 60});
    Probe::Drag(bar, {8, 60}, {8, -500});
    EXPECT_EQ(bar.GetPos(), 0);
    ZtUnloadScroll(log);
    EXPECT_EQ(log.Children().size(), 1u);
}

TEST_F(ZtControls, LogKeepsWholeLinesBelowItsLimit)
{
    CZtLogEdit log;
    ASSERT_TRUE(log.Create(1, panel.get(), Rect::At(0, 0, 160, 100)));
    log.LimitText(20);
    log.LogPrintf("%s\n", "12345678");
    log.LogPrintf("abcdefgh\r\n");
    EXPECT_EQ(log.GetText(), "12345678\nabcdefgh\n");
    log.LogPrintf("%d\n", 99);
    EXPECT_EQ(log.GetText(), "abcdefgh\n99\n");
    log.LogPrintf("0123456789012345678901234567");
    EXPECT_EQ(log.GetText(), "89012345678901234567");
}
