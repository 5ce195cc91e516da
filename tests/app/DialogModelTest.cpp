#include "app/ModelSelect.h"
#include "proto/SettingsFile.h"
#include "proto/SystemState.h"
#include "tests/app/MainWindow.h"
#include "tests/support/ModelTypes.h"

#include <set>

namespace
{
using Dialog = CModelSelect;

// The way of the engineer through the model dialog. The port is one that the test holds.
class ModelDialog : public MainWindow
{
protected:
    void SetUp() override
    {
        MainWindow::SetUp();
        LoadSettings();
        g_Parser.m_CommPort.SetLine({[this](const std::string& name, int speed) {
                                         opened = name;
                                         baud = speed;
                                         return portWorks;
                                     },
                                     [](std::span<const std::uint8_t>) {}});
    }
    void TearDown() override
    {
        g_Parser.Stop();
        g_Parser.m_CommPort.SetLine({});
        MainWindow::TearDown();
    }

    // What a unit has told about itself, and what earlier visits have left.
    static void Known(std::string_view family, std::string_view model, UnitCounts counts)
    {
        SetModelByName(family, model);
        g_System.UnitOfODU = counts.odu;
        g_System.UnitOfIDU = counts.idu;
        g_System.UnitOfHRU = counts.hru;
        g_bModelChosen = 1;
        g_Setup.Ref = "R410A";
        g_Setup.Distributor = "North";
        g_Setup.Installer = "Kim";
        g_Setup.ModelName = "Roof 2";
        g_Setup.SiteName = "Tower";
        g_Setup.bIduLink = 0;
        g_Setup.Port = "/dev/ttyUSB0";
    }

    int Run(const std::function<void()>& way)
    {
        InDialog([&](Window& opened) {
            dialog = &opened;
            way();
            if (opened.IsModal()) // nothing has ended it
                opened.EndModal(0);
        });
        CModelSelect model;
        return model.DoModal(nullptr);
    }
    bool IsOpen() const { return Probe::Modal() == dialog; }

    Window& Control(int number) { return *dialog->Child(number); }
    CZtTinyCombo& List(int number) { return dynamic_cast<CZtTinyCombo&>(Control(number)); }
    CZtEdit& Field(int number) { return dynamic_cast<CZtEdit&>(Control(number)); }
    CZtCheck& Radio(int number) { return dynamic_cast<CZtCheck&>(Control(number)); }
    void Choose(int number, std::string_view item) { MainWindow::Choose(List(number), item); }
    void Enter(int number, std::string_view text)
    {
        Probe::Click(Field(number));
        Probe::PressKey(Field(number), Key::Home);
        Probe::PressKey(Field(number), Key::End, false, true);
        Probe::PressKey(Field(number), Key::Delete);
        Probe::Type(Field(number), text);
    }
    void Ok() { Probe::Click(Control(Dialog::kOk)); }

    Window* dialog = nullptr;
    std::string opened;
    int baud = 0;
    bool portWorks = true;
};
} // namespace

