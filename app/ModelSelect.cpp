#include "app/ModelSelect.h"

#include "common/TextTable.h"
#include "platform/core/Text.h"
#include "proto/CommandState.h"
#include "proto/LinkState.h"
#include "proto/Model.h"
#include "proto/ProtoParser.h"
#include "proto/SettingsFile.h"
#include "proto/SystemState.h"
#include "proto/UnitReports.h"
#include "res/Looks.h"

#include <algorithm>
#include <iterator>
#include <utility>

namespace
{
constexpr ZtLook kHeadLook{.font = {Face::Sans, 10, 700}, .text = Look::kText, .align = kAlignMiddle};
constexpr ZtLook kNameLook{.font = {Face::Sans, 9, 400}, .text = Look::kText, .align = kAlignMiddle};
constexpr ZtLook kNoteLook{.font = {Face::Sans, 9, 400}, .text = Look::kQuiet, .align = kAlignMiddle};
constexpr ZtLook kSideLook{.picture = IDB_COMCHK_RADIO_GRAY,
                           .faces = 3,
                           .disabledThird = true,
                           .font = {Face::Sans, 10, 400},
                           .text = Look::kText,
                           .textDisabled = 0xB0B0B0,
                           .insets = {4}};
constexpr ZtLook kButtonLook = ButtonLook(IDB_DIALOG_START_BT);
constexpr ZtLook kListLook = DropListLook(IDB_DIALOG_FDD_COMBO);
constexpr ZtLook kShortListLook = DropListLook(IDB_DIALOG_SAVE_OPTION_COMBO);

using Dialog = CModelSelect;
constexpr int kLeft = 119, kRight = 403; // of the controls in both columns

constexpr ZtRow kRows[] = {
    {ZtKind::Label, Dialog::kHint, Rect::At(24, 38, 556, 30), &kNameLook},
    {ZtKind::Label, 1, Rect::At(kLeft, 81, 156, 18), &kHeadLook, "TXT_MODELSELECT_MODELINFO"},
    {ZtKind::Label, 2, Rect::At(kRight, 81, 156, 18), &kHeadLook, "TXT_MODELSELECT_REFINFO"},

    {ZtKind::Label, 3, Rect::At(kLeft, 193, 156, 18), &kHeadLook, "TXT_MODELSELECT_MODELCOMBI"},
    {ZtKind::Label, 4, Rect::At(kLeft, 218, 46, 24), &kNameLook, "TXT_ODU_STR"},
    {ZtKind::Label, Dialog::kIduLabel, Rect::At(kLeft, 252, 84, 24), &kNameLook},
    {ZtKind::Edit, Dialog::kIduCount, Rect::At(205, 252, 70, 24), &kFieldLook},
    {ZtKind::Label, Dialog::kHruLabel, Rect::At(kLeft, 286, 84, 24), &kNameLook},
    {ZtKind::Edit, Dialog::kHruCount, Rect::At(205, 286, 70, 24), &kFieldLook},

    {ZtKind::Label, 5, Rect::At(kRight, 193, 156, 18), &kHeadLook, "TXT_MODELSELECT_SITEINFO"},
    {ZtKind::Label, 6, Rect::At(322, 216, 78, 24), &kNameLook, "TXT_SETUP_DISTRIBUTOR"},
    {ZtKind::Edit, Dialog::kDistributor, Rect::At(kRight, 216, 164, 24), &kFieldLook},
    {ZtKind::Label, 7, Rect::At(322, 243, 78, 24), &kNameLook, "TXT_SETUP_INSTALLER"},
    {ZtKind::Edit, Dialog::kInstaller, Rect::At(kRight, 243, 164, 24), &kFieldLook},
    {ZtKind::Label, 8, Rect::At(322, 270, 78, 24), &kNameLook, "TXT_SETUP_MODELNAME"},
    {ZtKind::Edit, Dialog::kModelName, Rect::At(kRight, 270, 164, 24), &kFieldLook},
    {ZtKind::Label, 9, Rect::At(322, 297, 78, 24), &kNameLook, "TXT_SETUP_SITENAME"},
    {ZtKind::Edit, Dialog::kSiteName, Rect::At(kRight, 297, 164, 24), &kFieldLook},

    {ZtKind::Label, 10, Rect::At(kLeft, 345, 156, 18), &kHeadLook, "TXT_MODELSELECT_SERIALINFO"},
    {ZtKind::Check, Dialog::kOduSide, Rect::At(kLeft, 377, 0, 0), &kSideLook, "TXT_ODU_STR", 1},
    {ZtKind::Check, Dialog::kIduSide, Rect::At(205, 377, 0, 0), &kSideLook, "TXT_IDU_STR", 1},

    {ZtKind::Label, 11, Rect::At(kRight, 345, 156, 18), &kHeadLook, "TXT_MODELSELECT_PORTINFO"},
    {ZtKind::Edit, Dialog::kPort, Rect::At(kRight, 370, 164, 24), &kFieldLook},
    {ZtKind::Label, 12, Rect::At(kRight, 398, 164, 18), &kNoteLook, "TXT_MODELSELECT_PORTNAMES"},

    {ZtKind::Button, Dialog::kOk, Rect::At(206, 450, 0, 0), &kButtonLook, "TXT_BTN_OK"},
    {ZtKind::Button, Dialog::kCancel, Rect::At(304, 450, 0, 0), &kButtonLook, "TXT_BTN_CANCEL"},
};

// The placeholder stands in the settings until somebody has entered the text.
struct SiteText {
    int number;
    std::string SETUP_INFO::*text;
    const char* placeholder;
    const char* missing;

