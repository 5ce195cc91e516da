#include "app/UnitConversion.h"

#include "common/Names.h"
#include "common/PressureUnits.h"
#include "common/Settings.h"
#include "common/TextTable.h"
#include "proto/ItemPosting.h"
#include "proto/SettingsFile.h"
#include "res/Looks.h"

#include <algorithm>

namespace
{
constexpr ZtLook kUnitLook{.picture = IDB_COMCHK_RADIO_BLACK,
                           .faces = 3,
                           .disabledThird = true,
                           .font = {Face::Sans, 10, 400},
                           .text = Look::kText,
                           .insets = {3}};
constexpr ZtLook kButtonLook = ButtonLook(IDB_DIALOG_UNIT_CONVERSION_BT, 3);

constexpr ZtRow kRows[] = {
    {ZtKind::Button, CUnitConversion::kClose, Rect::At(323, 5, 0, 0), &kCloseLook},
    {ZtKind::Button, CUnitConversion::kDefault, Rect::At(110, 166, 0, 0), &kButtonLook, "TXT_BTN_DEFAULT"},
    {ZtKind::Button, CUnitConversion::kOk, Rect::At(175, 166, 0, 0), &kButtonLook, "TXT_BTN_OK"},
};

// The radio buttons, from kFirstUnit on.
struct Unit {
    Quantity quantity;
    int choice;
    Point place;
    bool standard = false;
};
constexpr Unit kUnits[] = {
    {kTemperatureUnit, 0, {89, 48}, true},
    {kTemperatureUnit, 1, {89, 70}},
    {kPressureUnit, 0, {243, 48}, true},
    {kPressureUnit, 1, {294, 48}},
    {kPressureUnit, 2, {243, 70}},
    {kFlowUnit, 0, {89, 105}, true},
    {kFlowUnit, 1, {89, 127}},
    {kCapacityUnit, 0, {243, 105}},
    {kCapacityUnit, 1, {243, 127}, true},
};
static_assert(std::ranges::count(kUnits, kPressureUnit, &Unit::quantity) == kPressureChoices,
              "Each unit of pressure needs a place in this window.");

constexpr int SETUP_INFO::*kSettings[] = {&SETUP_INFO::Temp, &SETUP_INFO::Press, &SETUP_INFO::Flux,
                                          &SETUP_INFO::Calory};
} // namespace

void CUnitConversion::OnCreate()
{
    SetTitle(GetText("TXT_PIC_UNITS"));
    SetBkImage(IDB_DIALOG_UNIT_CONVERSION_BG);
    m_sheet.Create(*this, kRows, GetText);
    m_units.clear();
    std::vector<int> order;
    int number = kFirstUnit;
    for (const Unit& unit : kUnits) {
        CZtCheck& radio = m_units.emplace_back();
        radio.SetText(GetUnitName(unit.quantity, unit.choice));
        radio.Create(number++, this, unit.place.x, unit.place.y, kUnitLook, 1 + unit.quantity);
        order.push_back(number - 1);
    }
    order.insert(order.end(), {kDefault, kOk});
    SetTabOrder(order);
    SetEnterButton(kOk);
}

void CUnitConversion::OnShow(bool shown)
{
    CZtDialog::OnShow(shown);
    if (!shown)
        return;
    auto radio = m_units.begin();
    for (const Unit& unit : kUnits)
        (radio++)->SetCheck(g_Setup.*kSettings[unit.quantity] == unit.choice);
}

void CUnitConversion::OnCommand(int number)
{
    if (number == kDefault) {
        auto radio = m_units.begin();
        for (const Unit& unit : kUnits)
            (radio++)->SetCheck(unit.standard);
    }
    if (number == kOk)
        Apply();
    if (number == kOk || number == kClose)
        Post(kCloseMessage);
}

void CUnitConversion::Apply()
{
    auto radio = m_units.begin();
    for (const Unit& unit : kUnits) {
        if ((radio++)->GetCheck())
            g_Setup.*kSettings[unit.quantity] = unit.choice;
    }
    if (!SaveSettings())
        PostSetupHeaderItems(); // the values change their units all the same
    g_ItemQueue.Notify();       // during a playback no timer looks after the queue
}
