#pragma once

#include <cstdint>
#include <cstring>
#include <string>

namespace ss {

struct DamagedFile {}; // thrown at the first thing that can't be right; whoever opened the file refuses it

// The only way to the bytes of a file that somebody may have damaged: what lies outside is never read. Numbers are
// little endian and lie anywhere.
class FileBytes {
public:
    FileBytes(const uint8_t* bytes, size_t size) : mBytes(bytes), mSize(size), mAllowance(size + sharedBytes) {}

    template<class Value>
    Value get(int64_t place) {
        Value value;
        copy(place, sizeof value, &value);
        return value;
    }

    void copy(int64_t place, size_t size, void* target) {
        require(place, size);
        std::memcpy(target, mBytes + place, size);
    }

    // Of an array with records of that size. Nobody looks where an empty one lies.
    void requireArray(int64_t place, int64_t count, size_t recordSize) const {
        if (count < 0 ||
            (count > 0 && (place < 0 || place + count * static_cast<int64_t>(recordSize) > int64_t(mSize))))
            throw DamagedFile();
    }

    std::string getText(int64_t place) { // 0: the empty one
        if (place == 0) return "";
        require(place, 1);
        const auto* end = static_cast<const uint8_t*>(std::memchr(mBytes + place, 0, mSize - place));
        if (!end) throw DamagedFile();
        require(place, end - (mBytes + place));
        return {reinterpret_cast<const char*>(mBytes + place), reinterpret_cast<const char*>(end)};
    }

private:
    // Records may share what they point to. Without an end to it, a small file could take all time and memory.
    static constexpr size_t sharedBytes = 64 << 20;

    void require(int64_t place, size_t size) {
        if (place < 0 || place > int64_t(mSize) || size > mSize - place || size > mAllowance) throw DamagedFile();
        mAllowance -= size;
    }

    const uint8_t* mBytes;
    size_t mSize;
    size_t mAllowance; // how much may still be read
};

// Reads values that follow each other.
class ByteStream {
public:
    ByteStream(FileBytes& file, int64_t place) : mFile(file), mPlace(place) {}

    template<class Value>
    void read(Value* value) {
        mFile.copy(mPlace, sizeof *value, value);
        mPlace += sizeof *value;
    }
    template<class Value>
    Value next() {
        Value value;
        read(&value);
        return value;
    }

private:
    FileBytes& mFile;
    int64_t mPlace;
};

} // namespace ss