    bool IsMissing(const SETUP_INFO& setup) const
    {
        return (setup.*text).empty() || setup.*text == GetText(placeholder);
    }
};
constexpr SiteText kSiteTexts[] = {
    {Dialog::kDistributor, &SETUP_INFO::Distributor, "TXT_SETUP_DISTRIBUTOR", "TXT_ERROR_SETUP_DISTRIBUTOR"},
    {Dialog::kInstaller, &SETUP_INFO::Installer, "TXT_SETUP_INSTALLER", "TXT_ERROR_SETUP_INSTALLER"},
    {Dialog::kModelName, &SETUP_INFO::ModelName, "TXT_SETUP_MODELNAME", "TXT_ERROR_SETUP_MODELNAME"},
    {Dialog::kSiteName, &SETUP_INFO::SiteName, "TXT_SETUP_SITENAME", "TXT_ERROR_SETUP_SITENAME"},
};

constexpr std::string_view kRefrigerants[] = {"R410A", "R22", "R407C", "R134A", "R32"};
constexpr std::string_view kOduCounts[] = {"1Unit", "2Unit", "3Unit", "4Unit"};

// Nothing is chosen in the new list.
void MakeList(CZtTinyCombo& list, Window& dialog, int number, Point place, const ZtLook& look,
              std::span<const std::string_view> names)
{
    list.DestroyWindow();
    list.Create(number, &dialog, place.x, place.y, std::max(int(names.size()), 1), -1, true, look, kChoicesLook);
    for (int item = 0; item < int(names.size()); ++item)
        list.SetListString(item, names[std::size_t(item)]);
    list.SetText(names.empty() ? "" : GetText("TXT_MODELSELECT_CHOOSE"));
}

void MarkOpenChoice(CZtTinyCombo& list)
{
    list.SetTextColor(0, list.GetTopIndex() < 0 ? Look::kAccent : Look::kText);
}

// A decoder may know better than the settings which variant of the model it is.
int CurrentType()
{
    return CurrentModel().Exists() ? g_Proto.nModelType : FindModelType(g_Setup.Model1, g_Setup.Model2);
}

// The lists of the field are those of one market. The laboratory has every model: the others follow.
std::vector<std::string_view> Families()
{
    std::vector<std::string_view> names = OfferedFamilies(IsKorean(), CurrentType());
    for (int type = 0; g_bLabMenu && type < kModelTypes; ++type)
        if (const ModelType& model = GetModelType(type); model.Exists() && !std::ranges::count(names, model.family))
            names.push_back(model.family);
    return names;
}

std::vector<std::string_view> Models(std::string_view family)
{
    std::vector<std::string_view> names = OfferedModels(family, IsKorean(), CurrentType());
    for (int type = 0; g_bLabMenu && type < kModelTypes; ++type) {
        const ModelType& model = GetModelType(type);
        const auto isIt = [&](std::string_view name) { return FindModelType(family, name) == type; };
        if (model.Exists() && family == model.family && std::ranges::none_of(names, isIt))
            names.push_back(model.model);
    }
    return names;
}

const char* HintKey()
{
    using enum CProtoParser::Identity;
    if (g_bModelChosen)
        return g_Parser.GetIdentity() == ToldOtherwise ? "TXT_MODELSELECT_OTHER" : "TXT_PIC_MODEL_HINT";
    const bool atFirst = g_Setup.Model1.empty(); // only one of the links has been tried
    return atFirst || g_Parser.GetIdentity() == NotAsked ? "TXT_MODELSELECT_NOT_ASKED" : "TXT_MODELSELECT_UNKNOWN";
}
} // namespace

