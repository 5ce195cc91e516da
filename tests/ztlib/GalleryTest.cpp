#include "platform/core/Text.h"
#include "platform/ui/Probe.h"
#include "res/Looks.h"
#include "res/Pictures.h"
#include "tests/support/WindowTest.h"
#include "tests/ztlib/SamePixels.h"
#include "ztlib/ZtDTabCtrl.h"
#include "ztlib/ZtDialog.h"
#include "ztlib/ZtLogEdit.h"
#include "ztlib/ZtSheet.h"
#include "ztlib/ZtSlider.h"
#include "ztlib/ZtTinyCombo.h"

#include <gtest/gtest.h>

#include <random>

// Pictures of all controls for people to look at. What is checked here is that the states can be told apart.
class ZtGallery : public WindowTest
{
protected:
    void SetUp() override
    {
        WindowTest::SetUp();
        InstallPictures();
        window.CreatePopup(nullptr, 900, 640);
    }
    void TearDown() override
    {
        window.DestroyWindow();
        WindowTest::TearDown();
    }

    CZtDialog window;
};

constexpr Font kTitle{Face::Sans, 9, 600};

TEST_F(ZtGallery, StatesOfButtonsAndBoxes)
{
    static constexpr ZtLook plain = ButtonLook(IDB_DIALOG_FDD_BT);
    static constexpr ZtLook more{
        .picture = IDB_MONBTN_IDUMORE, .faces = 3, .text = 0x474747, .textHover = kHighlightColour};
    static constexpr ZtLook mode{.picture = IDB_DIALOG_IDUCONTROL_MODE_COOL, .faces = 3, .disabledThird = true};
    static constexpr ZtLook record{.picture = IDB_VWICON_SAVE, .faces = 3};
    static constexpr ZtLook box{.picture = IDB_COMCHK_CHECK, .faces = 2, .insets = {4}};
    static constexpr ZtLook radio{
        .picture = IDB_COMCHK_RADIO_BLACK, .faces = 3, .disabledThird = true, .textDisabled = 0x909090, .insets = {4}};
    static constexpr ZtLook pipe{.picture = IDB_COMCHK_CHECKBOX, .faces = 3, .disabledThird = true, .insets = {4}};
    static constexpr ZtLook button{
        .picture = IDB_DIALOG_SAVE_OPTION_TG, .faces = 3, .disabledThird = true, .insets = {4}};
    static constexpr ZtRow rows[] = {
        {ZtKind::Button, 1, {}, &plain, "Start"},     {ZtKind::Button, 2, {}, &more, "More indoor units"},
        {ZtKind::Button, 3, {}, &kCloseLook, ""},     {ZtKind::Button, 4, {}, &mode, ""},
        {ZtKind::Check, 5, {}, &record, ""},          {ZtKind::Check, 6, {}, &box, "Outdoor air"},
        {ZtKind::Check, 7, {}, &radio, "Heating", 1}, {ZtKind::Check, 8, {}, &pipe, "Pipe 3"},
        {ZtKind::Check, 9, {}, &button, "Automatic"},
    };
    const char* states[] = {"at rest", "under the pointer", "pressed", "clicked", "disabled"};
    Picture all({900, 400});
    Canvas canvas(all);
    canvas.Fill({0, 0, 900, 400}, kFaceColour);
    for (int i = 0; i < 5; ++i)
        canvas.Text(Rect::At(20 + 170 * i, 10, 160, 16), states[i], kTitle, kBlack, kAlignMiddle);

    int y = 40;
    for (const ZtRow& row : rows) {
        ZtSheet sheet;
        ASSERT_TRUE(sheet.Create(window, {&row, 1})) << row.number;
        Window& control = *sheet.Any(row.number);
        const Point on = {5, 5};
        Picture shown[5];
        Probe::Move(window, {800, 600});
        shown[0] = control.Snapshot();
        Probe::Move(control, on);
        shown[1] = control.Snapshot();
        Probe::Press(control, on);
        shown[2] = control.Snapshot();
        Probe::Release(control, on);
        Probe::Move(window, {800, 600});
        shown[3] = control.Snapshot();
        control.Enable(false);
        shown[4] = control.Snapshot();
        for (int i = 0; i < 5; ++i)
            canvas.Draw(shown[i], {20 + 170 * i, y});
        y += control.Place().Height() + 12;
        EXPECT_FALSE(SamePixels(shown[0], shown[row.kind == ZtKind::Button ? 2 : 3])) << row.number;
        EXPECT_FALSE(SamePixels(shown[3], shown[4])) << row.number;
        if (row.look->faces == 3 && !row.look->disabledThird)
            EXPECT_FALSE(SamePixels(shown[0], shown[1])) << row.number;
    }
    Probe::KeepPicture(all, "controls-states");
}

