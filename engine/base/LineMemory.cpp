#include "base/LineMemory.h"

#include <new>
#include <vector>

#include "platform/Platform.h"

namespace cocos2d {

#ifdef __SANITIZE_ADDRESS__
// Every object has a block of its own, so that the sanitizer notices access to a destroyed one.
void* InLineMemory::operator new(size_t size) { return ::operator new(size, std::align_val_t(lineSize)); }
void InLineMemory::operator delete(void* memory, size_t) { ::operator delete(memory, std::align_val_t(lineSize)); }
#else
namespace {

constexpr size_t largePage = size_t(1) << 21, largest = 4096;

struct Free {
    Free* next;
};
Free* freeOfLines[largest / lineSize + 1]; // by their number of lines
char *nextLine = nullptr, *endOfPage = nullptr;

size_t countLines(size_t size) { return (size + lineSize - 1) / lineSize; }

} // namespace

void* InLineMemory::operator new(size_t size) {
    if (size > largest) return ::operator new(size, std::align_val_t(lineSize));
    const size_t lines = countLines(size);
    if (Free* memory = freeOfLines[lines]) {
        freeOfLines[lines] = memory->next;
        return memory;
    }
    if (static_cast<size_t>(endOfPage - nextLine) < lines * lineSize) {
        nextLine = static_cast<char*>(::operator new(largePage, std::align_val_t(largePage)));
        endOfPage = nextLine + largePage;
        platform::putOnLargePages(nextLine, largePage);
    }
    void* memory = nextLine;
    nextLine += lines * lineSize;
    return memory;
}

void InLineMemory::operator delete(void* memory, size_t size) {
    if (size > largest) return ::operator delete(memory, std::align_val_t(lineSize));
    Free*& first = freeOfLines[countLines(size)];
    first = new (memory) Free{first};
}
#endif

} // namespace cocos2d