bool CModelSelect::IsRefused()
{
    if (!g_bRecording && !g_bPlayback)
        return RefusedWhileForcing();
    TellText("TXT_ERROR_SETUP_BUSY");
    return true;
}

int CModelSelect::DoModal(Window* owner)
{
    m_atStart = true;
    if (!CreatePopup(owner, 0, 0, false, true))
        return 0;
    const bool accepted = RunModal() != 0;
    if (accepted)
        Apply();
    DestroyWindow();
    return accepted;
}

void CModelSelect::OnCreate()
{
    SetTitle("Model Select");
    SetBkImage(IDB_DIALOG_MODEL_SELECT_BG);
    m_sheet.Create(*this, kRows, GetText);
    for (const int count : {kIduCount, kHruCount}) {
        m_sheet.Edit(count).SetDigitsOnly(true);
        m_sheet.Edit(count).LimitText(3);
    }
    SetEnterButton(kOk);
    SetTabOrder({kFamily, kModel, kRefrigerant, kOduCount, kIduCount, kHruCount, kDistributor, kInstaller, kModelName,
                 kSiteName, kOduSide, kIduSide, kPort, kOk, kCancel});
}

void CModelSelect::OnShow(bool shown)
{
    if (shown)
        Load();
    CZtDialog::OnShow(shown);
}

void CModelSelect::End(bool accepted)
{
    if (m_atStart)
        return EndModal(accepted);
    Show(false);
    if (accepted)
        Apply();
}

void CModelSelect::Load()
{
    m_sheet.Label(kHint).SetText(GetText(HintKey()));
    MakeList(m_family, *this, kFamily, {kLeft, 106}, kListLook, Families());
    MakeList(m_oduCount, *this, kOduCount, {167, 218}, kShortListLook, kOduCounts);

    int focus = 0;
    for (const SiteText& site : kSiteTexts) {
        const bool missing = site.IsMissing(g_Setup);
        m_sheet.Edit(site.number).SetText(missing ? "" : g_Setup.*site.text);
        if (!focus && missing)
            focus = site.number;
    }
    m_sheet.Check(g_Setup.bIduLink ? kIduSide : kOduSide).SetCheck(true);
    m_sheet.Edit(kPort).SetText(g_Setup.Port);
    ListRefrigerants();
    if (CurrentType() != MTYPE_NONE)
        m_refrigerant.SetTopIndex(m_refrigerant.FindStringNoCase(g_Setup.Ref));
    ShowSystem();
    m_chosen = {m_family.GetSelString(), ChosenType()};
    m_refrigerants.clear();
    if (focus)
        m_sheet.Edit(focus).SetFocus();
}

// What the unit has told, or the settings.
void CModelSelect::ShowSystem()
{
    m_family.SetTopIndex(m_family.FindStringNoCase(GetModelType(CurrentType()).family));
    m_oduCount.SetTopIndex(std::clamp(g_System.UnitOfODU, 1, int(std::size(kOduCounts))) - 1);
    m_sheet.Edit(kIduCount).SetText(std::to_string(std::max(g_System.UnitOfIDU, 1)));
    m_sheet.Edit(kHruCount).SetText(std::to_string(g_System.UnitOfHRU));
    ListModels();
}

// The models of the chosen family.
void CModelSelect::ListModels()
{
    const std::string& family = m_family.GetSelString();
    const std::vector<std::string_view> models = Models(family);
    MakeList(m_model, *this, kModel, {kLeft, 139}, kListLook, models);
    m_model.Enable(!models.empty());
    for (int item = 0; item < int(models.size()); ++item) {
        if (models.size() == 1 || FindModelType(family, models[std::size_t(item)]) == CurrentType())
            m_model.SetTopIndex(item);
    }
    const bool iduLine = family.empty() || OffersIduLine(family);
    if (!iduLine)
        m_sheet.Check(kOduSide).SetCheck(true);
    m_sheet.Check(kIduSide).Enable(iduLine);
    ShowLimits();
}

