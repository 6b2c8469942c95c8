// For builds with sanitizers (cmake -DSANITIZE=ON): undefined behaviour ends the test suite. Memory leaks of the
// graphics driver are ignored. The driver must stay loaded for that, because otherwise the leaks don't show its name.
#ifdef __SANITIZE_ADDRESS__
extern "C" {
const char* __ubsan_default_options() { return "halt_on_error=1:print_stacktrace=1"; }
const char* __lsan_default_suppressions() { return "leak:_dri.so\n"; }
int dlclose(void*) { return 0; }
}
#endif
