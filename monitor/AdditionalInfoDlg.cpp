#include "monitor/AdditionalInfoDlg.h"

#include "monitor/SectionTabs.h"
#include "proto/CommandState.h"
#include "proto/ItemTable.h"
#include "res/Grids.h"

namespace
{
using Dialog = CAdditionalInfoDlg;

struct TablePlace {
    int picture;
    Point tabs;
    const char* captions[2]; // one for each page
};
// By section.
constexpr TablePlace kTables[] = {
    {IDB_ADDITIONALTBL_SEC1_BK, {16, 36}, {"TXT_MONTAB_ECU_NAME"}},
    {IDB_ADDITIONALTBL_SEC2_BK, {589, 36}, {"TXT_MONTAB_ECU_NG"}},
    {IDB_ADDITIONALTBL_SEC3_BK, {16, 228}, {"TXT_MONTAB_ECU_STATE", "TXT_MONTAB_ECU_STATE2"}},
    {IDB_ADDITIONALTBL_SEC4_BK, {589, 228}, {"TXT_MONTAB_ECU_DTC"}},
};

constexpr ZtLook kButton = ButtonLook(IDB_ADDITIONLDIALOG_UPDATE_BT);
constexpr ZtRow kButtons[] = {
    {ZtKind::Button, Dialog::kMinimise, Rect::At(870, 5, 0, 0), &kMinimiseLook},
    {ZtKind::Button, Dialog::kClose, Rect::At(890, 5, 0, 0), &kCloseLook},
    {ZtKind::Button, Dialog::kAskNames, Rect::At(254, 184, 0, 0), &kButton, "TXT_BTN_UPDATE"},
    {ZtKind::Button, Dialog::kAskFaults, Rect::At(703, 184, 0, 0), &kButton, "TXT_BTN_UPDATE"},
    {ZtKind::Button, Dialog::kAskStates, Rect::At(254, 588, 0, 0), &kButton, "TXT_BTN_UPDATE"},
    {ZtKind::Button, Dialog::kAskCodes, Rect::At(649, 588, 0, 0), &kButton, "TXT_BTN_UPDATE"},
    {ZtKind::Button, Dialog::kClearCodes, Rect::At(756, 588, 0, 0), &kButton, "TXT_BTN_CLEAR"},
};
constexpr struct {
    int button;
    int* request;
    int section; // of the table that the answer fills
} kRequests[] = {
    {Dialog::kAskNames, &g_EcuNameRequest, 1},       {Dialog::kAskFaults, &g_EcuNgRequest, 2},
    {Dialog::kAskStates, &g_EcuStateRequest, 3},     {Dialog::kAskCodes, &g_EcuDtcRequest, 4},
    {Dialog::kClearCodes, &g_EcuDtcClearRequest, 4},
};

constexpr Font kFont{Face::Sans, 9, 500};
constexpr ZtLook kHeading{.font = kFont, .ground = Look::kLabel};
constexpr ZtLook kLabel{
    .font = kFont, .ground = Look::kLabel, .insets = {4, 0, 0, 0}, .align = kAlignLines | kAlignMiddle};
constexpr ZtLook kValue{.font = kFont, .ground = kWhite, .align = kAlignLines | kAlignCentre | kAlignMiddle};
} // namespace

CAdditionalTbl::CAdditionalTbl(int picture) : m_grid(GetGridPlan(picture))
{
    SetBkImage(picture);
}

void CAdditionalTbl::OnCreate()
{
    for (int row = -1; row < m_grid.Rows(); ++row) {
        for (int c = 0; c < m_grid.Columns(); ++c) {
            const int number = kFirstCell + int(m_cells.size());
            CUxLabel& cell = m_cells.emplace_back();
            if (row >= 0) {
                cell.Create(number, this, m_grid.Field(row, c), m_grid.IsLabel(c) ? kLabel : kValue);
                continue;
            }
            cell.SetText(m_grid.IsLabel(c) ? "" : OduHeading(c - 1));
            cell.Create(number, this, m_grid.Heading(c), kHeading);
        }
    }
}

std::uint32_t CAdditionalTbl::SetItem(ITEM_MSG& item)
{
    if (item.nColumn < 0 || item.nColumn >= m_grid.Columns())
        return item.SetFlags(kNoColumn);
    if (item.nRow < -1 || item.nRow >= m_grid.Rows())
        return item.SetFlags(kNoRow);
    CUxLabel& cell = m_cells[std::size_t((item.nRow + 1) * m_grid.Columns() + item.nColumn)];
    if (item.nRow < 0)
        cell.SetText(item.GetText());
    else
        cell.ShowItem(item);
    return item.SetFlags(0);
}

void CAdditionalInfoDlg::OnCreate()
{
    SetTitle("Additional Info");
    SetBkImage(IDB_ADDITIONLDIALOG_HEADER_BK);
    m_sheet.Create(*this, kButtons, GetText);
    for (std::size_t i = 0; i < m_tabs.size(); ++i) {
        const TablePlace& table = kTables[i];
        m_tabs[i].Create(kFirstTabs + int(i), this, table.tabs, 0, TabLook(IDB_MONTAB_BIG), table.captions[1] ? 2 : 1);
        for (int tab = 0; tab < m_tabs[i].GetCount(); ++tab) {
            CAdditionalTbl& page = m_pages[i].emplace_back(table.picture);
            page.Create(this, table.tabs.x, table.tabs.y + 25, false);
            m_tabs[i].SetTab(tab, &page, GetText(table.captions[tab]));
        }
    }
}

std::uint32_t CAdditionalInfoDlg::RouteItem(ITEM_MSG& item)
{
    if (item.nGroup != int(Group::Additional))
        return item.SetFlags(kBadGroup);
    if (item.nSection < 1 || item.nSection > int(m_pages.size()))
        return item.status;
    if (item.nSubIndex < 0 || item.nSubIndex > 1)
        return item.SetFlags(kNoUnit);
    auto& pages = m_pages[std::size_t(item.nSection - 1)];
    return (item.nSubIndex == 0 ? pages.front() : pages.back()).SetItem(item);
}

void CAdditionalInfoDlg::OnCommand(int number)
{
    if (number == kMinimise || number == kClose)
        Post(number == kClose ? kCloseMessage : kMinimiseMessage);
    for (const auto& [button, request, section] : kRequests) {
        if (button == number)
            AskEngine(*request, int(Group::Additional), section);
    }
}

void CAdditionalInfoDlg::OnClose()
{
    g_MiscInfoRequest = 0;
    CZtDialog::OnClose();
}
