// Silences what the sanitizers wrongly report in libraries.
extern "C" {
// Where a library's thread-local memory begins right behind a page, the leak checker misreads its size and crashes at exit.
const char* __asan_default_options() { return "intercept_tls_get_addr=0"; }
// The graphics driver's threads are still busy when a test ends, and on a desktop the message bus keeps a block.
const char* __lsan_default_suppressions() { return "leak:swrast_dri.so\nleak:libdbus-1.so\n"; }
// The thread sanitizer can't see SDL's spin locks.
const char* __tsan_default_suppressions() { return "race:libSDL2-2.0.so\n"; }
}
