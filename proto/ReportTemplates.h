#pragma once

// The files of the program folder that the test-run reports are made of.
inline constexpr const char* kTemplatePage13 = "sample.html";
inline constexpr const char* kTemplatePage14 = "sample2.html";
inline constexpr const char* kTemplateGen5 = "sample3.html";
inline constexpr const char* kTemplatePixo4 = "ITR_format_aeris_s_hp.html";
inline constexpr const char* kReportTemplates[] = {kTemplatePage13, kTemplatePage14, kTemplateGen5, kTemplatePixo4};
