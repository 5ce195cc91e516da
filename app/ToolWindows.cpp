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
// The model decides which window it is.
constexpr Maker By(std::unique_ptr<CZtDialog> (*make)())
{
    return {make, [](CZtDialog& window, Window& owner) { window.Toggle(&owner); }};
}
constexpr Maker kNotYet;

struct ToolRow {
    Tool tool;
    const char* name;
    Maker maker;
    Life life = kOnDemand;
    int group = 0, lastGroup = 0; // the items that it shows
    bool control = false;         // commands the units
};

// clang-format off

constexpr ToolRow kTools[] = {
    {Tool::ModelSelect,    "TXT_MENU3_0_RESET",          Of<CModelSelect>()},
    {Tool::SaveOption,     "TXT_MENU0_2_SAVEOPTION",     Of<CSaveOption>()},
    {Tool::UnitConversion, "TXT_MENU1_0_UNITCONV",       Of<CUnitConversion>()},
    {Tool::Info,           "TXT_MENU2_0_INFO",           Of<CRXInfoDlg>()},
    {Tool::Abbreviations,  "TXT_MENU2_1_DESC",           Of<CAbbreviationDlg>()},
    {Tool::CommCheck,      "TXT_MENU7_2_COMCHK",         Of<CCommCheck>(), kHidden, 17, 17},
    {Tool::IduControl,     "TXT_MENU4_0_IDUCTRL",        Of<CIDUControl>(), kOnDemandOfModel, 3, 3, true},
    {Tool::NewIduControl,  "TXT_MENU4_0_IDUCTRL",        Of<CNewIDUControl>(), kOnDemandOfModel, 0, 0, true},
    {Tool::GhpIduControl,  "TXT_MENU4_0_IDUCTRL",        Of<CNewGHPIDUControl>(), kOnDemandOfModel, 0, 0, true},
    {Tool::ValveControl,   "TXT_MENU7_4_EEVCTRL",        Of<CIDULEVControl>(), kOnDemandOfModel, 0, 0, true},
    {Tool::HruSet,         "TXT_MENU5_0_HRUMANUALSET",   Of<CHRUSet>(), kOnDemandOfModel, 0, 0, true},
    {Tool::HruSearch,      "TXT_MENU5_1_HRUAUTOSET",     Of<CHRUSearch>(), kOnDemandOfModel, 0, 0, true},
    {Tool::OduControl,     "TXT_MENU7_3_ODUCTRL",        By(MakeOduControl), kOnDemandOfModel, 0, 0, true},
    {Tool::HruControl,     "TXT_MENU7_HRUCTRL",          By(MakeHruControl), kOnDemandOfModel, 0, 0, true},
    {Tool::Emergency,      "TXT_MENU7_0_ALARM",          Of<CEmerControl>(), kOfModel, 6, 6},
    {Tool::CheckPoints,    "TXT_PIC_CHECKPOINT",         Of<CRXCheckPoint>(), kOfModel},
    {Tool::SpecialIdu,     "TXT_PIC_SPECIALIDU",         Of<CSpecialIDU>(), kOfModel, 5, 5},
    {Tool::HruList,        "TXT_PIC_HRU",                Of<CHruList>(), kOfModel, 7, 7},
    {Tool::NoiseInfo,      "TXT_MENU7_1_NOISE",          Of<CNoiseInfoDlg>(), kOfModel, 8, 8},
    {Tool::MiscInfo,       "TXT_MENU6_3_MISC",           Of<CMiscInfoDlg>(), kOfModel, 9, 9},
    {Tool::AdditionalInfo, "TXT_MENU6_4_ECU",            Of<CAdditionalInfoDlg>(), kOfModel, 10, 10},
    {Tool::FddInfo,        "TXT_MENU6_7_FDDINFO",        Of<CFDDInfoDlg>(), kOfModel, 11, 11},
    {Tool::FddControl,     "TXT_MENU6_1_FDD",            Of<CFDDControl>(), kOnDemand, 19, 21},
    {Tool::SensorCheck,    "TXT_MENU6_3_AUTOCHK",        Of<CAutoCheck>(), kOnDemandOfModel},
    {Tool::OduInfo,        "TXT_MENU6_8_ODUINFO",        Of<DlgODUSerialNum>(), kOfModel, 12, 12},
    {Tool::IduInfo,        "TXT_MENU6_9_IDUINFO",        Of<IDUOpTimeDlg>(), kOfModel, 13, 13},
    {Tool::AmountEntry,    "TXT_MENU6_3_AUTO_ITR",       Of<AutoITRDlg>(), kOfModel, 14, 14, true},
    {Tool::AutoCheck,      "TXT_MENU7_5_AUTOCHK_CTL",    Of<AutoCheckDlg>(), kOnDemandOfModel, 0, 0, true},
    {Tool::AutoTuning,     "TXT_MENU7_6_AUTOTUNING_CTL", Of<AutoTuning>(), kOfModel, 15, 15, true},
    {Tool::FaultDiagnosis, "TXT_MENU7_7_FAULT_DIAGNOSIS", Of<CFaultDiagnosis>(), kOfModel, 16, 16, true},
    {Tool::ExportServer,   "TXT_MENU7_6_EXPORT",         Of<ExternalCommLink>(), kOfModel},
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

void TellNotYet(std::string_view name)
{
    MessageBoxF("%s\n%s", GetText(name).c_str(), GetText("TXT_NOT_YET").c_str());
}

void CToolWindows::Renew(Tool tool, Window& owner)
{
    const ToolRow& row = kTools[std::size_t(tool)];
    if (!row.maker.make)
        return;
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

void CToolWindows::Destroy()
{
    for (auto& window : m_windows)
        window.reset();
}

void CToolWindows::Toggle(Tool tool, Window& owner)
{
    const ToolRow& row = kTools[std::size_t(tool)];
    auto& window = m_windows[std::size_t(tool)];
    if (!window && row.maker.make)
        window = row.maker.make();
    if (window)
        row.maker.open(*window, owner);
    else
        TellNotYet(row.name);
}

void CToolWindows::Show(Tool tool, Window& owner)
{
    const auto& window = m_windows[std::size_t(tool)];
    if (window && window->IsShown())
        window->ToFront();
    else
        Toggle(tool, owner);
}

void CToolWindows::Hide(Tool tool)
{
    if (auto& window = m_windows[std::size_t(tool)])
        window->Show(false);
}

void CToolWindows::HideControls()
{
    for (const ToolRow& row : kTools) {
        if (row.control)
            Hide(row.tool);
    }
}

void CToolWindows::Route(ITEM_MSG& item)
{
    for (const ToolRow& row : kTools) {
        auto& window = m_windows[std::size_t(row.tool)];
        if (window && row.maker.take && item.nGroup >= row.group && item.nGroup <= row.lastGroup)
            row.maker.take(*window, item);
    }
}
