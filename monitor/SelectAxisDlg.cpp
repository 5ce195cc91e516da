#include "monitor/SelectAxisDlg.h"

#include "common/Messages.h"
#include "common/TextTable.h"
#include "monitor/DGraphView.h"
#include "platform/core/Text.h"
#include "res/Looks.h"

namespace
{
constexpr Font kFont{Face::Sans, 9, 400};
constexpr ZtLook kHead{.font = {Face::Sans, 9, 700}, .text = Look::kText, .align = kAlignMiddle};
constexpr ZtLook kName{.font = kFont, .text = Look::kText, .align = kAlignMiddle};
constexpr ZtLook kCheck{.picture = IDB_COMCHK_CHECK, .faces = 2, .font = kFont, .text = Look::kText, .insets = {5}};
constexpr ZtLook kLimit{.font = kFont,
                        .text = Look::kText,
                        .ground = Look::kValue,
                        .insets = {3, 1, 3, 1},
                        .align = kAlignRight,
                        .border = 1,
                        .borderColour = Look::kLine};
constexpr ZtLook kOkLook{.picture = IDB_DIALOG_UPDATE_BT_OK, .faces = 3};

constexpr ZtRow kRows[] = {
    {ZtKind::Button, CSelectAxisDlg::kClose, Rect::At(352, 5, 0, 0), &kCloseLook},
    {ZtKind::Label, 1, Rect::At(20, 43, 125, 16), &kHead, "TXT_DGAXIS_HEAD1"},
    {ZtKind::Label, 2, Rect::At(150, 43, 70, 16), &kHead, "TXT_DGAXIS_HEAD2"},
    {ZtKind::Label, 3, Rect::At(220, 43, 70, 16), &kHead, "TXT_DGAXIS_HEAD3"},
    {ZtKind::Label, 4, Rect::At(295, 43, 70, 16), &kHead, "TXT_DGAXIS_HEAD4"},
    {ZtKind::Button, CSelectAxisDlg::kOk, Rect::At(295, 362, 0, 0), &kOkLook},
};
} // namespace

void CSelectAxisDlg::OnCreate()
{
    SetTitle(GetText("TXT_PIC_GRAPH_AXES"));
    SetBkImage(IDB_DIALOG_GRAPH_AXIS);
    m_sheet.Create(*this, kRows, GetText);
    SetEnterButton(kOk);
    for (int kind = 0; kind < kAxisKinds; ++kind) {
        const AxisSetting& setting = m_view.GetAxes()[std::size_t(kind)];
        Row& row = m_rows[std::size_t(kind)];
        const int y = 67 + 22 * kind;
        row.shown.SetText(AxisItemName(kind));
        row.shown.SetCheck(setting.shown);
        row.shown.Create(kFirstShown + kind, this, 20, y + 2, kCheck);
        row.meaning.SetText(AxisMeaningName(kind));
        row.meaning.Create(0, this, Rect::At(150, y, 66, 20), kName);
        for (CZtEdit* const limit : {&row.min, &row.max})
            limit->LimitText(7);
        row.min.SetText(std::to_string(setting.min));
        row.min.Create(kFirstMin + kind, this, Rect::At(220, y, 64, 20), kLimit);
        row.max.SetText(std::to_string(setting.max));
        row.max.Create(kFirstMax + kind, this, Rect::At(295, y, 64, 20), kLimit);
    }
}

bool CSelectAxisDlg::Apply()
{
    AxisSettings axes;
    for (std::size_t kind = 0; kind < axes.size(); ++kind) {
        Row& row = m_rows[kind];
        axes[kind] = {row.shown.GetCheck(), ParseInt(row.min.GetText()), ParseInt(row.max.GetText())};
        if (axes[kind].min >= axes[kind].max) {
            TellText("TXT_AXIS_ERR_RANGE");
            row.min.SetFocus();
            return false;
        }
    }
    m_view.SetAxes(axes);
    return true;
}

void CSelectAxisDlg::OnCommand(int number)
{
    if (number == kClose || (number == kOk && Apply()))
        OnClose();
}

void CSelectAxisDlg::OnClose()
{
    m_view.Post(CDGraphView::kDialogDone);
}