void CModelSelect::ListRefrigerants()
{
    MakeList(m_refrigerant, *this, kRefrigerant, {kRight, 106}, kListLook, kRefrigerants);
}

// The refrigerant of another model would make wrong pressures and temperatures. But a wrong click takes none away, and
// it may be chosen before the model.
void CModelSelect::FollowModel()
{
    const auto before = std::exchange(m_chosen, {m_family.GetSelString(), ChosenType()});
    if (before == m_chosen)
        return;
    const auto its = m_refrigerants.find(m_chosen);
    if (before.second != MTYPE_NONE || its != m_refrigerants.end()) {
        m_refrigerants[before] = m_refrigerant.GetTopIndex();
        ListRefrigerants();
    }
    if (its != m_refrigerants.end())
        m_refrigerant.SetTopIndex(its->second);
}

// How many units the chosen model can have.
void CModelSelect::ShowLimits()
{
    const ModelType& model = GetModelType(ChosenType());
    const UnitCounts most = model.Exists() ? model.most : UnitCounts{4, 64, 0};
    for (int item = 0; item < m_oduCount.GetItemCount(); ++item)
        m_oduCount.SetListActiveItem(item, item < most.odu);

    m_sheet.Label(kIduLabel).SetText(Format("%s  1 - %d", GetText("TXT_IDU_STR").c_str(), most.idu));
    m_sheet.Label(kHruLabel).SetText(Format("%s  0 - %d", GetText("TXT_HRU_NUMBER").c_str(), most.hru));
    CZtEdit& hru = m_sheet.Edit(kHruCount);
    if (most.hru > 0 && !hru.IsShown() && ParseInt(hru.GetText()) < 1)
        hru.SetText("1"); // a system that recovers heat has at least one as a rule
    hru.Show(most.hru > 0);
    m_sheet.Label(kHruLabel).Show(most.hru > 0);
    m_sheet.Edit(kIduCount).Show(most.idu > 1);
    m_sheet.Label(kIduLabel).Show(most.idu > 1);
    MarkCounts();
    for (CZtTinyCombo* const list : {&m_family, &m_model, &m_refrigerant})
        MarkOpenChoice(*list);
}

// A number that the model cannot have stands out; OK takes the nearest one.
void CModelSelect::MarkCounts()
{
    const UnitCounts counts = EnteredCounts();
    const ModelType& model = GetModelType(ChosenType());
    const UnitCounts allowed = model.Exists() ? model.Limit(counts) : counts;
    m_oduCount.SetTextColor(0, counts.odu == allowed.odu ? Look::kText : Look::kAlert);
    m_sheet.Edit(kIduCount).SetTextColor(counts.idu == allowed.idu ? Look::kText : Look::kAlert);
    m_sheet.Edit(kHruCount).SetTextColor(counts.hru == allowed.hru ? Look::kText : Look::kAlert);
}

int CModelSelect::ChosenType() const
{
    return FindModelType(m_family.GetSelString(), m_model.GetSelString());
}

UnitCounts CModelSelect::EnteredCounts()
{
    return {m_oduCount.GetTopIndex() + 1, ParseInt(m_sheet.Edit(kIduCount).GetText()),
            ParseInt(m_sheet.Edit(kHruCount).GetText())};
}

// The settings with what stands in the dialog now.
SETUP_INFO CModelSelect::Entered()
{
    SETUP_INFO setup = g_Setup;
    setup.Model1 = m_family.GetSelString();
    setup.Model2 = m_model.GetSelString();
    setup.Ref = m_refrigerant.GetSelString();
    for (const SiteText& site : kSiteTexts)
        setup.*site.text = Trim(m_sheet.Edit(site.number).GetText());
    setup.bIduLink = !m_sheet.Check(kOduSide).GetCheck();
    setup.Port = PortName(Trim(m_sheet.Edit(kPort).GetText()));
    return setup;
}

// The settings as they are. Only what they lack is taken from the dialog.
SETUP_INFO CModelSelect::Completed()
{
    SETUP_INFO setup = g_Setup;
    const SETUP_INFO entered = Entered();
    if (m_refrigerant.FindStringNoCase(setup.Ref) < 0)
        setup.Ref = entered.Ref;
    for (const SiteText& site : kSiteTexts)
        if (site.IsMissing(setup) && !site.IsMissing(entered))
            setup.*site.text = entered.*site.text;
    return setup;
}

