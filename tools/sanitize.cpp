// Part of the game and of tools/player when they are built with the sanitizers: names the libraries whose leaks are not reported.
// A leak is known by its library only while that is loaded, so none is ever unloaded.
extern "C" int dlclose(void*) { return 0; }

extern "C" const char* __lsan_default_suppressions() {
    return "leak:libgallium\n"         // the drawing driver and what it loads
           "leak:libEGL\n"
           "leak:libGL\n"
           "leak:libSDL2\n";
}