TEST_F(ZtGallery, Window)
{
    // Labels: nine places for one line, several lines, a border, a ground of the parent.
    std::vector<std::unique_ptr<CZtStatic>> labels;
    auto label = [&](Rect place, const ZtLook& look, std::string_view text) -> CZtStatic& {
        auto& l = labels.emplace_back(std::make_unique<CZtStatic>());
        l->SetText(text);
        EXPECT_TRUE(l->Create(100 + int(labels.size()), &window, place, look));
        return *l;
    };
    const unsigned across[] = {kAlignLeft, kAlignCentre, kAlignRight}, down[] = {0, kAlignMiddle, kAlignBottom};
    for (int i = 0; i < 9; ++i)
        label(Rect::At(20 + 95 * (i % 3), 20 + 31 * (i / 3), 94, 30),
              {.ground = kWhite, .insets = {3, 2, 3, 2}, .align = across[i % 3] | down[i / 3]}, "-12.5 \302\260C");
    label(Rect::At(320, 20, 120, 60), {.ground = 0xEAEDED, .align = kAlignLines | kAlignCentre | kAlignMiddle},
          "Outdoor unit\n실외기\n3 of 4");
    label(Rect::At(450, 20, 60, 15), {.font = {Face::Sans, 8}, .ground = kWhite, .border = 1}, "123456");
    label(Rect::At(450, 40, 60, 20), {.text = kHighlightColour}, "no ground");
    CZtStatic& fan = label(Rect::At(530, 15, 0, 0), {.picture = IDB_CYCLEVIEW_FAN, .faces = 4}, "");
    EXPECT_TRUE(fan.SetAnimation(200));

    CZtTabCtrl tabs;
    ASSERT_TRUE(tabs.Create(1, &window, {20, 130}, 2, TabLook(IDB_MONTAB_DEFAULT), 3));
    for (int i = 0; i < 3; ++i)
        tabs.SetText(i, Format("Group %d", i + 1));
    CZtDTabCtrl units;
    ASSERT_TRUE(units.Create(2, &window, {450, 130}, 2, TabLook(IDB_MONTAB_HR),
                             {IDB_MONTAB_HR_LEFT, IDB_MONTAB_HR_RIGHT, {8, 7}}, 2));
    units.SetText(0, "Units 1-8");
    units.SetText(1, "HR units");

    CZtTinyCombo combos[3];
    for (int i = 0; i < 3; ++i) {
        ASSERT_TRUE(combos[i].Create(10 + i, &window, 20 + 170 * i, 180, 4, -1, true,
                                     DropListLook(IDB_DIALOG_FDD_COMBO), kChoicesLook));
        for (int k = 0; k < 4; ++k)
            combos[i].SetListString(k, Format("Refrigerant %d", k + 1));
        combos[i].SetListActiveItem(2, false);
        combos[i].SetTopIndex(i);
    }
    combos[2].Enable(false);

    CZtEdit edits[3];
    for (int i = 0; i < 3; ++i)
        ASSERT_TRUE(edits[i].Create(20 + i, &window, Rect::At(20 + 170 * i, 220, 156, 24), kFieldLook));
    edits[0].SetText("Site: 서울 Tower (glyph)");
    edits[1].SetFocus();
    Probe::Type(edits[1], "typed");
    edits[2].SetText("disabled");
    edits[2].Enable(false);
    EXPECT_EQ(edits[1].GetText(), "typed");

    CZtSlider sliders[3];
    const ZtSliderLook looks[] = {{IDB_BUFTIME_SLIDER, 25, 19, 10, 1, 276, true},
                                  {IDB_VIEWTIME_SLIDER, 15, 19, 10, 1, 276, false},
                                  {IDB_DFILE_SLIDER, 15, 22, 12, 1, 404, false}};
    for (int i = 0; i < 3; ++i) {
        ASSERT_TRUE(sliders[i].Create(30 + i, &window, 20, 260 + 34 * i, looks[i]));
        sliders[i].SetRange(0, 1000);
        sliders[i].SetPos(300 + 200 * i);
        sliders[i].SetGaugePos(700);
    }

    CZtLogEdit logs[2];
    for (int i = 0; i < 2; ++i) {
        ASSERT_TRUE(
            logs[i].Create(40 + i, &window, Rect::At(600 + 150 * i, 180, 140, 250),
                           {.font = {Face::Sans, 10}, .text = kWhite, .ground = 0x474747, .insets = {10, 10, 10, 0}}));
        ASSERT_TRUE(ZtLoadScroll(logs[i], IDB_COMSCR_SCROLLBAR));
        for (int k = 0; k < (i ? 4 : 40); ++k)
            logs[i].LogPrintf("%02d: 02 10 A0\n", k);
    }
    Application::Pump();
    Probe::KeepPicture(window, "controls");

    combos[1].SetDropList(true);
    Probe::Move(combos[1].GetList(), {30, 70});
    Probe::KeepPicture(combos[1].GetList(), "controls-list");
    combos[1].SetDropList(false);
}

