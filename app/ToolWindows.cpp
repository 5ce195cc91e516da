#include "app/ToolWindows.h"

#include "app/AbbreviationDlg.h"
#include "app/CommCheck.h"
#include "app/ExternalCommLink.h"
#include "app/ModelSelect.h"
#include "app/RXInfoDlg.h"
#include "app/SaveOption.h"
#include "app/UnitConversion.h"
#include "common/Messages.h"
#include "common/TextTable.h"
#include "monitor/AdditionalInfoDlg.h"
#include "platform/core/Text.h"
#include "proto/CommandState.h"
#include "proto/ItemCollector.h"
#include "proto/LinkState.h"
#include "tools/hru/HRUSearch.h"
#include "tools/hru/HRUSet.h"
#include "tools/idu/IDUControl.h"
#include "tools/idu/IDULEVControl.h"
#include "tools/info/GridWindow.h"
#include "tools/info/InfoDialogs.h"
#include "tools/odu/OduWindows.h"
#include "tools/odu/ServiceDialogs.h"
#include "tools/service/AutoCheck.h"
#include "tools/service/FDDControl.h"

#include <utility>

namespace
{
enum Life {
    kOnDemand,        // made when it is first opened
    kHidden,          // made hidden with the main window
    kOfModel,         // made hidden, and anew with the pages
    kOnDemandOfModel, // made when it is first opened; goes with the pages, and all that was entered for the old units
};

// How a window of the table is made and fed.
struct Maker {
    std::unique_ptr<CZtDialog> (*make)() = nullptr;
    void (*open)(CZtDialog& window, Window& owner) = nullptr;
    void (*take)(CZtDialog& window, ITEM_MSG& item) = nullptr;
};

template <class W>
constexpr Maker Of()
{
    Maker maker;
    maker.make = []() -> std::unique_ptr<CZtDialog> { return std::make_unique<W>(); };
    maker.open = [](CZtDialog& window, Window& owner) { static_cast<W&>(window).Toggle(&owner); };
    if constexpr (requires(W & w) { w.Open(nullptr); })
        maker.open = [](CZtDialog& window, Window& owner) { static_cast<W&>(window).Open(&owner); };
    if constexpr (requires(W & w, ITEM_MSG & item) { w.RouteItem(item); })
        maker.take = [](CZtDialog& window, ITEM_MSG& item) { static_cast<W&>(window).RouteItem(item); };
    return maker;
}
// The model decides which window it is. While it forces it may lie behind another one, and to close it would end that.
constexpr Maker By(std::unique_ptr<CZtDialog> (*make)())
{
    return {make, [](CZtDialog& window, Window& owner) {
                if (window.IsShown() && g_OduControlPending)
                    window.ToFront();
                else
                    window.Toggle(&owner);
            }};
}

struct ToolRow {
    Tool tool;
    Maker maker;
    Life life = kOnDemand;
    int group = 0, lastGroup = 0;  // the items that it shows
    const char* control = nullptr; // of one that commands the units: its name in the menu
};

// clang-format off

constexpr ToolRow kTools[] = {
    {Tool::ModelSelect,    Of<CModelSelect>()},
    {Tool::SaveOption,     Of<CSaveOption>()},
    {Tool::UnitConversion, Of<CUnitConversion>()},
    {Tool::Info,           Of<CRXInfoDlg>()},
    {Tool::Abbreviations,  Of<CAbbreviationDlg>()},
    {Tool::CommCheck,      Of<CCommCheck>(), kHidden, 17, 17},
    {Tool::IduControl,     Of<CIDUControl>(), kOnDemandOfModel, 3, 3, "TXT_MENU4_0_IDUCTRL"},
    {Tool::NewIduControl,  Of<CNewIDUControl>(), kOnDemandOfModel, 0, 0, "TXT_MENU4_0_IDUCTRL"},
    {Tool::GhpIduControl,  Of<CNewGHPIDUControl>(), kOnDemandOfModel, 0, 0, "TXT_MENU4_0_IDUCTRL"},
    {Tool::ValveControl,   Of<CIDULEVControl>(), kOnDemandOfModel, 0, 0, "TXT_MENU7_4_EEVCTRL"},
    {Tool::HruSet,         Of<CHRUSet>(), kOnDemandOfModel, 0, 0, "TXT_MENU5_0_HRUMANUALSET"},
    {Tool::HruSearch,      Of<CHRUSearch>(), kOnDemandOfModel, 0, 0, "TXT_MENU5_1_HRUAUTOSET"},
    {Tool::OduControl,     By(MakeOduControl), kOnDemandOfModel, 0, 0, "TXT_MENU7_3_ODUCTRL"},
    {Tool::HruControl,     By(MakeHruControl), kOnDemandOfModel, 0, 0, "TXT_MENU7_HRUCTRL"},
    {Tool::Emergency,      Of<CEmerControl>(), kOfModel, 6, 6},
    {Tool::CheckPoints,    Of<CRXCheckPoint>(), kOfModel},
    {Tool::SpecialIdu,     Of<CSpecialIDU>(), kOfModel, 5, 5},
    {Tool::HruList,        Of<CHruList>(), kOfModel, 7, 7},
    {Tool::NoiseInfo,      Of<CNoiseInfoDlg>(), kOfModel, 8, 8},
    {Tool::MiscInfo,       Of<CMiscInfoDlg>(), kOfModel, 9, 9},
    {Tool::AdditionalInfo, Of<CAdditionalInfoDlg>(), kOfModel, 10, 10},
    {Tool::FddInfo,        Of<CFDDInfoDlg>(), kOfModel, 11, 11},
    {Tool::FddControl,     Of<CFDDControl>(), kOnDemand, 19, 21},
    {Tool::SensorCheck,    Of<CAutoCheck>(), kOnDemandOfModel},
    {Tool::OduInfo,        Of<DlgODUSerialNum>(), kOfModel, 12, 12},
    {Tool::IduInfo,        Of<IDUOpTimeDlg>(), kOfModel, 13, 13},
    {Tool::AmountEntry,    Of<AutoITRDlg>(), kOfModel, 14, 14, "TXT_MENU6_3_AUTO_ITR"},
    {Tool::AutoCheck,      Of<AutoCheckDlg>(), kOnDemandOfModel, 0, 0, "TXT_MENU7_5_AUTOCHK_CTL"},
    {Tool::AutoTuning,     Of<AutoTuning>(), kOfModel, 15, 15, "TXT_MENU7_6_AUTOTUNING_CTL"},
    {Tool::FaultDiagnosis, Of<CFaultDiagnosis>(), kOfModel, 16, 16, "TXT_MENU7_7_FAULT_DIAGNOSIS"},
    {Tool::ExportServer,   Of<ExternalCommLink>(), kHidden},
};

// clang-format on

constexpr bool RowsStandAtTheirTool()
{
    for (int n = 0; n < int(Tool::Count); ++n) {
        if (kTools[n].tool != Tool(n))
            return false;
    }
    return std::size(kTools) == std::size_t(Tool::Count);
}
static_assert(RowsStandAtTheirTool());
} // namespace

