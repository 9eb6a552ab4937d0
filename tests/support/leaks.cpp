/// The leak checker asks every program for this: Debian 13's Mesa now and then loses some memory of its own.
extern "C" const char* __lsan_default_suppressions();

const char* __lsan_default_suppressions() {
    return "leak:libgallium";
}
