// The graphics driver's threads are still busy when a test ends; what they hold then is not ours.
extern "C" const char* __lsan_default_suppressions() { return "leak:swrast_dri.so\n"; }