TEST_F(ModelDialog, FirstVisitWithoutAnAnswer)
{
    EXPECT_EQ(Run([&] {
                  Probe::KeepPicture(*dialog, "model-empty");
                  EXPECT_EQ(List(Dialog::kFamily).GetTopIndex(), -1);

                  // Each OK names the next thing that is missing.
                  Ok();
                  Choose(Dialog::kFamily, "Aeris H/R");
                  Ok();
                  Choose(Dialog::kModel, "Aeris 5 HR");
                  Ok();
                  Choose(Dialog::kRefrigerant, "R32");
                  Ok();
                  Enter(Dialog::kDistributor, "\xEC\x84\x9C\xEC\x9A\xB8 \xEA\xB3\xB5\xEC\xA1\xB0"); // Korean
                  Enter(Dialog::kInstaller, "  ");
                  Ok();
                  Enter(Dialog::kInstaller, "Lee ");
                  Enter(Dialog::kModelName, GetText("TXT_SETUP_MODELNAME")); // the placeholder
                  Ok();
                  Enter(Dialog::kModelName, "Roof; 2");
                  Ok();
                  const char* missing[] = {"TXT_ERROR_SETUP_MODEL",     "TXT_ERROR_SETUP_MODEL",
                                           "TXT_ERROR_SETUP_REF",       "TXT_ERROR_SETUP_DISTRIBUTOR",
                                           "TXT_ERROR_SETUP_INSTALLER", "TXT_ERROR_SETUP_MODELNAME",
                                           "TXT_ERROR_SETUP_SITENAME"};
                  ASSERT_EQ(boxes.size(), std::size(missing));
                  for (std::size_t i = 0; i < boxes.size(); ++i)
                      EXPECT_EQ(boxes[i], GetText(missing[i])) << i;
                  EXPECT_TRUE(IsOpen());
                  EXPECT_FALSE(g_bModelChosen);

                  Enter(Dialog::kSiteName, "Tower");
                  Choose(Dialog::kOduCount, "2Unit");
                  Enter(Dialog::kIduCount, "12");
                  Enter(Dialog::kHruCount, "3");
                  Probe::Click(Control(Dialog::kOduSide), {7, 7});
                  Enter(Dialog::kPort, " com3: ");
                  Probe::KeepPicture(*dialog, "model-filled");
                  Ok();
              }),
              1);
    EXPECT_TRUE(g_bModelChosen);
    EXPECT_EQ(g_Proto.nModelType, 52);
    EXPECT_EQ(opened, "COM3");
    EXPECT_EQ(baud, 9600);

    // The next visit finds it all again.
    g_Setup = {};
    g_System = {};
    g_bModelChosen = 0;
    ASSERT_TRUE(LoadSettings());
    EXPECT_EQ(g_Setup.Model2, "Aeris 5 HR");
    EXPECT_EQ(g_Setup.Ref, "R32");
    EXPECT_EQ(g_Setup.Distributor, "\xEC\x84\x9C\xEC\x9A\xB8 \xEA\xB3\xB5\xEC\xA1\xB0");
    EXPECT_EQ(g_Setup.Installer, "Lee");
    EXPECT_EQ(g_Setup.ModelName, "Roof; 2");
    EXPECT_EQ(g_Setup.Port, "COM3");
    EXPECT_EQ(g_Setup.bIduLink, 0);
    EXPECT_EQ(g_System.UnitOfODU, 2);
    EXPECT_EQ(g_System.UnitOfIDU, 12);
    EXPECT_EQ(g_System.UnitOfHRU, 3);
}

TEST_F(ModelDialog, IdentifiedUnitIsConfirmedByEnter)
{
    Known("Aeris H/P", "Aeris 5", {3, 20, 0});
    EXPECT_EQ(Run([&] {
                  Probe::KeepPicture(*dialog, "model-identified");
                  EXPECT_EQ(List(Dialog::kFamily).GetText(), "Aeris H/P");
                  EXPECT_EQ(List(Dialog::kModel).GetText(), "Aeris 5");
                  EXPECT_EQ(List(Dialog::kOduCount).GetText(), "3Unit");
                  EXPECT_EQ(Field(Dialog::kIduCount).GetText(), "20");
                  EXPECT_FALSE(Control(Dialog::kHruCount).IsShown());
                  Probe::PressKey(Field(Dialog::kSiteName), Key::Enter);
              }),
              1);
    EXPECT_TRUE(boxes.empty());
    EXPECT_EQ(g_System.UnitOfODU, 3);
    EXPECT_EQ(g_System.UnitOfIDU, 20);
    EXPECT_EQ(opened, "/dev/ttyUSB0");
}

TEST_F(ModelDialog, CountsStayWithinTheLimitsOfTheModel)
{
    struct Case {
        const char *family, *model, *idu, *hru;
        UnitCounts result;
    };
    const Case cases[] = {
        {"Aeris H/R", "Aeris 5 HR", "0", "0", {4, 1, 0}},
        {"Aeris H/R", "Aeris 5 HR", "", "99", {4, 1, 16}},
        {"Aeris S", "Aeris S", "65", nullptr, {1, 64, 0}},
        {"Chiller", "QTC Vanta II", nullptr, nullptr, {2, 1, 0}},
    };
    for (const Case& c : cases) {
        Known("Aeris H/P", "Aeris 5", {4, 8, 0});
        EXPECT_EQ(Run([&] {
                      Choose(Dialog::kFamily, c.family);
                      Choose(Dialog::kModel, c.model);
                      Choose(Dialog::kRefrigerant, "R410A");
                      EXPECT_EQ(Control(Dialog::kIduCount).IsShown(), c.idu != nullptr);
                      if (c.idu)
                          Enter(Dialog::kIduCount, c.idu);
                      EXPECT_EQ(Control(Dialog::kHruCount).IsShown(), c.hru != nullptr);
                      if (c.hru)
                          Enter(Dialog::kHruCount, c.hru);
                      Probe::KeepPicture(*dialog, Format("model-limits-%d", int(&c - cases)));
                      Ok();
                  }),
                  1);
        EXPECT_EQ((UnitCounts{g_System.UnitOfODU, g_System.UnitOfIDU, g_System.UnitOfHRU}), c.result)
            << c.model << " " << &c - cases;
    }
}