// Tells what is missing, and leads there.
bool CModelSelect::IsComplete(const SETUP_INFO& setup)
{
    if (FindModelType(setup.Model1, setup.Model2) == MTYPE_NONE) {
        TellText("TXT_ERROR_SETUP_MODEL");
        return false;
    }
    // Without it every pressure and temperature of the circuit would be shown as 0.
    if (m_refrigerant.FindStringNoCase(setup.Ref) < 0) {
        TellText("TXT_ERROR_SETUP_REF");
        return false;
    }
    return HasSite(setup);
}

bool CModelSelect::HasSite(const SETUP_INFO& setup)
{
    if (g_bLabMenu || g_bPlayback)
        return true;
    for (const SiteText& site : kSiteTexts) {
        if (site.IsMissing(setup)) {
            m_sheet.Edit(site.number).SetFocus();
            TellText(site.missing);
            return false;
        }
    }
    return true;
}

// Also after Cancel, for the unit has told its model.
bool CModelSelect::BeginsMonitoring() const
{
    return m_atStart && g_bModelChosen;
}

// False: it cannot be monitored yet, for something is missing.
bool CModelSelect::KeepTold()
{
    if (ChosenType() != CurrentType()) { // what he has chosen for another model is not for this one
        ShowSystem();
        OnCommand(kModel);
    }
    const SETUP_INFO setup = Completed();
    if (!IsComplete(setup))
        return false;
    g_Setup = setup;
    SaveSettings();
    return true;
}

void CModelSelect::OnCommand(int number)
{
    switch (number) {
    case kFamily:
        ListModels();
        [[fallthrough]];
    case kModel:
        FollowModel();
        [[fallthrough]];
    case kRefrigerant:
    case kOduCount:
        ShowLimits();
        break;
    case kOk:
        if (!IsRefused() && IsComplete(Entered()))
            End(true);
        break;
    case kCancel:
        if (BeginsMonitoring() ? KeepTold() : HasSite(Completed()))
            End(false);
        break;
    }
}

Param CModelSelect::OnMessage(int message, Param a, Param b)
{
    if (message == TextBox::kTextChanged && (a == kIduCount || a == kHruCount))
        MarkCounts();
    return CZtDialog::OnMessage(message, a, b);
}

void CModelSelect::OnClose()
{
    if (BeginsMonitoring()) // so it is a Cancel with its checks
        OnCommand(kCancel);
    else
        End(false);
}

void CModelSelect::Apply()
{
    const SETUP_INFO old = g_Setup;
    const int oldType = g_Proto.nModelType;
    const UnitCounts oldCounts = {g_System.UnitOfODU, g_System.UnitOfIDU, g_System.UnitOfHRU};

    g_Setup = Entered();
    SetModelByName();
    const UnitCounts counts = CurrentModel().Limit(EnteredCounts());
    g_System.UnitOfODU = counts.odu;
    g_System.UnitOfIDU = counts.idu;
    g_System.UnitOfHRU = counts.hru;
    g_bModelChosen = 1;
    g_LinkAlive = g_IdentifyCount = g_CycleCount = g_FirstCycleDone = 0;

    if (!g_bNoLink) {
        g_Setup.bBaudSwitched = 0;
        g_Setup.nBaudRate = BaudOfLink();
        g_Parser.ReopenPort();
        if (!g_Parser.m_CommPort.IsOpen())
            g_Parser.m_CommPort.TellNotOpen();
    }
    if (g_Setup.bIduLink != old.bIduLink || g_Setup.Port != old.Port)
        NoteBreak(); // what was known is of another machine
    const bool changed = counts != oldCounts || g_Proto.nModelType != oldType || !EqualNoCase(g_Setup.Ref, old.Ref) ||
                         g_Setup.bIduLink != old.bIduLink || g_Setup.Port != old.Port;
    // With a link the hub makes the objects in any case.
    if (!g_Parser.OnModelConfirmed() && !m_atStart && (changed || !g_Parser.CurrentDecoder())) {
        SendToView(kViewRebuild, 0);
        if (g_Parser.CreateModelObjects() == CProtoParser::kNoObjects)
            TellText("TXT_NOT_SUPPORTED_FUCTION_ERR");
    }
    if (g_Proto.nModelType != oldType)
        SendToView(kViewTitle, 0);
    SaveSettings(); // the status panel hears of the site, so not before the items of the old model have been dropped
}
