// Part of every test program: what the leak check leaves out.
extern "C" const char* __lsan_default_suppressions()
{
    return "leak:libfontconfig\n"; // keeps its lists to the end
}
