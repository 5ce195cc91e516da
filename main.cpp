#include "app/VARO8.h"
#include "platform/ui/Application.h"

#include <cstdio>

int main(int argc, char** argv)
{
    if (const std::string missing = Application::MissingDisplay(); !missing.empty()) {
        std::fprintf(stderr, "%s\n", missing.c_str());
        return 1;
    }
    Application application(argc, argv, CMainFrame::kPage);
    CVARO8 varo;
    if (!varo.InitInstance())
        return 1;
    application.Run();
}
