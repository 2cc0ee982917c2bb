// Part of the game and of tools/player when they are built with the sanitizers: what they shall not blame on us.
// Libraries stay loaded, so that what they leak can be told by their names.
extern "C" int dlclose(void*) { return 0; }

extern "C" const char* __lsan_default_suppressions() {
    return "leak:libgallium\n"         // the drawing driver and what it loads
           "leak:libEGL\n"
           "leak:libGL\n"
           "leak:libSDL2\n";
}
