#pragma once

// Temporary: for the dialogs that are still being written.
#include "ztlib/ZtDialog.h"

#include <functional>
#include <string>

#if __has_include("app/CommSelect.h")
#include "app/CommSelect.h"
#else
struct CCommSelect {
    int DoModal(Window*) { return 0; }
};
#endif
#if __has_include("app/ModelSelect.h")
#include "app/ModelSelect.h"
#else
struct CModelSelect {
    int DoModal(Window*) { return 0; }
};
#endif
#if __has_include("app/SaveOption.h")
#include "app/SaveOption.h"
#else
struct CSaveOption : CZtDialog {
};
#endif
#if __has_include("app/UnitConversion.h")
#include "app/UnitConversion.h"
#else
struct CUnitConversion : CZtDialog {
};
#endif
#if __has_include("app/CommMonitor.h")
#include "app/CommMonitor.h"
#else
struct CCommMonitor : CZtDialog {
};
#endif
#if __has_include("app/AbbreviationDlg.h")
#include "app/AbbreviationDlg.h"
#else
struct CAbbreviationDlg : CZtDialog {
};
#endif
#if __has_include("app/VaroInfo.h")
#include "app/VaroInfo.h"
#else
struct CVaroInfo : CZtDialog {
};
#endif
#if __has_include("app/ProgressDlg.h")
#include "app/ProgressDlg.h"
#else
struct CProgressDlg {
    CProgressDlg(const std::string&, int, std::function<bool()>) {}
    int DoModal(Window*) { return 0; }
};
#endif