// No unit tells its refrigerant, and with that of another machine every pressure would be wrong.
TEST_F(ModelDialog, AnotherModelNeedsItsRefrigerant)
{
    Known("Aeris H/P", "Aeris 5", {1, 8, 0});
    g_Setup.Ref = "R22";
    EXPECT_EQ(Run([&] {
                  EXPECT_EQ(List(Dialog::kRefrigerant).GetText(), "R22");
                  Choose(Dialog::kFamily, "Aeris S"); // a wrong click
                  EXPECT_EQ(List(Dialog::kRefrigerant).GetTopIndex(), -1);
                  Choose(Dialog::kFamily, "Aeris H/P");
                  EXPECT_EQ(List(Dialog::kRefrigerant).GetText(), "R22");
                  Choose(Dialog::kModel, "Aeris IV");
                  Ok();
                  EXPECT_EQ(boxes, std::vector{GetText("TXT_ERROR_SETUP_REF")});
                  ASSERT_TRUE(IsOpen());
                  Choose(Dialog::kFamily, "Aeris H/R");
                  Choose(Dialog::kRefrigerant, "R407C"); // before the model
                  Choose(Dialog::kModel, "Aeris 5 HR");
                  Ok();
              }),
              1);
    EXPECT_EQ(g_Setup.Ref, "R407C");

    // A machine that is not known here has come since.
    SetModelByName("", "");
    Run([&] { EXPECT_EQ(List(Dialog::kRefrigerant).GetTopIndex(), -1); });
}

TEST_F(ModelDialog, AWrongFamilyTakesNoRefrigerantAway)
{
    constexpr int kFamily = Dialog::kFamily, kModel = Dialog::kModel, kRef = Dialog::kRefrigerant;
    const struct {
        const char* what;
        bool known; // another machine
        std::vector<std::pair<int, std::string_view>> choices;
        const char* refrigerant;
    } cases[] = {
        // clang-format off
        {"he reads it from the plate first", false, {{kRef, "R32"}, {kFamily, "Aeris S"}}, "R32"},
        {"the same where another machine was", true, {{kFamily, "GHP"}, {kRef, "R32"}, {kFamily, "Aeris S"}}, "R32"},
        {"the model has its own", false,
         {{kFamily, "Aeris H/R"}, {kModel, "Aeris 5 HR"}, {kRef, "R410A"}, {kFamily, "GHP"}, {kRef, "R407C"}}, "R410A"},
        // clang-format on
    };
    for (const auto& c : cases) {
        Known(c.known ? "Aeris H/P" : "", c.known ? "Aeris 5" : "", {1, 8, 0});
        EXPECT_EQ(Run([&] {
                      for (const auto& [list, item] : c.choices)
                          Choose(list, item);
                      Choose(kFamily, "Aeris H/R");
                      Choose(kModel, "Aeris 5 HR");
                      Ok();
                  }),
                  1);
        EXPECT_EQ(g_Setup.Ref, c.refrigerant) << c.what;
        EXPECT_EQ(boxes.size(), 0u) << c.what;
    }
}

TEST_F(ModelDialog, AWrongModelTakesNoOutdoorUnitAway)
{
    Known("Aeris H/P", "Aeris IV", {3, 20, 0});
    EXPECT_EQ(Run([&] {
                  Choose(Dialog::kFamily, "Aeris S");
                  Choose(Dialog::kModel, "Aeris S"); // which has one
                  Probe::KeepPicture(*dialog, "model-fewer-outdoor-units");
                  Choose(Dialog::kFamily, "Aeris H/P");
                  Ok();
              }),
              1);
    EXPECT_EQ(g_System.UnitOfODU, 3);
}

TEST_F(ModelDialog, SideOfTheLink)
{
    Known("Aeris H/P", "Aeris 5", {1, 8, 0});
    EXPECT_EQ(Run([&] {
                  Probe::Click(Control(Dialog::kIduSide), {7, 7});
                  Ok();
              }),
              1);
    EXPECT_TRUE(g_Setup.bIduLink);
    EXPECT_EQ(baud, 1200);

    // Chillers have no line of indoor units.
    EXPECT_EQ(Run([&] {
                  EXPECT_TRUE(Radio(Dialog::kIduSide).GetCheck());
                  Choose(Dialog::kFamily, "Chiller");
                  EXPECT_TRUE(Radio(Dialog::kOduSide).GetCheck());
                  Probe::Click(Control(Dialog::kIduSide), {7, 7});
                  EXPECT_TRUE(Radio(Dialog::kOduSide).GetCheck());
                  Choose(Dialog::kModel, "QTC");
                  Choose(Dialog::kRefrigerant, "R134A");
                  Probe::KeepPicture(*dialog, "model-chiller");
                  Ok();
              }),
              1);
    EXPECT_FALSE(g_Setup.bIduLink);
    EXPECT_EQ(baud, 2400);
}

