#include "tools/odu/OduWindows.h"

#include "proto/Model.h"
#include "tools/odu/ChillerControl.h"
#include "tools/odu/Forms.h"
#include "tools/odu/ODUControl.h"

namespace
{
template <ControlForm (*form)(int type)>
std::unique_ptr<CZtDialog> OfForm(int type)
{
    return std::make_unique<CODUControl>(form(type));
}

template <class Dialog>
std::unique_ptr<CZtDialog> OfClass(int)
{
    return std::make_unique<Dialog>();
}

struct WindowRow {
    OduWindow window; // as the model table names it
    std::unique_ptr<CZtDialog> (*make)(int type);
};

// clang-format off
constexpr WindowRow kWindows[] = {
    {OduWindow::Vanta5,  OfForm<ODUControlVanta5>},
    {OduWindow::Jorin,   OfForm<ODUControlJorin>},
    {OduWindow::Nerit5,  OfForm<ODUControlNerit5>},
    {OduWindow::QTC,     OfForm<ODUControlQTC>},
    {OduWindow::Vanta4,  OfForm<ODUControlVanta4>},
    {OduWindow::Nerit4,  OfForm<ODUControlNerit4>},
    {OduWindow::GHP3,    OfForm<ODUControlGHP3>},
    {OduWindow::GHP2,    OfForm<ODUControlGHP2>},
    {OduWindow::Vanta3,  OfForm<ODUControlVanta3>},
    {OduWindow::SingleP, OfForm<ODUControlSingleP>},

    {OduWindow::TurboChiller, OfClass<CODUControlTurboChiller>},
    {OduWindow::ABSChiller,   OfClass<CODUControlABSChiller>},
};
// clang-format on
} // namespace

std::unique_ptr<CZtDialog> MakeOduControl()
{
    const auto* const row = std::ranges::find(kWindows, CurrentModel().protocol.oduWindow, &WindowRow::window);
    return row == std::end(kWindows) ? nullptr : row->make(g_Proto.nModelType);
}

std::unique_ptr<CZtDialog> MakeHruControl()
{
    return OfForm<HRUControlKadri5>(g_Proto.nModelType);
}
