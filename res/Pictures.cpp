#include "res/Paint.h"

#include <map>

// clang-format off
#define ID(name) name, #name
constexpr PictureRow kPictures[] = {
    // number and name, width, height, faces, transparent, painter, what it is
    // ---- Shared by several windows
    {ID(IDB_TITBTN_EXIT), 60, 20, "NPH", false, TitleButton<Icons::Close>, "close"},
    {ID(IDB_TITBTN_ICONIC), 60, 20, "NPH", false, TitleButton<Icons::Minimise>, "minimise"},
    {ID(IDB_COMCHK_CHECK), 30, 15, "UC", false, CheckBox, "check box"},
    {ID(IDB_COMCHK_RADIO_BLACK), 45, 15, "UCD", false, Radio, "radio on a light ground"},
    {ID(IDB_COMCHK_RADIO_GRAY), 45, 15, "UCD", false, Radio, "radio on the grey panels"},
    {ID(IDB_COMCHK_CHECKBOX), 54, 18, "UCD", false, CheckBox, "pipe box"},
    {ID(IDB_DIALOG_SAVE_OPTION_TG), 96, 16, "UCD", false, Switch, "small switch"},
    {ID(IDB_DIALOG_FDD_BT), 132, 28, "NP", false, DarkButton, "text button"},
    {ID(IDB_DIALOG_FDD_COMBO), 468, 24, "NOH", false, DropList, "drop list, arrow in the last 15 px"},
    {ID(IDB_DIALOG_UPDATE_BT_OK), 192, 25, "NPH", false, OkButton, "button with the word OK"},
    {ID(IDB_MONTAB_BIG), 312, 25, "AI", false, Tab, "wide tab"},
    {ID(IDB_MONTAB_DEFAULT), 260, 25, "AI", false, Tab, "tab"},

    // ---- Run-mode dialog
    {ID(IDB_DIALOG_COMMSELECT_BG), 600, 500, "N", false, RunModeGround, "ground with title"},
    {ID(IDB_DIALOG_COMMSELECT_BT_MONITORING), 261, 87, "NPD", false, RunModeButton, "icon and word: monitoring"},
    {ID(IDB_DIALOG_COMMSELECT_BT_LOADING), 261, 87, "NPD", false, RunModeButton, "icon and word: view a recording"},
    {ID(IDB_DIALOG_COMMSELECT_BT_PDFDOWN), 261, 87, "NPD", false, RunModeButton, "icon and word: download the manual"},
    {ID(IDB_DIALOG_COMMSELECT_BT_UPGRADE), 261, 87, "NPD", false, RunModeButton, "icon and word: update the program"},

    // ---- Main window
    {ID(IDB_TITLEBAR_BK), 1280, 29, "N", false, MainTitle, "title bar, program name in the first 70 px"},
    {ID(IDB_TITCMB_MENU), 364, 19, "NOHD", false, MenuTitle, "menu title"},
    {ID(IDB_VWTAB_MAIN), 300, 26, "AI", false, Tab, "main tab"},
    {ID(IDB_VWICON_SAVE), 75, 25, "UCH", false, Tool<Icons::Record>, "record; checked while recording"},
    {ID(IDB_VWICON_CAPTURE), 75, 25, "NPH", false, Tool<Icons::Camera>, "picture of the window"},
    {ID(IDB_VWICON_CTRL), 75, 25, "NPH", false, Tool<Icons::Remote>, "indoor-unit control"},
    {ID(IDB_VWICON_HELP), 75, 25, "NPH", false, Tool<Icons::Question>, "help"},
    {ID(IDB_VWICON_ALARM), 75, 25, "UCH", false, Tool<Icons::Bell, Icons::BellOff>, "bell; checked = silenced"},
    {ID(IDB_VWICON_AI), 75, 25, "UCH", false, Tool<Icons::CheckPoint>, "check-point display"},
    {ID(IDB_STATEINFO_BK), 142, 726, "N", false, StatusGround, "status panel: heading bands 129x21 at y 8, 130, 362, 502; field frames"},

    // ---- Model, recording options, display units
    {ID(IDB_DIALOG_MODEL_SELECT_BG), 600, 500, "N", false, ModelGround, "title and six panels"},
    {ID(IDB_DIALOG_START_BT), 180, 28, "NP", false, DarkButton, "text button"},
    {ID(IDB_DIALOG_SAVE_OPTION_BG), 391, 103, "N", false, RecordingOptionsGround, "ground"},
    {ID(IDB_DIALOG_SAVE_OPTION_COMBO), 324, 24, "NOH", false, DropList, "drop list"},
    {ID(IDB_DIALOG_SAVE_OPTION_BT), 180, 52, "NPH", false, DarkButton, "text button"},
    {ID(IDB_DIALOG_UNIT_CONVERSION_BG), 350, 210, "N", false, UnitsGround, "ground; names the four quantities"},
    {ID(IDB_DIALOG_UNIT_CONVERSION_BT), 180, 26, "NPH", false, DarkButton, "text button"},

    // ---- Monitoring page
    {ID(IDB_MONBTN_IDUMORE), 360, 23, "NPH", false, LightButton, "text button over the indoor-unit list"},
    {ID(IDB_MONTAB_HR), 320, 24, "AI", false, Tab, "indoor-unit tab with room for the arrows at both ends"},
    {ID(IDB_MONTAB_HR_LEFT), 30, 10, "NPH", false, TabArrow<Icons::Left>, "arrow left"},
    {ID(IDB_MONTAB_HR_RIGHT), 30, 10, "NPH", false, TabArrow<Icons::Right>, "arrow right"},
    {ID(IDB_MONTAB_GRAPH), 212, 25, "AI", false, Tab, "tab of a trend graph"},
    {ID(IDB_MONTBL_SEC1_BK), 528, 140, "N", false, Grid, "grid of the summary: 4 rows, 6 columns"},
    {ID(IDB_MONTBL_SEC2_BK), 528, 209, "N", false, Grid, "grid of the indoor-unit list: heading, 8 rows, 10 columns"},
    {ID(IDB_MONTBL_SEC3_BK), 264, 241, "N", false, Grid, "grid: 10 rows"},
    {ID(IDB_MONTBL_SEC3ONE_BK), 264, 241, "N", false, Grid, "grid: 10 rows; one outdoor unit"},
    {ID(IDB_MONTBL_SEC4_BK), 312, 172, "N", false, Grid, "grid: 7 rows"},
    {ID(IDB_MONTBL_SEC4ONE_BK), 312, 172, "N", false, Grid, "grid: 7 rows; one outdoor unit"},
    {ID(IDB_MONTBL_SEC5_BK), 312, 465, "N", false, Grid, "grid: 21 rows"},
    {ID(IDB_MONTBL_SEC5ONE_BK), 312, 465, "N", false, Grid, "grid: 21 rows; one outdoor unit"},
    {ID(IDB_MONTBL_SEC8_BK), 264, 115, "N", false, Grid, "grid: 4 rows"},
    {ID(IDB_MONTBL_SEC8ONE_BK), 264, 115, "N", false, Grid, "grid: 4 rows; one outdoor unit"},
    {ID(IDB_MONICON_LAMP), 80, 20, "0123", true, Lamp, "lamp: no value; 0 off; 1 on; 2 limit or alert"},
    {ID(IDB_MONICON_MODE), 180, 20, "012345678", true, ModeCode, "blank; mode codes 0 to 7"},
    {ID(IDB_MONICON_WIND), 160, 20, "01234567", true, FanCode, "blank; fan codes 0 to 6"},
    {ID(IDB_INDEX_MINIG_TAB1), 792, 20, "N", false, IndexStrip, "ground of the strip under trend graph 1"},
    {ID(IDB_INDEX_MINIG_TAB2), 792, 20, "N", false, IndexStrip, "ground of the strip under trend graph 2"},
    {ID(IDB_INDEX_MINIG_TAB3), 792, 20, "N", false, IndexStrip, "ground of the strip under trend graph 3"},
    {ID(IDB_INDEX_MINIG_TAB4), 792, 20, "N", false, IndexStrip, "ground of the strip under trend graph 4"},
    {ID(IDB_INDEX_MINIG_TAB5), 792, 20, "N", false, IndexStrip, "ground of the strip under trend graph 5"},
    {ID(IDB_INDEX_MINIG_TAB6), 792, 20, "N", false, IndexStrip, "ground of the strip under trend graph 6"},
    {ID(IDB_INDEX_MINIG_TAB7), 792, 20, "N", false, IndexStrip, "ground of the strip under trend graph 7"},

    // ---- Detail graphs and their dialogs
    {ID(IDB_GRAPH_CONTROL_BG), 1108, 664, "N", false, GraphGround, "frames around the three groups of buttons"},
    {ID(IDB_GRAPH_BUTTON), 180, 28, "NP", false, LightButton, "text button"},
    {ID(IDB_GRAPH_TRACE_EDIT), 90, 25, "N", false, Field, "field of the traced value"},
    {ID(IDB_GRAPH_TIME_EDIT), 150, 25, "N", false, Field, "field of the time"},
    {ID(IDB_BUFTIME_SLIDER), 315, 48, "N", true, Slider, "track 25 high; below it thumb 19 wide, then gauge bar"},
    {ID(IDB_VIEWTIME_SLIDER), 315, 28, "N", true, Slider, "track 15 high; below it thumb 19 wide"},
    {ID(IDB_MONTAB_ITEM), 158, 26, "AI", false, Tab, "tab of a list of items"},
    {ID(IDB_COLORTBL_000000), 60, 20, "NPH", false, Swatch, "line colour"},
    {ID(IDB_COLORTBL_808080), 60, 20, "NPH", false, Swatch, "line colour"},
    {ID(IDB_COLORTBL_800000), 60, 20, "NPH", false, Swatch, "line colour"},
    {ID(IDB_COLORTBL_808000), 60, 20, "NPH", false, Swatch, "line colour"},
    {ID(IDB_COLORTBL_008000), 60, 20, "NPH", false, Swatch, "line colour"},
    {ID(IDB_COLORTBL_008080), 60, 20, "NPH", false, Swatch, "line colour"},
    {ID(IDB_COLORTBL_000080), 60, 20, "NPH", false, Swatch, "line colour"},
    {ID(IDB_COLORTBL_800080), 60, 20, "NPH", false, Swatch, "line colour"},
    {ID(IDB_COLORTBL_808040), 60, 20, "NPH", false, Swatch, "line colour"},
    {ID(IDB_COLORTBL_004040), 60, 20, "NPH", false, Swatch, "line colour"},
    {ID(IDB_COLORTBL_0080FF), 60, 20, "NPH", false, Swatch, "line colour"},
    {ID(IDB_COLORTBL_004080), 60, 20, "NPH", false, Swatch, "line colour"},
    {ID(IDB_COLORTBL_8000FF), 60, 20, "NPH", false, Swatch, "line colour"},
    {ID(IDB_COLORTBL_804000), 60, 20, "NPH", false, Swatch, "line colour"},
    {ID(IDB_COLORTBL_FFFFFF), 60, 20, "NPH", false, Swatch, "line colour"},
    {ID(IDB_COLORTBL_C0C0C0), 60, 20, "NPH", false, Swatch, "line colour"},
    {ID(IDB_COLORTBL_FF0000), 60, 20, "NPH", false, Swatch, "line colour"},
    {ID(IDB_COLORTBL_FFFF00), 60, 20, "NPH", false, Swatch, "line colour"},
    {ID(IDB_COLORTBL_00FF00), 60, 20, "NPH", false, Swatch, "line colour"},
    {ID(IDB_COLORTBL_00FFFF), 60, 20, "NPH", false, Swatch, "line colour"},
    {ID(IDB_COLORTBL_0000FF), 60, 20, "NPH", false, Swatch, "line colour"},
    {ID(IDB_COLORTBL_FF00FF), 60, 20, "NPH", false, Swatch, "line colour"},
    {ID(IDB_COLORTBL_FFFF80), 60, 20, "NPH", false, Swatch, "line colour"},
    {ID(IDB_COLORTBL_00FF80), 60, 20, "NPH", false, Swatch, "line colour"},
    {ID(IDB_COLORTBL_80FFFF), 60, 20, "NPH", false, Swatch, "line colour"},
    {ID(IDB_COLORTBL_8080FF), 60, 20, "NPH", false, Swatch, "line colour"},
    {ID(IDB_COLORTBL_FF0080), 60, 20, "NPH", false, Swatch, "line colour"},
    {ID(IDB_COLORTBL_FF8040), 60, 20, "NPH", false, Swatch, "line colour"},
    {ID(IDB_DIALOG_GRAPH_ITEM), 930, 566, "N", false, GraphItemsGround, "ground of the item chooser"},
    {ID(IDB_DIALOG_GRAPH_AXIS), 380, 396, "N", false, GraphAxesGround, "ground of the axis dialog"},
    {ID(IDB_GRAPH_COLOR_SELECT_BG), 380, 100, "N", false, GraphColoursGround, "ground of the colour dialog"},
    {ID(IDB_SELITEM_SEC1_BK), 312, 250, "N", false, Grid, "grid: heading, 12 rows"},
    {ID(IDB_SELITEM_SEC3_BK), 264, 228, "N", false, Grid, "grid: heading, 10 rows"},
    {ID(IDB_SELITEM_SEC3ONE_BK), 264, 228, "N", false, Grid, "grid: heading, 10 rows; one outdoor unit"},
    {ID(IDB_SELITEM_SEC4_BK), 312, 176, "N", false, Grid, "grid: heading, 7 rows"},
    {ID(IDB_SELITEM_SEC4ONE_BK), 312, 176, "N", false, Grid, "grid: heading, 7 rows; one outdoor unit"},
    {ID(IDB_SELITEM_SEC5_BK), 312, 450, "N", false, Grid, "grid: heading, 21 rows"},
    {ID(IDB_SELITEM_SEC5ONE_BK), 312, 450, "N", false, Grid, "grid: heading, 21 rows; one outdoor unit"},
    {ID(IDB_SELITEM_SEC8_BK), 264, 107, "N", false, Grid, "grid: heading, 4 rows"},
    {ID(IDB_SELITEM_SEC8ONE_BK), 264, 107, "N", false, Grid, "grid: heading, 4 rows; one outdoor unit"},

    // ---- Update, additional information, utility windows
    {ID(IDB_DIALOG_UPDATE_BG), 370, 99, "N", false, DownloadGround, "ground"},
    {ID(IDB_DIALOG_UPDATE_STATE_BG), 315, 7, "N", false, Trough, "trough of the progress bar"},
    {ID(IDB_DIALOG_UPDATE_PROGRESS), 311, 3, "N", false, FullBar, "full progress bar"},
    {ID(IDB_DIALOG_UPDATE_BT_CANCEL), 192, 25, "NPH", false, CancelButton, "button with the word Cancel"},
    {ID(IDB_ADDITIONLDIALOG_HEADER_BK), 920, 640, "N", false, EngineGround, "ground"},
    {ID(IDB_ADDITIONLDIALOG_UPDATE_BT), 180, 28, "NP", false, DarkButton, "text button"},
    {ID(IDB_ADDITIONALTBL_SEC1_BK), 565, 116, "N", false, Grid, "grid of table 1"},
    {ID(IDB_ADDITIONALTBL_SEC2_BK), 316, 116, "N", false, Grid, "grid of table 2"},
    {ID(IDB_ADDITIONALTBL_SEC3_BK), 565, 320, "N", false, Grid, "grid of table 3"},
    {ID(IDB_ADDITIONALTBL_SEC4_BK), 316, 320, "N", false, Grid, "grid of table 4"},
    {ID(IDB_HEADER_FULL), 710, 29, "N", false, AbbreviationsTitle, "title bar of the abbreviations window"},
    {ID(IDB_DIALOG_COMM_BG), 500, 440, "N", false, LinkMonitorGround, "ground of the communication monitor"},
    {ID(IDB_COMSCR_SCROLLBAR), 144, 64, "N", false, ScrollSkin, "scroll-bar skin"},
    {ID(IDB_VARO_INFO_BG), 350, 290, "N", false, ProgramGround, "ground of the program information"},
    {ID(IDB_DATA_PROGRESS), 262, 11, "N", false, FullBar, "full progress bar"},

    // ---- Player
    {ID(IDB_DIALOG_DATAFILE_BG), 480, 104, "N", false, PlayerGround, "ground"},
    {ID(IDB_DFILE_BUTTON), 210, 24, "NPH", false, DarkButton, "text button"},
    {ID(IDB_DFILE_SLIDER), 450, 28, "N", true, Slider, "track 15 high; below it thumb 22 wide"},

    // ---- Cycle page: title, page button, icons
    {ID(IDB_CYCLEVIEW_TITLE), 235, 40, "N", false, CycleTitle, "title of the page"},
    {ID(IDB_CYCLEVIEW_GRPBTN), 480, 30, "NPH", false, PageButton, "page button, an arrow in the 15 px at each end"},
    {ID(IDB_CYCLEVIEW_FAN), 280, 70, "0123", false, TurningFan, "turning fan"},
    {ID(IDB_CYCLEVIEW_FAN_RED), 280, 70, "0123", false, TurningFan, "turning fan, alert"},
    {ID(IDB_CYCLEVIEW_ACC), 116, 83, "01", true, Vessel, "accumulator, liquid moving (700 ms a frame)"},
    {ID(IDB_CYCLEVIEW_REC), 116, 83, "01", true, Vessel, "receiver, the same"},
    {ID(IDB_CYCLEVIEW_OS), 116, 83, "01", true, Vessel, "oil separator, the same"},
    {ID(IDB_CYCLEVIEW_COMP_ONOFF), 80, 20, "01", false, OnOff, "constant-speed compressor: off, on"},
    {ID(IDB_CYCLEVIEW_COMP_PROGRESS), 240, 13, "012345", false, CompressorBar, "bar of a running compressor; frame 0 = stopped"},
    {ID(IDB_CYCLEVIEW_COMP_PROGRESS_RED), 40, 13, "N", false, CompressorBar, "the same, alert"},
    {ID(IDB_CYCLEVIEW_EVA), 270, 100, "012", true, Evaporator, "evaporator of a turbo chiller, moving (800 ms)"},
    {ID(IDB_CYCLEVIEW_CON), 252, 100, "012", true, Condenser, "condenser of a turbo chiller, moving (800 ms)"},
    {ID(IDB_CYCLEVIEW_MOTOR), 180, 77, "01234", true, Motor, "motor of a turbo chiller, turning (500 ms)"},
    {ID(IDB_CYCLEVIEW_VALVE_ONOFF), 32, 16, "01", true, Valve, "valve: off, on"},

    // ---- Outdoor-unit, heat-recovery and valve control
    {ID(IDB_DIALOG_ODUCONTROL_TITLE), 710, 29, "N", false, PlainTitle, "title bar without words; the dialog writes its caption"},
    {ID(IDB_DIALOG_IDULEVCONTROL_TITLE), 710, 29, "N", false, PlainTitle, "title bar"},
    {ID(IDB_HELP_ODU_VANTA4), 616, 600, "N", false, HelpSheet, "help sheet: what each row and box of the dialog does"},
    {ID(IDB_HELP_ODU_VANTA3), 616, 600, "N", false, HelpSheet, "the same for the 13-byte families"},
    {ID(IDB_HELP_ODU_SINGLEP), 616, 600, "N", false, HelpSheet, "the same for the single packages"},
    {ID(IDB_HELP_HRU), 616, 360, "N", false, HelpSheet, "the same for the heat-recovery units"},

    // ---- Indoor-unit control
    {ID(IDB_DIALOG_IDUCONTOL_BG), 676, 627, "N", false, IndoorUnitsGround, "ground"},
    {ID(IDB_DIALOG_IDUCONTROL_TAB_BG), 100, 26, "N", false, TabGround, "ground of the page label"},
    {ID(IDB_DIALOG_IDUCONTROL_TAB_LEFT), 30, 10, "NPH", false, TabArrow<Icons::Left>, "arrow left"},
    {ID(IDB_DIALOG_IDUCONTROL_TAB_RIGHT), 30, 10, "NPH", false, TabArrow<Icons::Right>, "arrow right"},
    {ID(IDB_DIALOG_IDUCONTROL_ALL_SELECT), 200, 26, "NP", false, LightButton, "text button"},
    {ID(IDB_DIALOG_IDUCONTROL_MODE_STOP), 126, 42, "NPD", false, Command<Icons::Power, Look::kQuiet>, "mode icon: stop"},
    {ID(IDB_DIALOG_IDUCONTROL_MODE_COOL), 126, 42, "NPD", false, Command<Icons::Snow, Look::kCool>, "mode icon: cooling"},
    {ID(IDB_DIALOG_IDUCONTROL_MODE_HEAT), 126, 42, "NPD", false, Command<Icons::Sun, Look::kHeat>, "mode icon: heating"},
    {ID(IDB_DIALOG_IDUCONTROL_MODE_WIND), 126, 42, "NPD", false, Command<Icons::Fan, Look::kWind>, "mode icon: fan"},
    {ID(IDB_DIALOG_IDUCONTROL_WIND_LOW), 84, 42, "NP", false, FanSpeed, "fan icon: low"},
    {ID(IDB_DIALOG_IDUCONTROL_WIND_MID), 84, 42, "NP", false, FanSpeed, "fan icon: middle"},
    {ID(IDB_DIALOG_IDUCONTROL_WIND_HIGH), 84, 42, "NP", false, FanSpeed, "fan icon: high"},
    {ID(IDB_DIALOG_IDUCONTROL_DRIVE_ON), 120, 40, "NP", false, Command<Icons::Play, Look::kGood, 22>, "start"},
    {ID(IDB_DIALOG_IDUCONTROL_DRIVE_OFF), 120, 40, "NP", false, Command<Icons::Stop, Look::kAlert, 22>, "stop"},
    {ID(IDB_DIALOG_IDUCONTROL_BT_UP), 64, 22, "NP", false, Command<Icons::Up, Look::kText, 14>, "set temperature up"},
    {ID(IDB_DIALOG_IDUCONTROL_BT_DOWN), 64, 22, "NP", false, Command<Icons::Down, Look::kText, 14>, "set temperature down"},
    {ID(IDB_DIALOG_IDUCONTROL_OPERATION_OFF), 40, 35, "N", false, UnitMode, "unit: off"},
    {ID(IDB_DIALOG_IDUCONTROL_OPERATION_COOL), 40, 35, "N", false, UnitMode, "unit: cooling"},
    {ID(IDB_DIALOG_IDUCONTROL_OPERATION_HEAT), 40, 35, "N", false, UnitMode, "unit: heating"},
    {ID(IDB_DIALOG_IDUCONTROL_OPERMODE), 80, 20, "0123", false, SetMode, "set mode: stop, fan, cool, heat"},
    {ID(IDB_DIALOG_IDUCONTROL_NEWOPERMODE), 80, 20, "0123", false, SetMode, "set mode: stop, cool, heat, fan"},
    {ID(IDB_DIALOG_IDUCONTROL_NEWNEWOPERMODE), 120, 20, "012345", false, SetMode, "set mode: cool, unused, fan, unused, heat, stop"},
    {ID(IDB_DIALOG_IDUCONTROL_WINMODE), 200, 20, "0123456789", false, SetFan, "fan: none; then low, middle, high, each for fan, cool, heat"},
    {ID(IDB_DIALOG_IDUCONTROL_NEWWINMODE), 200, 20, "0123456789", false, SetFan, "the same in the order cool, heat, fan"},
    {ID(IDB_DIALOG_IDUCONTROL_NEWNEWWINMODE), 200, 20, "0123456789", false, SetFan, "the same in the order cool, fan, heat"},

    // ---- Heat-recovery units: set-up and search
    {ID(IDB_DIALOG_HRUSET_BG), 482, 380, "N", false, BranchSetGround, "ground of the set-up"},
    {ID(IDB_DIALOG_HRUSET_SAVE), 100, 50, "NP", false, Command<Icons::Disk, Look::kText>, "save"},
    {ID(IDB_DIALOG_HRUSET_COMBO), 378, 24, "NOH", false, DropList, "drop list"},
    {ID(IDB_DIALOG_HRUSEARCH_BG), 612, 532, "N", false, BranchSearchGround, "ground of the search: 16 panels at step 114, 123"},
    {ID(IDB_DIALOG_HRUSEARCH_MODE_COOL), 144, 48, "NPD", false, Command<Icons::Snow, Look::kCool, 30>, "icon: search in cooling"},
    {ID(IDB_DIALOG_HRUSEARCH_MODE_HEAT), 144, 48, "NPD", false, Command<Icons::Sun, Look::kHeat, 30>, "icon: search in heating"},
    {ID(IDB_DIALOG_HRUSEARCH_MODE_MULTI), 144, 48, "NPD", false, Command<Icons::SnowAndSun, Look::kText, 34>, "icon: search in both"},
    {ID(IDB_DIALOG_HRUSEARCH_MODE_RANDOM), 144, 48, "NPD", false, Command<Icons::Thermometer, Look::kText, 30>, "icon: choose the mode by temperatures"},
    {ID(IDB_DIALOG_HRUSEARCH_OPERATION_OFF), 40, 35, "N", false, BranchMode, "HRU: off"},
    {ID(IDB_DIALOG_HRUSEARCH_OPERATION_COOL), 40, 35, "N", false, BranchMode, "HRU: cooling"},
    {ID(IDB_DIALOG_HRUSEARCH_OPERATION_HEAT), 40, 35, "N", false, BranchMode, "HRU: heating"},
    {ID(IDB_DIALOG_HRUSEARCH_OPERATION_MULTI), 40, 35, "N", false, BranchMode, "HRU: both"},
    {ID(IDB_DIALOG_HRUSEARCH_DRIVE_ON), 100, 50, "NP", false, Command<Icons::Play, Look::kGood, 22>, "start"},
    {ID(IDB_DIALOG_HRUSEARCH_DRIVE_RESET), 100, 50, "NP", false, Command<Icons::Reset, Look::kText, 26>, "default"},
    {ID(IDB_DIALOG_HRUSEARCH_LBT_UP), 40, 12, "NP", false, Command<Icons::Up, Look::kText, 9>, "large arrow up"},
    {ID(IDB_DIALOG_HRUSEARCH_LBT_DOWN), 40, 12, "NP", false, Command<Icons::Down, Look::kText, 9>, "large arrow down"},
    {ID(IDB_DIALOG_HRUSEARCH_SBT_UP), 32, 8, "NP", false, Command<Icons::Plus, Look::kText, 7>, "plus"},
    {ID(IDB_DIALOG_HRUSEARCH_SBT_DOWN), 32, 8, "NP", false, Command<Icons::Dash, Look::kText, 7>, "minus"},

    // ---- Checks and service
    {ID(IDB_DIALOG_FDD_BG), 600, 350, "N", false, FaultCheckGround, "ground"},
    {ID(IDB_DIALOG_FDD_DP_STATE), 90, 34, "N", false, DarkField, "field of a state"},
    {ID(IDB_DIALOG_AUTO_CHECK), 680, 620, "N", false, SensorCheckGround, "ground: 2 outdoor, 16 indoor panels"},
    {ID(IDB_DIALOG_AUTO_CHK_BTN), 30, 15, "UC", false, CheckBox, "check box of a unit"},
    {ID(IDB_DIALOG_AUTO_CHK_ODU_NORMAL), 60, 35, "N", false, CheckedUnit, "outdoor unit: still counting"},
    {ID(IDB_DIALOG_AUTO_CHK_ODU_NG), 60, 35, "N", false, CheckedUnit, "outdoor unit: failed"},
    {ID(IDB_DIALOG_AUTO_CHK_ODU_OK), 60, 35, "N", false, CheckedUnit, "outdoor unit: passed"},
    {ID(IDB_DIALOG_AUTO_CHK_IDU_NORMAL), 60, 35, "N", false, CheckedUnit, "indoor unit: still counting"},
    {ID(IDB_DIALOG_AUTO_CHK_IDU_NG), 60, 35, "N", false, CheckedUnit, "indoor unit: failed"},
    {ID(IDB_DIALOG_AUTO_CHK_IDU_OK), 60, 35, "N", false, CheckedUnit, "indoor unit: passed"},
    {ID(IDB_DIALOG_AUTO_CHK_ALARM_NORMAL), 20, 20, "N", false, CheckLamp, "lamp: no result"},
    {ID(IDB_DIALOG_AUTO_CHK_ALARM_NG), 20, 20, "N", false, CheckLamp, "lamp: failed"},
    {ID(IDB_DIALOG_AUTO_CHK_ALARM_NG2), 20, 20, "N", false, CheckLamp, "lamp: check not running"},
    {ID(IDB_DIALOG_AUTO_CHK_ALARM_OK), 20, 20, "N", false, CheckLamp, "lamp: running or passed"},

    // ---- Grid windows
    {ID(IDB_DIALOG_EMER_CONTROL), 410, 650, "N", false, GridWindowGround, "ground"},
    {ID(IDB_DIALOG_NOISE_BG), 410, 650, "N", false, GridWindowGround, "ground"},
    {ID(IDB_DIALOG_MISC_BG), 410, 650, "N", false, GridWindowGround, "ground"},
    {ID(IDB_DIALOG_FDDINFO_BG), 410, 650, "N", false, GridWindowGround, "ground"},
    {ID(IDB_DIALOG_FDD_BT2), 260, 28, "NP", false, DarkButton, "text button"},
    {ID(IDB_DIALOG_SPECIALIDU), 627, 664, "N", false, GridWindowGround, "ground: special indoor units"},
    {ID(IDB_DIALOG_HRU), 627, 664, "N", false, GridWindowGround, "ground: heat-recovery units"},
    {ID(IDB_DLG_DIAGNOSIS_BG), 557, 417, "N", false, GridWindowGround, "ground: check points"},
    {ID(IDB_DIALOG_EMERGE_VALUE_G), 54, 22, "N", false, CellState, "cell picture 0, green"},
    {ID(IDB_DIALOG_EMERGE_VALUE_B), 54, 22, "N", false, CellState, "cell picture 1, blue"},
    {ID(IDB_DIALOG_EMERGE_VALUE_R), 54, 22, "N", false, CellState, "cell picture 2, red"},

    // ---- Cycle backgrounds
    {ID(IDB_CYVANTA3_COLD_BK), 1097, 615, "N", false, CircuitGround, "AerisII_MM, AerisII_MS, AerisIII: air coil, subcooler, inverter and 2 constant-speed compressors"},
    {ID(IDB_CYVANTA3_HEAT_BK), 1097, 615, "N", false, CircuitGround, "AerisII_MM, AerisII_MS, AerisIII, heating"},
    {ID(IDB_CYVANTA4_COLD_BK), 1097, 615, "N", false, CircuitGround, "AerisIV: air coil, subcooler, receiver, 2 compressors with injection"},
    {ID(IDB_CYVANTA4_HEAT_BK), 1097, 615, "N", false, CircuitGround, "AerisIV, heating"},
    {ID(IDB_CYVANTA4DVI_COLD_BK), 1097, 615, "N", false, CircuitGround, "AerisIV_Plus: as AerisIV, with the injection exchanger (DVI)"},
    {ID(IDB_CYVANTA4DVI_HEAT_BK), 1097, 615, "N", false, CircuitGround, "AerisIV_Plus, heating"},
    {ID(IDB_CYVANTA5_COLD_BK), 1097, 615, "N", false, CircuitGround, "Aeris5: air coil in two halves, subcooler, receiver, 2 compressors with injection"},
    {ID(IDB_CYVANTA5_HEAT_BK), 1097, 615, "N", false, CircuitGround, "Aeris5, heating"},
    {ID(IDB_CYVANTA5A_COLD_BK), 1097, 615, "N", false, CircuitGround, "Aeris5_A: as Aeris5, with the injection exchanger"},
    {ID(IDB_CYVANTA5A_HEAT_BK), 1097, 615, "N", false, CircuitGround, "Aeris5_A, heating"},
    {ID(IDB_CYVANTA5H_COLD_BK), 1097, 615, "N", false, CircuitGround, "Aeris5_H: as Aeris5, with the liquid-bypass exchanger (LB)"},
    {ID(IDB_CYVANTA5H_HEAT_BK), 1097, 615, "N", false, CircuitGround, "Aeris5_H, heating"},
    {ID(IDB_CYVANTA5_34HP_COLD_BK), 1097, 615, "N", false, CircuitGround, "Aeris5_UXC: as Aeris5, with a second air coil"},
    {ID(IDB_CYVANTA5_34HP_HEAT_BK), 1097, 615, "N", false, CircuitGround, "Aeris5_UXC, heating"},
    {ID(IDB_CYKESTO_COLD_HP), 1097, 615, "N", false, CircuitGround, "Kesto5: as Aeris5, with one valve for injection exchanger and bypass"},
    {ID(IDB_CYKESTO_HEAT_HP), 1097, 615, "N", false, CircuitGround, "Kesto5, heating"},
    {ID(IDB_CYKADRI3_COLD_BK), 1097, 615, "N", false, CircuitGround, "AerisIII_HR: as AerisII_MM, heat recovery"},
    {ID(IDB_CYKADRI3_HEAT_BK), 1097, 615, "N", false, CircuitGround, "AerisIII_HR, heating"},
    {ID(IDB_CYKADRI4_COLD_BK), 1097, 615, "N", false, CircuitGround, "AerisIV_HR: as AerisIV, heat recovery"},
    {ID(IDB_CYKADRI4_HEAT_BK), 1097, 615, "N", false, CircuitGround, "AerisIV_HR, heating"},
    {ID(IDB_CYKADRI5_COLD_BK), 1097, 615, "N", false, CircuitGround, "Aeris5_HR: as Aeris5, with the injection exchanger, heat recovery"},
    {ID(IDB_CYKADRI5_HEAT_BK), 1097, 615, "N", false, CircuitGround, "Aeris5_HR, heating"},
    {ID(IDB_CYKESTO_COLD_HR), 1097, 615, "N", false, CircuitGround, "Kesto5_HR: as Kesto5, heat recovery"},
    {ID(IDB_CYKESTO_HEAT_HR), 1097, 615, "N", false, CircuitGround, "Kesto5_HR, heating"},
    {ID(IDB_CYSKADRI_COLD_BK), 1097, 615, "N", false, CircuitGround, "AerisS_HR: 2 fans, subcooler, one compressor, heat recovery"},
    {ID(IDB_CYSKADRI_HEAT_BK), 1097, 615, "N", false, CircuitGround, "AerisS_HR, heating"},
    {ID(IDB_CYVANTACDU_COLD_BK), 1097, 615, "N", false, CircuitGround, "VantaCDU: condensing unit, 2 fans, subcooler, one compressor"},
    {ID(IDB_CYCDU2_BK), 1097, 615, "N", false, CircuitGround, "CDU2: condensing unit, one fan, receiver, injection exchanger"},
    {ID(IDB_CYCDU_FRZ_BK), 1097, 615, "N", false, CircuitGround, "CDU_R: the same with oil separator"},
    {ID(IDB_CYORBEL3_COLD_BK), 1097, 615, "N", false, CircuitGround, "OrbelIII, OrbelIII_3P: one fan, subcooler, one compressor with oil separator"},
    {ID(IDB_CYORBEL4_COLD_BK), 1097, 615, "N", false, CircuitGround, "Orbel: one fan, subcooler, one compressor"},
    {ID(IDB_CYORBEL4_HEAT_BK), 1097, 615, "N", false, CircuitGround, "Orbel, heating"},
    {ID(IDB_CYAERIS2_COLD_BK), 1097, 615, "N", false, CircuitGround, "Residence: 2 fans, subcooler, one compressor"},
    {ID(IDB_CY_AERIS_M_COLD_BK), 1097, 615, "N", false, CircuitGround, "AerisM: 2 fans, subcooler, one compressor with oil separator"},
    {ID(IDB_CY_AERIS_M_HEAT_BK), 1097, 615, "N", false, CircuitGround, "AerisM, heating"},
    {ID(IDB_CYUNITARY_COLD_BK), 1097, 615, "N", false, CircuitGround, "Package: 2 fans, inverter and constant-speed compressor, one indoor unit"},
    {ID(IDB_CYUNITARYS_COLD_BK), 1097, 615, "N", false, CircuitGround, "PackageS: one fan, one compressor, one indoor unit"},
    {ID(IDB_CYNERIT2_COLD_BK), 1097, 615, "N", false, CircuitGround, "NeritII: water-cooled exchanger, receiver, subcooler, inverter and constant-speed compressor"},
    {ID(IDB_CYNERIT2_HEAT_BK), 1097, 615, "N", false, CircuitGround, "NeritII, heating"},
    {ID(IDB_CYNERIT2KADRI_COLD_BK), 1097, 615, "N", false, CircuitGround, "NeritII_HR: the same, heat recovery"},
    {ID(IDB_CYNERIT2KADRI_HEAT_BK), 1097, 615, "N", false, CircuitGround, "NeritII_HR, heating"},
    {ID(IDB_CYNERIT4_COLD_BK), 1097, 615, "N", false, CircuitGround, "NeritIV: water-cooled exchanger, subcooler, one compressor"},
    {ID(IDB_CYNERIT4_HEAT_BK), 1097, 615, "N", false, CircuitGround, "NeritIV, heating"},
    {ID(IDB_CYNERIT4A_COLD_BK), 1097, 615, "N", false, CircuitGround, "NeritIV_A: water-cooled exchanger, receiver, subcooler, 2 compressors"},
    {ID(IDB_CYNERIT4A_HEAT_BK), 1097, 615, "N", false, CircuitGround, "NeritIV_A, heating"},
    {ID(IDB_CYNERIT4KADRI_COLD_BK), 1097, 615, "N", false, CircuitGround, "NeritIV_HR: as NeritIV, heat recovery"},
    {ID(IDB_CYNERIT4KADRI_HEAT_BK), 1097, 615, "N", false, CircuitGround, "NeritIV_HR, heating"},
    {ID(IDB_CYNERITPIXO_COLD_BK), 1097, 615, "N", false, CircuitGround, "NeritS: small water-cooled unit, one compressor"},
    {ID(IDB_CYNERITPIXO_HEAT_BK), 1097, 615, "N", false, CircuitGround, "NeritS, heating"},
    {ID(IDB_CYJORIN_COLD_BK), 1097, 615, "N", false, CircuitGround, "Jorin, heat-pump view: one fan, receiver, subcooler, one compressor"},
    {ID(IDB_CYJORIN_HEAT_BK), 1097, 615, "N", false, CircuitGround, "Jorin, heat-pump view, heating"},
    {ID(IDB_CYCOOLER_COLD_BK), 1097, 615, "N", false, CircuitGround, "Jorin, cooler view: intercooler, second compressor"},
    {ID(IDB_CYSLIMJORIN_COLD_BK), 1097, 615, "N", false, CircuitGround, "SlimJorin, heat-pump view: 2 fans, one compressor"},
    {ID(IDB_CYSLIMJORIN_HEAT_BK), 1097, 615, "N", false, CircuitGround, "SlimJorin, heat-pump view, heating"},
    {ID(IDB_CYSLIMCOOLER_COLD_BK), 1097, 615, "N", false, CircuitGround, "SlimJorin, cooler view: intercooler"},
    {ID(IDB_CYVANTAJORIN_COLD_BK), 1097, 615, "N", false, CircuitGround, "VantaJorin: 2 compressors in stages, intercooler, subcooler, hot-gas and bypass valves"},
    {ID(IDB_CYVANTAJORINR_COLD_BK), 1097, 615, "N", false, CircuitGround, "VantaJorin_R: one compressor, intercooler, subcooler"},
    {ID(IDB_CYQTCPIXO), 1097, 615, "N", false, CircuitGround, "QTCPixo: one circuit, shell and plate exchanger, water"},
    {ID(IDB_CYQTCSHELL2_HEAT_BK), 1097, 615, "N", false, CircuitGround, "QTCShellII: two circuits on one shell exchanger, water"},
    {ID(IDB_CYQTCVANTA2_COLD_BK), 1097, 615, "N", false, CircuitGround, "QTCVantaII: the same two circuits side by side"},
    {ID(IDB_CYQTCVANTA2_HEAT_BK), 1097, 615, "N", false, CircuitGround, "QTCVantaII, heating"},
    {ID(IDB_CYSYSTEMBOILER_COLD_BK), 1097, 615, "N", false, CircuitGround, "SystemBoiler: 2 fans, one compressor, subcooler"},
    {ID(IDB_CYSYSTEMBOILER_HEAT_BK), 1097, 615, "N", false, CircuitGround, "SystemBoiler, heating"},
    {ID(IDB_CYMCHILLER_COLD_BK), 1097, 615, "N", false, CircuitGround, "QTC: air-cooled chiller, receiver, subcooler, inverter and 2 constant-speed compressors, load water"},
    {ID(IDB_CYMCHILLER_HEAT_BK), 1097, 615, "N", false, CircuitGround, "QTC, heating"},
    {ID(IDB_CYMCHILLERSHELL_COLD_BK), 1097, 615, "N", false, CircuitGround, "QTCShell: air-cooled chiller, shell exchanger, 2 compressors"},
    {ID(IDB_CYMCHILLERVANTA_COLD_BK), 1097, 615, "N", false, CircuitGround, "QTCVanta: air-cooled chiller, receiver, subcooler, 2 compressors with injection"},
    {ID(IDB_CYMCHILLERVANTA_HEAT_BK), 1097, 615, "N", false, CircuitGround, "QTCVanta, heating"},
    {ID(IDB_CYMCHILLERWATER_COLD_BK), 1097, 615, "N", false, CircuitGround, "QTCWater: water-cooled chiller, one compressor"},
    {ID(IDB_CYMCHILLERWATER_HEAT_BK), 1097, 615, "N", false, CircuitGround, "QTCWater, heating"},
    {ID(IDB_CYABS_COLD_BK), 1097, 615, "N", false, CircuitGround, "AbsorptionS1, AbsorptionS2, AbsorptionM: absorption chiller: regenerators, condenser, absorbent pump, exhaust"},
    {ID(IDB_CYABSS_COLD_BK), 1097, 615, "N", false, CircuitGround, "Absorption2Steam, Absorption1Steam: the same with steam drain and control valve"},
    {ID(IDB_CYSCREW_COLD_BK), 1097, 615, "N", false, CircuitGround, "ScrewAir: screw chiller, load water"},
    {ID(IDB_CYSCREWW_COLD_BK), 1097, 615, "N", false, CircuitGround, "Screw: the same with coolant water"},
    {ID(IDB_CYTURBO_COLD_BK), 1097, 615, "N", false, CircuitGround, "Turbo2C, Turbo1C: turbo chiller: vanes, oil tank, oil pump, bearing, motor"},
    {ID(IDB_CYCOOLER1_COLD_BK), 1097, 615, "N", false, CircuitGround, "CondensingUnit: cooler, one fan, one compressor"},
    {ID(IDB_CYGHPVANTA_COLD_BK), 1097, 615, "N", false, CircuitGround, "GHP_II: gas engine with its cooling water, 2 compressors with clutches"},
    {ID(IDB_CYGHPVANTA_HEAT_BK), 1097, 615, "N", false, CircuitGround, "GHP_II, heating"},
    {ID(IDB_CYGHP3_COLD_BK), 1097, 615, "N", false, CircuitGround, "GHP_III, GHP_III_Beta: gas engine, 2 compressors, plate exchanger"},
    {ID(IDB_CYGHP3_HEAT_BK), 1097, 615, "N", false, CircuitGround, "GHP_III, GHP_III_Beta, heating"},
    {ID(IDB_CYGHP3_HW_COLD_BK), 1097, 615, "N", false, CircuitGround, "GHP_III_HW: the same with hot-water kit"},
    {ID(IDB_CYGHP3_HW_HEAT_BK), 1097, 615, "N", false, CircuitGround, "GHP_III_HW, heating"},
    {ID(IDB_CYPIXO_COLD_BK), 1097, 615, "N", false, CircuitGround, "Pixo, AerisS: 2 fans, subcooler, one compressor"},
    {ID(IDB_CYPIXO_HEAT_BK), 1097, 615, "N", false, CircuitGround, "Pixo, AerisS, heating"},
    {ID(IDB_CYPIXOAWHP_COLD_BK), 1097, 615, "N", false, CircuitGround, "HighTemp: the same, air to water"},
    {ID(IDB_CYPIXOAWHP_HEAT_BK), 1097, 615, "N", false, CircuitGround, "HighTemp, heating"},
    {ID(IDB_CYSHS_COLD_BK), 1097, 615, "N", false, CircuitGround, "AerisS_HS: 2 fans, subcooler, one compressor"},
    {ID(IDB_CYSHS_HEAT_BK), 1097, 615, "N", false, CircuitGround, "AerisS_HS, heating"},
    {ID(IDB_CYSINGLEAWHP_COLD1_BK), 1097, 615, "N", false, CircuitGround, "Monobloc: air to water with hydraulic unit (9 values, 15 valve states)"},
    {ID(IDB_CYSINGLEAWHP_HEAT1_BK), 1097, 615, "N", false, CircuitGround, "Monobloc, heating"},
    {ID(IDB_CYSINGLE_COLD_BK), 1097, 615, "N", false, CircuitGround, "SinglePressure, SingleTemp: single package, 2 fans, four-way valve"},
    {ID(IDB_CYSINGLE_HEAT_BK), 1097, 615, "N", false, CircuitGround, "SinglePressure, SingleTemp, heating"},
    {ID(IDB_CYSPK2_COLD_BK), 1097, 615, "N", false, CircuitGround, "PackageII, PackageII_B: package of up to two units, 2 fans"},
    {ID(IDB_CYSPKH1_COLD), 1097, 615, "N", false, CircuitGround, "Davedu, Vizudi: the same with heating"},
    {ID(IDB_CYSPKH1_HEAT), 1097, 615, "N", false, CircuitGround, "Davedu, Vizudi, heating"},
    {ID(IDB_CYNULL_COLD_BK), 1097, 615, "N", false, CircuitGround, "all other types"},
};
#undef ID
// clang-format on

std::span<const PictureRow> AllPictures()
{
    return kPictures;
}

const PictureRow* FindPicture(int number)
{
    static const std::map<int, const PictureRow*> rows = [] {
        std::map<int, const PictureRow*> made;
        for (const PictureRow& row : kPictures)
            made[row.number] = &row;
        return made;
    }();
    const auto found = rows.find(number);
    return found == rows.end() ? nullptr : found->second;
}

Picture PaintPicture(int number, double scale)
{
    const PictureRow* row = FindPicture(number);
    if (!row)
        return {};
    Picture picture({row->width, row->height}, scale);
    Canvas canvas(picture);
    const int width = row->width / row->Faces();
    for (int i = 0; i < row->Faces(); ++i) {
        const Rect place = Rect::At(i * width, 0, width, row->height);
        canvas.Clip(place); // a shape must not reach into the next face
        row->paint(canvas, {*row, place, row->faces[i]});
        canvas.Unclip();
    }
    return picture;
}

void InstallPictures()
{
    SetPictureSource([](int number) { return PaintPicture(number, 0); });
}