TEST_F(ModelDialog, CancelKeepsEverything)
{
    Known("Aeris H/P", "Aeris 5", {3, 20, 0});
    EXPECT_EQ(Run([&] {
                  Choose(Dialog::kFamily, "Aeris H/R");
                  Enter(Dialog::kSiteName, "Harbour");
                  Probe::Click(Control(Dialog::kCancel));
              }),
              0);
    EXPECT_EQ(g_Setup.SiteName, "Tower");
    EXPECT_EQ(g_Proto.nModelType, 53);
    EXPECT_TRUE(opened.empty());

    // Not before the site is known.
    g_Setup.SiteName = GetText("TXT_SETUP_SITENAME");
    EXPECT_EQ(Run([&] {
                  Probe::Click(Control(Dialog::kCancel));
                  Probe::PressKey(*dialog, Key::Escape);
                  dialog->Send(kCloseMessage); // by the desktop
                  Application::Pump();
              }),
              0);
    EXPECT_EQ(boxes, std::vector(3, GetText("TXT_ERROR_SETUP_SITENAME")));

    // Without a model the program ends with the dialog, and needs no more than what has been entered.
    g_bModelChosen = 0;
    EXPECT_EQ(Run([&] {
                  Enter(Dialog::kSiteName, "Harbour");
                  Probe::Click(Control(Dialog::kCancel));
              }),
              0);
    EXPECT_EQ(boxes.size(), 3u) << "refused";
}

TEST_F(ModelDialog, CancelFromTheMenuChangesNothing)
{
    Open(Type::Aeris5);
    Known("Aeris H/P", "Aeris 5", {3, 20, 0});
    const auto settings = ReadWholeFile(home / "VARO.ini");
    view.ChooseModel();
    dialog = Probe::PopUps(view).back();
    ASSERT_TRUE(dynamic_cast<Dialog*>(dialog) && dialog->IsShown());
    Choose(Dialog::kModel, "Aeris IV");
    Choose(Dialog::kRefrigerant, "R22");
    Enter(Dialog::kSiteName, "");
    Probe::Click(Control(Dialog::kCancel));
    EXPECT_FALSE(dialog->IsShown());
    EXPECT_EQ(g_Setup.Ref + ' ' + g_Setup.SiteName, "R410A Tower");
    EXPECT_EQ(g_Proto.nModelType, Type::Aeris5);
    EXPECT_EQ(ReadWholeFile(home / "VARO.ini"), settings);
    EXPECT_TRUE(boxes.empty() && opened.empty());
}

// Another machine has named itself. It is watched after Cancel too, so what is missing is taken from the fields.
TEST_F(ModelDialog, CancelTakesWhatWasMissing)
{
    Known("Aeris H/P", "Aeris 5", {3, 20, 0});
    g_Setup.Ref = "";
    g_Setup.Installer = GetText("TXT_SETUP_INSTALLER");
    EXPECT_EQ(Run([&] {
                  const auto cancel = [&] { Probe::Click(Control(Dialog::kCancel)); };
                  cancel();
                  Choose(Dialog::kRefrigerant, "R32");
                  Enter(Dialog::kSiteName, "Harbour");
                  cancel();
                  Enter(Dialog::kInstaller, "Lee");
                  cancel();
              }),
              0);
    EXPECT_EQ(boxes, (std::vector{GetText("TXT_ERROR_SETUP_REF"), GetText("TXT_ERROR_SETUP_INSTALLER")}));
    EXPECT_EQ(g_Setup.Ref + ' ' + g_Setup.Installer + ' ' + g_Setup.SiteName, "R32 Lee Tower");

    g_Setup = {}; // the next start does not ask again
    g_bModelChosen = 0;
    ASSERT_TRUE(LoadSettings());
    EXPECT_EQ(g_Setup.Model2 + ' ' + g_Setup.Ref + ' ' + g_Setup.Installer, "Aeris 5 R32 Lee");
}

