#include "tools/info/InfoDialogs.h"

#include "common/TextTable.h"
#include "platform/core/Text.h"
#include "proto/CommandState.h"
#include "proto/LinkState.h"
#include "proto/Model.h"
#include "proto/ProtoParser.h"
#include "proto/TransferState.h"
#include "tools/ToolLooks.h"

#include <utility>

namespace
{
constexpr int kWaitTimer = 1, kWaitPeriod = 1000;
constexpr int kPatience = 4; // ticks without a value when the hub no longer waits

constexpr int kOutdoorUnits = 4, kCounters = 5, kIndoorUnits = 64;

struct Column {
    const char* title;
    int width;
};
constexpr Column kColumns[] = {
    {"IDU Num", 60},
    {"IDU Model Name", 135},
    {"IDU Serlal Num", 135},
    {"Power Turn On time(h)", 140},
    {"Fan(Pump) Turn On time(h)", 165},
    {"COMP Turn On time(h)", 140},
    {"FAN1 TGT RPM", 98},
    {"FAN1 TRC RPM", 98},
    {"FAN2 TGT RPM", 98},
    {"FAN2 TRC RPM", 98},
};
} // namespace

void CInfoDialog::AddUpdateButton()
{
    const Rect all = Inside();
    Add(ZtKind::Label, kReading, Rect::At(14, all.bottom - 38, 300, 28), ToolLook::kLeftCaption);
    Add(ZtKind::Button, kUpdate, Rect::At(all.right - 140, all.bottom - 38, 0, 0), ToolLook::kWideButton, "Update");
}

void CInfoDialog::Open(Window* owner)
{
    if (!CurrentModel().ShowsOutdoorValues())
        return TellText("TXT_NOT_READ_FOR_MODEL");
    CreatePopup(owner);
    Show();
    ToFront();
    if (!HasTimer(kWaitTimer))
        Read(false);
}

void CInfoDialog::Read(bool byButton)
{
    if (!MayCommandOutdoorUnit())
        return;
    g_ItemQueue.Notify(); // what has come before is not the answer
    Clear();
    if (Request(byButton))
        SetReading(true);
    else
        TellText("TXT_NOT_SUPPORTED_FUCTION_ERR");
}

void CInfoDialog::SetReading(bool reading)
{
    m_ticksLeft = kPatience;
    if (reading)
        SetTimer(kWaitTimer, kWaitPeriod);
    else
        KillTimer(kWaitTimer);
    m_sheet.Button(kUpdate).Enable(!reading);
    m_sheet.Label(kReading).SetText(reading ? GetText("TXT_INFO_READING") : "");
}

void CInfoDialog::OnTimer(int)
{
    if (!g_LinkDown && (IsRunning() || --m_ticksLeft > 0))
        return;
    SetReading(false);
    TellText("TXT_TRANSFER_TIMEOUT");
}

void CInfoDialog::OnShow(bool shown)
{
    CToolDialog::OnShow(shown);
    if (shown || !HasTimer(kWaitTimer))
        return;
    SetReading(false);
    Abandon();
}

void CInfoDialog::OnCommand(int number)
{
    if (number == kUpdate)
        Read(true);
    CToolDialog::OnCommand(number);
}

// ---- Outdoor units

void DlgODUSerialNum::OnCreate()
{
    constexpr const char* kUnits[kOutdoorUnits] = {"M", "S1", "S2", "S3"};
    constexpr const char* kCounterNames[kCounters] = {"COMP1", "COMP2", "FAN1", "FAN2", "Power Turn On time"};
    constexpr int kProducts = 70, kTimes = 170, kStep = 28;
    SetGround({870, 364}, "ODU Information", {kMinimise, kClose});
    AddPanel({10, 38, 860, 130});
    AddPanel({10, 138, 860, 316});
    AddLabel({11, 39, 859, 62}, ToolLook::kOwnBand, "");
    AddLabel({11, 139, 859, 162}, ToolLook::kOwnBand, "");
    AddLabel(Rect::At(20, kProducts, 126, 24), ToolLook::kLeftCaption, "Model Name");
    AddLabel(Rect::At(20, kProducts + kStep, 126, 24), ToolLook::kLeftCaption, "Serial Number");
    for (int counter = 0; counter < kCounters; ++counter)
        AddLabel(Rect::At(20, kTimes + kStep * counter, 126, 24), ToolLook::kLeftCaption, kCounterNames[counter]);

    const bool masterOnly = CurrentModel().most.odu == 1;
    for (int unit = 0; unit < kOutdoorUnits; ++unit) {
        const auto place = [unit](int y) { return Rect::At(150 + 177 * unit, y, 170, 24); };
        const auto addField = [&](int number, int y) {
            Add(ZtKind::Edit, number, place(y), ToolLook::kField);
            m_sheet.Edit(number).SetReadOnly(true);
            if (masterOnly && unit > 0) {
                m_sheet.Edit(number).Enable(false);
                m_sheet.Edit(number).SetBkColor(Look::kDisabledGround);
            }
        };
        AddLabel(place(38), ToolLook::kBand, kUnits[unit]);
        addField(kModel + unit, kProducts);
        addField(kSerial + unit, kProducts + kStep);
        AddLabel(place(138), ToolLook::kBand, Format("%s turn on time (h)", kUnits[unit]));
        for (int counter = 0; counter < kCounters; ++counter)
            addField(kHours + kCounters * unit + counter, kTimes + kStep * counter);
    }
    AddUpdateButton();
}

