#pragma once

// Of the program.
inline constexpr char kVersion[] = "8.3.6", kVersionDate[] = "20.09.08";
