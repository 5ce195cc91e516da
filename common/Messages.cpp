#include "common/Messages.h"

#include "common/TextTable.h"
#include "platform/core/Text.h"

#include <cstdio>

namespace
{
void (*g_teller)(const std::string&) = nullptr;
}

void PostToStatus(int category, int code)
{
    if (g_pStatus && !g_bRebuilding)
        g_pStatus->Post(kNoticeMessage, category, code);
}

Param SendToView(int command, Param value)
{
    return g_pView && !g_bRebuilding ? g_pView->Send(kNoticeMessage, command, value) : 0;
}

void PostToView(int command, Param value)
{
    if (g_pView && !g_bRebuilding)
        g_pView->Post(kNoticeMessage, command, value);
}

void TellText(std::string_view key, std::string_view names)
{
    MessageBoxF("%s%s%s", GetText(key).c_str(), names.empty() ? "" : "\n", std::string(names).c_str());
}

void SetMessageTeller(void (*teller)(const std::string& text))
{
    g_teller = teller;
}

void MessageBoxF(const char* format, ...)
{
    std::va_list values;
    va_start(values, format);
    const std::string text = FormatV(format, values);
    va_end(values);
    if (g_teller)
        g_teller(text);
    else
        std::fprintf(stderr, "%s\n", text.c_str()); // no window yet to show it in
}
