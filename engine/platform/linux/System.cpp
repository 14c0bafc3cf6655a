#include "platform/Platform.h"

#include <algorithm>
#include <atomic>
#include <cerrno>
#include <cstdio>
#include <cstdlib>
#include <ctime>
#include <dlfcn.h>
#include <fcntl.h>
#include <filesystem>
#include <malloc.h>
#include <strings.h>
#include <sys/mman.h>
#include <sys/resource.h>
#include <sys/stat.h>
#include <unistd.h>

namespace cocos2d::platform {

namespace fs = std::filesystem;

std::string userLocale() {
    for (const char* name : {"LC_ALL", "LC_MESSAGES", "LANG"}) {
        const char* value = std::getenv(name);
        if (!value || !*value) continue;
        const std::string locale = std::string(value).substr(0, std::string(value).find_first_of(".@"));
        return locale == "C" || locale == "POSIX" ? "en_US" : locale;
    }
    return "en_US";
}

// A closed library stays in memory, because other code may still use what it registered, such as a class of scripts.
void* openLibrary(const std::string& path) { return dlopen(path.c_str(), RTLD_NOW | RTLD_LOCAL | RTLD_NODELETE); }
std::string libraryError() {
    const char* error = dlerror();
    return error ? error : "";
}
void* findSymbol(void* library, const char* name) { return dlsym(library, name); }
void closeLibrary(void* library) { dlclose(library); }

std::vector<FolderEntry> listFolder(const std::string& path) {
    std::vector<FolderEntry> entries;
    std::error_code error;
    for (fs::directory_iterator place(path, error), end; !error && place != end; place.increment(error)) {
        std::error_code unreadable;
        entries.push_back({place->path().filename(), place->is_directory(unreadable)});
    }
    std::sort(entries.begin(), entries.end(), [](const FolderEntry& a, const FolderEntry& b) {
        const int order = strcasecmp(a.name.c_str(), b.name.c_str());
        return order ? order < 0 : a.name < b.name;
    });
    return entries;
}

namespace {
// A new name in a folder is safe on the disk only when the folder itself is written, too.
void syncFolder(const std::string& path) {
    const int folder = open(path.empty() ? "." : path.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    if (folder < 0) return;
    fsync(folder);
    close(folder);
}
} // namespace

namespace {
constexpr const char* unfinishedMark = ".unfinished-"; // between a file's name and the number of the write

// Makes a new file beside the path, which no other writer uses and which isn't a link. Gives -1 when that is
// impossible.
int openUnfinished(const std::string& path, std::string* name) {
    static std::atomic<unsigned> writes;
    for (int tries = 0; tries < 1000; ++tries) {
        *name = path + unfinishedMark + std::to_string(getpid()) + "-" + std::to_string(++writes);
        const int file = open(name->c_str(), O_WRONLY | O_CREAT | O_EXCL | O_NOFOLLOW | O_CLOEXEC, 0666);
        if (file >= 0 || errno != EEXIST) return file;
    }
    return -1;
}

// Removes the unfinished files of players that were killed while they wrote this file. No write takes an hour, so
// younger ones may still be in use and stay.
void removeLeftovers(const fs::path& path) {
    const std::string start = path.filename().string() + unfinishedMark;
    const fs::path folder = path.has_parent_path() ? path.parent_path() : fs::path(".");
    std::error_code error;
    for (fs::directory_iterator place(folder, error), end; !error && place != end; place.increment(error)) {
        if (!place->path().filename().string().starts_with(start)) continue;
        struct stat status;
        if (lstat(place->path().c_str(), &status) != 0 || std::time(nullptr) - status.st_mtime < 3600) continue;
        unlink(place->path().c_str());
    }
}
} // namespace

bool replaceFile(const std::string& path, const void* content, size_t size) {
    std::string fresh;
    const int file = openUnfinished(path, &fresh);
    if (file < 0) return false;
    const char* bytes = static_cast<const char*>(content);
    bool complete = true;
    while (complete && size) {
        const ssize_t written = write(file, bytes, size);
        complete = written > 0;
        if (complete) bytes += written, size -= written;
    }
    complete = complete && fsync(file) == 0;
    complete = close(file) == 0 && complete;
    complete = complete && rename(fresh.c_str(), path.c_str()) == 0;
    if (complete) {
        syncFolder(path.substr(0, path.rfind('/') + 1));
        removeLeftovers(path);
    } else {
        unlink(fresh.c_str());
    }
    return complete;
}

std::string pathOfOpenFile(std::FILE* file) {
    return file ? "/proc/self/fd/" + std::to_string(fileno(file)) : std::string();
}

void callSilently(const std::function<void()>& function) {
#ifdef __GLIBC__ // elsewhere, the names can't be assigned
    // Never closed: other threads may still be writing to it.
    static FILE* const nowhere = std::fopen("/dev/null", "w");
    // Static: the true ones, even when two threads are in this function.
    static FILE *const output = stdout, *const errors = stderr;
    const auto redirect = [](FILE* toOutput, FILE* toErrors) {
        std::atomic_ref<FILE*>{stdout} = toOutput;
        std::atomic_ref<FILE*>{stderr} = toErrors;
    };
    if (nowhere) redirect(nowhere, nowhere);
    function();
    redirect(output, errors);
#else
    function();
#endif
}

void keepFreedMemory() {
#ifdef __GLIBC__
    mallopt(M_TRIM_THRESHOLD, 1 << 30);
    mallopt(M_TOP_PAD, 64 << 20);
    mallopt(M_MMAP_THRESHOLD, 128 << 20); // larger blocks go back to the system
    mallopt(M_ARENA_MAX, 1);              // memory freed by one thread serves all
#endif
}

void putOnLargePages(void* memory, size_t size) { madvise(memory, size, MADV_HUGEPAGE); }

int raiseThreadPriority() { return setpriority(PRIO_PROCESS, gettid(), -1) == 0; }

namespace {
fs::path executable() {
    std::error_code error;
    return fs::read_symlink("/proc/self/exe", error);
}
} // namespace

SystemFont findSystemFont(const std::string& name) {
    static const struct {
        const char* name;
        const char* file;
        int face;
    } fonts[] = {{"arial", "truetype/liberation/LiberationSans-Regular.ttf", 0},
                 {"mplus-1m-regular", "truetype/migmix/migmix-1m-regular.ttf", 0},
                 {"sourcehansanscn-regular", "opentype/noto/NotoSansCJK-Regular.ttc", 2}};
    for (const auto& font : fonts) {
        const std::string path = std::string("/usr/share/fonts/") + font.file;
        if (name == font.name && fs::exists(path)) return {path, font.face};
    }
    return {};
}

std::string applicationFolder() { return executable().parent_path().string() + "/"; }

std::string dataFolder() {
    const char* data = std::getenv("XDG_DATA_HOME");
    const char* home = std::getenv("HOME");
    fs::path folder;
    if (data && fs::path(data).is_absolute()) {
        folder = data;
    } else if (home && *home) {
        folder = fs::path(home) / ".local/share";
    } else {
        return applicationFolder();
    }
    folder /= executable().filename();
    std::error_code error;
    fs::create_directories(folder, error);
    return folder.string() + "/";
}

} // namespace cocos2d::platform
