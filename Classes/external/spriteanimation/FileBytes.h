#pragma once

#include <cstdint>
#include <cstring>
#include <string>

namespace ss {

struct DamagedFile {}; // thrown at the first impossible value; the code that opened the file then refuses it

// The only way to read the bytes of a file that may be damaged: bytes outside of the file are never read. Numbers are
// little-endian and may lie at any address.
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

    // Checks that an array with records of this size lies inside the file. The place of an empty array doesn't matter.
    void requireArray(int64_t place, int64_t count, size_t recordSize) const {
        if (count < 0 ||
            (count > 0 && (place < 0 || place + count * static_cast<int64_t>(recordSize) > int64_t(mSize))))
            throw DamagedFile();
    }

    std::string getText(int64_t place) { // place 0 stands for the empty text
        if (place == 0) return "";
        require(place, 1);
        const auto* end = static_cast<const uint8_t*>(std::memchr(mBytes + place, 0, mSize - place));
        if (!end) throw DamagedFile();
        require(place, end - (mBytes + place));
        return {reinterpret_cast<const char*>(mBytes + place), reinterpret_cast<const char*>(end)};
    }

private:
    // Limits how much is read, because records may share their data. Without a limit, a small file could take all time
    // and memory.
    static constexpr size_t sharedBytes = 64 << 20;

    void require(int64_t place, size_t size) {
        if (place < 0 || place > int64_t(mSize) || size > mSize - place || size > mAllowance) throw DamagedFile();
        mAllowance -= size;
    }

    const uint8_t* mBytes;
    size_t mSize;
    size_t mAllowance; // bytes that may still be read
};

// Reads values that follow each other in the file.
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