// He looks at another model, or takes a wrong one, and gives it up. The unit stays what it has told.
TEST_F(ModelDialog, CancelTakesNoRefrigerantOfAnotherModel)
{
    for (const std::string_view model : {"", "Aeris 5 HR"}) {
        const auto lookAtAnother = [&] {
            Choose(Dialog::kFamily, "Aeris H/R");
            if (!model.empty())
                Choose(Dialog::kModel, model);
            Choose(Dialog::kRefrigerant, "R22");
        };
        for (const bool back : {false, true}) {
            Known("Aeris H/P", "Aeris 5", {3, 20, 0});
            g_Setup.Ref = "";
            boxes.clear();
            EXPECT_EQ(Run([&] {
                          lookAtAnother();
                          if (back)
                              Choose(Dialog::kFamily, "Aeris H/P");
                          Probe::Click(Control(Dialog::kCancel));
                          ASSERT_TRUE(IsOpen());
                          EXPECT_EQ(boxes, std::vector{GetText("TXT_ERROR_SETUP_REF")});
                          EXPECT_EQ(List(Dialog::kModel).GetText(), "Aeris 5") << "whose refrigerant he is asked for";
                          EXPECT_EQ(List(Dialog::kRefrigerant).GetTopIndex(), -1);
                          EXPECT_EQ(Field(Dialog::kIduCount).GetText(), "20");
                          Choose(Dialog::kRefrigerant, "R32");
                          lookAtAnother();
                          Probe::Click(Control(Dialog::kCancel));
                      }),
                      0);
            EXPECT_EQ(g_Setup.Ref, "R32");
            EXPECT_EQ(boxes.size(), 1u);
        }
    }
}

TEST_F(ModelDialog, NothingChangesDuringARecording)
{
    for (int* const running : {&g_bRecording, &g_bPlayback}) {
        Known("Aeris H/P", "Aeris 5", {3, 20, 0});
        *running = 1;
        EXPECT_EQ(Run([&] {
                      Choose(Dialog::kRefrigerant, "R22");
                      Enter(Dialog::kSiteName, "Harbour");
                      Ok();
                  }),
                  0);
        *running = 0;
        EXPECT_EQ(g_Setup.Ref, "R410A");
        EXPECT_EQ(g_Setup.SiteName, "Tower");
        EXPECT_TRUE(opened.empty());
        EXPECT_EQ(std::exchange(boxes, {}), std::vector{GetText("TXT_ERROR_SETUP_BUSY")});
    }
}

TEST_F(ModelDialog, PortThatCannotBeOpened)
{
    Known("Aeris H/P", "Aeris 5", {3, 20, 0});
    portWorks = false;
    EXPECT_EQ(Run([&] {
                  Enter(Dialog::kPort, "ttyACM7");
                  Enter(Dialog::kSiteName, "Harbour");
                  Ok();
              }),
              1);
    Application::Pump();
    ASSERT_FALSE(boxes.empty());
    EXPECT_EQ(boxes[0], "Fail Port Open (/dev/ttyACM7)\n" + GetText("TXT_ERROR_SETUP_PORT"));
    EXPECT_EQ(g_Setup.SiteName, "Harbour"); // applied all the same
}

TEST_F(ModelDialog, TabLeadsThroughTheFields)
{
    Known("Aeris H/P", "Aeris 5", {3, 20, 0});
    Run([&] {
        // HRU is hidden.
        const int order[] = {Dialog::kIduCount, Dialog::kDistributor, Dialog::kInstaller, Dialog::kModelName,
                             Dialog::kSiteName};
        Field(order[0]).SetFocus();
        for (const int number : order) { // each is selected when it is reached, so typing replaces what stands there
            Probe::Type(*dialog, "7");
            EXPECT_EQ(Field(number).GetText(), "7") << number;
            Probe::PressKey(*dialog, Key::Tab);
        }
        EXPECT_EQ(dialog->FocusedStop(), dialog->Child(Dialog::kOduSide));
        Probe::PressKey(*dialog, Key::Tab, false, true);
        Probe::Type(*dialog, "8");
        EXPECT_EQ(Field(Dialog::kSiteName).GetText(), "8");
    });
}

TEST_F(ModelDialog, TheLaboratoryCanChooseEveryType)
{
    g_bLabMenu = 1;
    std::set<int> types;
    Run([&] {
        for (int family = 0; family < List(Dialog::kFamily).GetItemCount(); ++family) {
            const std::string name = List(Dialog::kFamily).GetListString(family);
            Choose(Dialog::kFamily, name);
            for (int model = 0; model < List(Dialog::kModel).GetItemCount(); ++model)
                EXPECT_TRUE(types.insert(FindModelType(name, List(Dialog::kModel).GetListString(model))).second);
        }
    });
    EXPECT_EQ(std::vector(types.begin(), types.end()), TypesThat(AnyModel));
}
