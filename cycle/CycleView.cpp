#include "cycle/CycleView.h"

#include "common/TextTable.h"
#include "proto/Model.h"
#include "proto/SystemState.h"
#include "res/Colours.h"
#include "res/Ids.h"
#include "res/Looks.h"

namespace
{
constexpr int kArrowWidth = 15;
constexpr ZtLook kTitleLook{.picture = IDB_CYCLEVIEW_TITLE};
constexpr ZtLook kPageLook{.picture = IDB_CYCLEVIEW_GRPBTN,
                           .faces = 3,
                           .font = {Face::Sans, 11, 700},
                           .textPressed = kWhite,
                           .textHover = kWhite,
                           .insets = {kArrowWidth, 0, kArrowWidth, 0}};
} // namespace

int CCycleView::CUxGrpButton::Direction() const
{
    return m_pointer.x < kArrowWidth ? -1 : m_pointer.x >= GetWidth() - kArrowWidth ? 1 : 0;
}

CCycleView::CCycleView()
{
    SetBkColor(Look::kPage);
    SetBorder(1, Look::kLine);
    Cycle::InstallCircuitPictures();
}

void CCycleView::OnCreate()
{
    m_stcTitle.Create(kTitle, this, Rect::At(442, 22, 0, 0), kTitleLook);
    m_btnOduPage.Create(kOduPage, this, 11, 38, kPageLook);
    m_btnIduPage.Create(kIduPage, this, 949, 38, kPageLook);
    if (!CurrentModel().ShowsOutdoorValues()) {
        m_noOutdoorValues.SetText(GetText("TXT_NO_OUTDOOR_VALUES"));
        m_noOutdoorValues.Create(0, this, Rect::At(182, 5, 250, 68), kNoticeLook);
    }
    CreateDiagram();
}

void CCycleView::CreateDiagram()
{
    m_pDiagram =
        std::make_unique<CCvDiagram>(Cycle::DiagramOf(g_Proto.nModelType), g_System.UnitOfODU, g_System.UnitOfIDU);
    m_pDiagram->Create(this, 11, 77);
    ShowPages();
}

void CCycleView::ShowPages()
{
    m_btnOduPage.SetText(GetText("TXT_CYCLEVIEW_ODUBTN") + std::to_string(m_pDiagram->GetOduIndex() + 1));
    m_btnIduPage.SetText(GetText("TXT_CYCLEVIEW_IDUBTN") + std::to_string(m_pDiagram->GetIduPage() + 1));
}

void CCycleView::OnCommand(int number)
{
    if (number == kOduPage)
        m_pDiagram->StepOduPage(m_btnOduPage.Direction());
    else if (number == kIduPage)
        m_pDiagram->StepIduPage(m_btnIduPage.Direction());
    ShowPages();
}

void CCycleView::FollowModelType()
{
    const Cycle::DiagramModel& model = Cycle::DiagramOf(g_Proto.nModelType);
    if (model.late == Cycle::Late::Never)
        return;
    const bool first = m_replaced.insert(model.late).second;
    if ((first || model.late == Cycle::Late::Always) && &model != &m_pDiagram->Model())
        CreateDiagram();
}

void CCycleView::Refresh()
{
    if (!m_pDiagram)
        return;
    FollowModelType();
    if (IsShown())
        m_pDiagram->UpdateValues();
}

void CCycleView::OnShow(bool shown)
{
    CZtDialog::OnShow(shown);
    if (shown)
        Refresh();
    else if (m_pDiagram)
        m_pDiagram->Rest();
}