void CToolWindows::Renew(Tool tool, Window& owner)
{
    const ToolRow& row = kTools[std::size_t(tool)];
    auto& window = m_windows[std::size_t(tool)];
    window = row.maker.make();
    window->CreatePopup(&owner, 0, 0, false);
}

void CToolWindows::Create(Window& owner)
{
    for (const ToolRow& row : kTools) {
        if (row.life == kHidden)
            Renew(row.tool, owner);
    }
}

void CToolWindows::Rebuild(Window& owner)
{
    for (const ToolRow& row : kTools) {
        if (row.life != kOfModel && row.life != kOnDemandOfModel)
            continue;
        Hide(row.tool); // ends what it sends or reads
        m_windows[std::size_t(row.tool)].reset();
        if (row.life == kOfModel)
            Renew(row.tool, owner);
    }
}

void CToolWindows::ForgetReads()
{
    for (const Tool tool : {Tool::OduInfo, Tool::IduInfo})
        static_cast<CInfoDialog&>(*m_windows[std::size_t(tool)]).Clear();
    g_ItemStore.PostBlanksOfReads();
}

bool CToolWindows::FollowVariant(Window& owner)
{
    if (std::exchange(m_type, g_Proto.nModelType) == g_Proto.nModelType)
        return false;
    for (const Tool tool : {Tool::OduControl, Tool::HruControl}) {
        auto& window = m_windows[std::size_t(tool)];
        const bool shown = window && window->IsShown();
        Hide(tool);
        window.reset();
        if (shown)
            Toggle(tool, owner);
    }
    return true;
}

void CToolWindows::Destroy()
{
    for (auto& window : m_windows)
        window.reset();
}

void CToolWindows::Toggle(Tool tool, Window& owner)
{
    const ToolRow& row = kTools[std::size_t(tool)];
    auto& window = m_windows[std::size_t(tool)];
    if (!window)
        window = row.maker.make();
    if (window)
        row.maker.open(*window, owner);
    else
        TellText("TXT_NOT_SUPPORTED_FUCTION_ERR");
}

void CToolWindows::Show(Tool tool, Window& owner)
{
    if (IsShown(tool))
        m_windows[std::size_t(tool)]->ToFront();
    else
        Toggle(tool, owner);
}

void CToolWindows::Hide(Tool tool)
{
    if (const auto& window = m_windows[std::size_t(tool)])
        window->Show(false);
}

bool CToolWindows::IsShown(Tool tool) const
{
    const auto& window = m_windows[std::size_t(tool)];
    return window && window->IsShown();
}

void CToolWindows::HideControls()
{
    for (const ToolRow& row : kTools) {
        if (row.control)
            Hide(row.tool);
    }
}

CToolWindows::Commands CToolWindows::NameCommands() const
{
    Commands all;
    for (const ToolRow& row : kTools) {
        if (!row.control)
            continue;
        const auto& window = m_windows[std::size_t(row.tool)];
        const auto anew = window ? nullptr : row.maker.make();
        const auto* const tool = dynamic_cast<const CToolDialog*>(window ? window.get() : anew.get());
        if (!tool)
            continue;
        const auto add = [&row](std::string& list, const std::string& what) {
            for (const std::string_view line : Split(what, '\n'))
                list += "\n    " + GetText(row.control) + (line.empty() ? "" : " – ") + std::string(line);
        };
        if (const auto what = tool->Sending())
            add(tool->Forces() ? all.forced : all.unsent, *what);
        if (const std::string what = tool->LeftForced(); !what.empty())
            add(all.leftForced, what);
    }
    return all;
}

void CToolWindows::Route(ITEM_MSG& item)
{
    for (const ToolRow& row : kTools) {
        auto& window = m_windows[std::size_t(row.tool)];
        if (window && row.maker.take && item.nGroup >= row.group && item.nGroup <= row.lastGroup)
            row.maker.take(*window, item);
    }
}