// Whatever a hand has done: once the pointer has gone, everything looks as it did before.
TEST_F(ZtGallery, NothingStaysLit)
{
    CZtButton button;
    CZtCheck check;
    CZtTabCtrl tabs;
    CZtDTabCtrl units;
    CZtTinyCombo choice, menus[2];
    CZtSlider slider;
    CZtScrollWnd bar;
    button.Create(0, &window, 10, 10, kCloseLook);
    check.Create(0, &window, 10, 40, {.picture = IDB_VWICON_SAVE, .faces = 3});
    tabs.Create(0, &window, {10, 80}, 2, TabLook(IDB_MONTAB_DEFAULT), 3);
    units.Create(0, &window, {10, 120}, 2, TabLook(IDB_MONTAB_HR), {IDB_MONTAB_HR_LEFT, IDB_MONTAB_HR_RIGHT, {8, 7}},
                 2);
    choice.Create(0, &window, 10, 160, 4, -1, true, DropListLook(IDB_DIALOG_FDD_COMBO), kChoicesLook);
    for (CZtTinyCombo& menu : menus) {
        menu.Create(0, &window, &menu == menus ? 200 : 300, 160, 4, 0, false, {.picture = IDB_TITCMB_MENU, .faces = 4},
                    kChoicesLook);
        menu.SetChain(menus);
    }
    slider.Create(0, &window, 10, 220, {IDB_BUFTIME_SLIDER, 25, 19, 10, 1, 276, true});
    bar.Create(0, &window, 600, 10, 200, IDB_COMSCR_SCROLLBAR);
    slider.SetRange(0, 100);
    bar.SetScroll(100, 10, 0);

    const std::vector<Window*> all = window.Children();
    auto rest = [&] {
        Probe::Move(window, {700, 500});
        Probe::Move(window, {800, 600});
        for (Window* const control : all) {
            control->Enable();
            control->Show();
        }
        check.SetCheck(false);
        tabs.SetActive(0);
        units.SetActive(0);
        for (CZtTinyCombo* const list : {&choice, &menus[0], &menus[1]})
            list->SetDropList(false);
        choice.SetTopIndex(0);
        slider.SetPos(0);
        return window.Snapshot();
    };
    const Picture before = rest();
    std::mt19937 random(1);
    auto any = [&](int below) { return int(random() % unsigned(below)); };
    for (int round = 0; round < 150; ++round) {
        std::string done;
        for (int i = 0; i < 6; ++i) {
            Window& control = *all[std::size_t(any(int(all.size())))];
            const Rect place = control.Place();
            const Point at = {place.left + any(place.Width() + 10), place.top + any(place.Height() + 10)};
            const int step = any(7);
            done += Format(" %d:%d,%d", step, at.x, at.y);
            if (step < 2)
                Probe::Move(window, at);
            else if (step == 2)
                Probe::Press(window, at);
            else if (step == 3)
                Probe::Release(window, at);
            else if (step == 4)
                control.Enable(any(2));
            else if (step == 5)
                control.Show(any(2));
            else if (any(2))
                Probe::LeaveProgram();
            else
                Advance(any(700));
        }
        Probe::Release(window, {800, 600});
        ASSERT_TRUE(SamePixels(before, rest())) << round << done;
    }
}