void DlgODUSerialNum::Clear()
{
    for (int unit = 0; unit < kOutdoorUnits; ++unit) {
        m_sheet.Edit(kModel + unit).SetText("");
        m_sheet.Edit(kSerial + unit).SetText("");
    }
    ClearHours();
}

// The controller asks for the products until they come, and then for the hours, which gas heat pumps do not tell. At
// the opening the hours are asked for once before that: not every unit tells its products.
bool DlgODUSerialNum::Request(bool byButton)
{
    const bool products = byButton || CurrentModel().Has(Feature::Engine);
    m_productsFollow = !products;
    m_readsProducts = products && g_Parser.RequestProductInfo();
    return products ? m_readsProducts : g_Parser.RequestOduInfo();
}

void DlgODUSerialNum::OnTimer(int id)
{
    if (std::exchange(m_productsFollow, false) && !g_LinkDown)
        m_readsProducts = g_Parser.RequestProductInfo();
    CInfoDialog::OnTimer(id);
}

void DlgODUSerialNum::ClearHours()
{
    for (int field = 0; field < kOutdoorUnits * kCounters; ++field)
        m_sheet.Edit(kHours + field).SetText("");
}

bool DlgODUSerialNum::IsRunning() const
{
    return g_ProductInfoRead;
}

void DlgODUSerialNum::Abandon()
{
    if (m_readsProducts)
        g_Parser.EndProductInfo();
}

std::uint32_t DlgODUSerialNum::RouteItem(ITEM_MSG& item)
{
    enum { kModels, kSerials, kTimes };
    const auto show = [&](int number, const std::string& text) {
        if (CZtEdit& field = m_sheet.Edit(number); field.IsEnabled())
            field.SetText(text);
    };
    const unsigned row = unsigned(item.nRow), column = unsigned(item.nColumn);
    if ((item.nSubIndex == kModels || item.nSubIndex == kSerials) && column < kOutdoorUnits) {
        show((item.nSubIndex == kModels ? kModel : kSerial) + item.nColumn, item.GetText());
        if (CurrentModel().Has(Feature::Engine) && !IsRunning()) // gas heat pumps tell no hours
            SetReading(false);
    } else if (item.nSubIndex == kTimes && row < kOutdoorUnits && column < kCounters) {
        if (row == 0 && column == 0)
            ClearHours();
        show(kHours + kCounters * item.nRow + item.nColumn, item.text);
        if (!m_productsFollow && !IsRunning())
            SetReading(false);
    }
    return item.SetFlags(0);
}

// ---- Indoor units

void IDUOpTimeDlg::OnCreate()
{
    SetGround({1204, 570}, "IDU Information", {kMinimise, kClose});
    std::vector<int> widths;
    for (const Column& column : kColumns)
        widths.push_back(column.width);
    ZtGridLook look = ToolLook::kGrid;
    look.fixedRows = 1;
    AddPanel({9, 37, 1195, 523});
    m_grid.Create(1, this, {10, 38, 1194, 522}, 1 + kIndoorUnits, 22, widths, look, {"", 0x2E2E2E, Look::kValue});
    int at = 0;
    for (const Column& column : kColumns)
        m_grid.SetCell(0, at++, {column.title, kWhite, Look::kButton});
    AddUpdateButton();
}

bool IDUOpTimeDlg::Request(bool)
{
    return g_Parser.RequestIduOpTime();
}

void IDUOpTimeDlg::Clear()
{
    for (int row = 1; row < m_grid.Rows(); ++row)
        for (int column = 0; column < m_grid.Columns(); ++column)
            m_grid.SetText(row, column, "");
}

bool IDUOpTimeDlg::IsRunning() const
{
    return g_IduOpTimeRead;
}

void IDUOpTimeDlg::Abandon()
{
    g_Parser.EndIduOpTime();
}

std::uint32_t IDUOpTimeDlg::RouteItem(ITEM_MSG& item)
{
    if (item.nRow == 0 && item.nColumn == 0) // a report begins
        Clear();
    if (item.nRow >= 0 && item.nRow < g_IduOpTimeCount)
        m_grid.SetText(item.nRow + 1, item.nColumn, item.text);
    if (item.nRow + 1 == g_IduOpTimeCount && item.nColumn + 1 == m_grid.Columns()) {
        SetReading(false);
        Abandon();
    }
    return item.SetFlags(0);
}
