// For the build with the address and undefined-behaviour checks (cmake -DSANITIZE=ON): a suite in which something
// undefined happens fails. What the graphics driver leaks is not ours; it stays loaded, so that its leaks bear its
// name.
#ifdef __SANITIZE_ADDRESS__
extern "C" {
const char* __ubsan_default_options() { return "halt_on_error=1:print_stacktrace=1"; }
const char* __lsan_default_suppressions() { return "leak:_dri.so\n"; }
int dlclose(void*) { return 0; }
}
#endif
