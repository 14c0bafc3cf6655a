#pragma once

#include <cstddef>
#include <cstdio>
#include <functional>
#include <string>
#include <vector>

// What the player asks of the system it runs on. Only this folder and the program's entry include system headers. A
// function that fails gives an empty result, null or 0 and leaves the decision to its caller.
namespace cocos2d::platform {

void setCommandLine(int argc, char** argv);
const std::vector<std::string>& commandLine(); // UTF-8; the first is the program's name

// On a crash of the main thread: writes a dump to the path and leaves with status -999.
void installCrashHandler(const std::string& path);

struct VersionTexts {
    std::string fileVersion;
    std::string productVersion;
    std::string productName;
};
VersionTexts versionTexts();
std::string userLocale(); // such as "ja_JP"; "en_US" when nothing is set

void* openLibrary(const std::string& path);
std::string libraryError(); // why the last openLibrary() failed
void* findSymbol(void* library, const char* name);
void closeLibrary(void* library);

struct FolderEntry {
    std::string name;
    bool isFolder;
};
std::vector<FolderEntry> listFolder(const std::string& path); // sorted by name, ignoring case

// A reader finds the old content or the new one, never a part, however many threads and programs write at once. The new
// content is written to a file of its own beside the old one, flushed to the disk and moved over it.
bool replaceFile(const std::string& path, const void* content, size_t size);

// For libraries that open files by themselves: a path that leads to the open file, even when the file has no name.
std::string pathOfOpenFile(std::FILE* file);

// Runs the function while everything written to the console is thrown away. For libraries that write greetings and
// complaints.
void callSilently(const std::function<void()>& function);

void keepFreedMemory();                          // for the next request, instead of giving it back to the system
void putOnLargePages(void* memory, size_t size); // the start must lie on the border of one
int raiseThreadPriority();                       // of the calling thread; non-zero on success

// Every game may count on a few fonts, which come with the system under other names. The argument is the file name that
// a game uses, without folder and ending and in small letters.
struct SystemFont {
    std::string path; // empty: there is no such font
    int face = 0;     // its number among the fonts in the file
};
SystemFont findSystemFont(const std::string& name);

std::string applicationFolder(); // where the executable lies; ends in "/"
std::string dataFolder();        // for files of this user and program; made when missing; ends in "/"

double clockSeconds(); // of a steady clock
void sleepSeconds(double seconds);

// The next number, from 0 to 32767. The whole program uses one sequence, which is the same on every system.
int random15();
void seedRandom(unsigned int seed);

} // namespace cocos2d::platform

namespace cocos2d {

// Writes a line to standard error. Any thread may call it; lines never mix.
void log(const char* format, ...) __attribute__((format(printf, 1, 2)));
// For messages that could come in every frame, such as another bullet without its picture: the same line is written
// only once.
void logOnce(const std::string& line);
// For tests: lines go to the receiver instead. An empty function restores standard error.
void setLogReceiver(std::function<void(const std::string&)> receiver);

} // namespace cocos2d
