// Called by LeakSanitizer: what the graphics drivers lose doesn't count. Since Debian 13 Mesa's lose some bytes with the
// first shader.
extern "C" const char* __lsan_default_suppressions() { return "leak:libgallium"; }
