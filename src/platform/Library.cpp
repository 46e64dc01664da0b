#include "platform/Library.h"

#include "platform/Settings.h"

#include <dlfcn.h>
#include <link.h>

namespace fs = std::filesystem;

fs::path GetLibraryPath(const void* address)
{
    Dl_info info{};
    link_map* library = nullptr;
    const bool found = dladdr1(address, &info, reinterpret_cast<void**>(&library), RTLD_DL_LINKMAP) != 0;
    // The dynamic linker leaves l_name empty for the main program, so ask /proc for its path.
    if (!found || *library->l_name == '\0') return fs::read_symlink("/proc/self/exe");
    return fs::absolute(library->l_name);
}

HRESULT RegisterLibrary(std::u16string_view name, const fs::path& folder)
{
    constexpr const char* c_entry = "DllRegisterServer";
    const fs::path system = Settings::SystemFolder();
    void* entry = system.empty() ? nullptr : LoadFunction(system / ToUtf8(name), c_entry);
    if (!entry) entry = LoadFunction(folder / ToUtf8(name), c_entry);
    return entry ? reinterpret_cast<HRESULT (*)()>(entry)() : E_FAIL;
}

void* LoadFunction(const fs::path& library, const char* function)
{
    // Use an absolute path, because dlopen looks for a plain file name in the system's library folders.
    void* handle = dlopen(fs::absolute(library).c_str(), RTLD_NOW | RTLD_LOCAL);
    return handle ? dlsym(handle, function) : nullptr;
}

Text GetLibraryLoadError()
{
    const char* const reason = dlerror();
    return FromUtf8(reason ? reason : "");
}
