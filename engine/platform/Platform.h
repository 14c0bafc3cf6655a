#pragma once

#include <cstddef>
#include <cstdio>
#include <functional>
#include <string>
#include <vector>

// What the player asks of the system it runs on. Only this layer and the process entry include system headers. Every
// function gives an empty result, null or 0 when it fails and leaves the decision to its caller.
namespace cocos2d::platform {

void setCommandLine(int argc, char** argv);
const std::vector<std::string>& commandLine(); // UTF-8; the first is the program

// On a crash of the main thread: writes a dump to the path and leaves with status -999.
void installCrashHandler(const std::string& path);

struct VersionTexts {
    std::string fileVersion;
    std::string productVersion;
    std::string productName;
};
VersionTexts versionTexts();
std::string userLocale(); // "ja_JP"; "en_US" when nothing is set

void* openLibrary(const std::string& path);
std::string libraryError(); // why the last one didn't open
void* findSymbol(void* library, const char* name);
void closeLibrary(void* library);

struct FolderEntry {
    std::string name;
    bool isFolder;
};
std::vector<FolderEntry> listFolder(const std::string& path); // sorted without regard to case

// A reader finds the old content or the new one, never a part, however many write at once: the file is written beside
// its place under a name of its own, flushed to the disk and moved over the old one.
bool replaceFile(const std::string& path, const void* content, size_t size);

// For libraries that open files by themselves: under this path they find what is open here, also when it has no other.
std::string pathOfOpenFile(std::FILE* file);

// For libraries that write greetings and complaints to the console.
void callSilently(const std::function<void()>& function);

void keepFreedMemory();    // instead of giving it back to the system at once and asking for it again
int raiseThreadPriority(); // of the calling thread; non-zero on success

// Fonts that every game may count on come with the system, under names of its own. The name is that of the font's file
// without folder and ending, in small letters.
struct SystemFont {
    std::string path; // empty: there is none
    int face = 0;     // of those in the file
};
SystemFont findSystemFont(const std::string& name);

std::string applicationFolder(); // of the executable; ends in "/"
std::string dataFolder();        // of this user and program, made when missing; ends in "/"

double clockSeconds(); // steady
void sleepSeconds(double seconds);

// One sequence of numbers from 0 to 32767 for the whole program, the same on every system.
int random15();
void seedRandom(unsigned int seed);

} // namespace cocos2d::platform

namespace cocos2d {

// A line on standard error, whole lines only, from any thread.
void log(const char* format, ...) __attribute__((format(printf, 1, 2)));
// For what may happen in every frame, such as another bullet without its picture: the same line is written only once.
void logOnce(const std::string& line);
// Tests read the lines here instead; an empty function restores standard error.
void setLogReceiver(std::function<void(const std::string&)> receiver);

} // namespace cocos2d
