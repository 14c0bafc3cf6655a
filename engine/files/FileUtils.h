#pragma once

#include "base/Ref.h"

#include <atomic>
#include <cstdint>
#include <cstdio>
#include <memory>
#include <string>
#include <vector>

namespace cocos2d {

// Bytes in memory that this object owns.
class Data {
public:
    const uint8_t* getBytes() const { return mBytes.data(); }
    size_t getSize() const { return mBytes.size(); }
    bool isNull() const { return mBytes.empty(); }
    void copy(const uint8_t* bytes, size_t size) { mBytes.assign(bytes, bytes + size); }
    std::vector<uint8_t>& bytes() { return mBytes; }

private:
    std::vector<uint8_t> mBytes;
};

// A target for a file's content: resized once to the file's size, then filled.
class ResizableBuffer {
public:
    virtual ~ResizableBuffer() = default;
    virtual void resize(size_t size) = 0;
    virtual void* buffer() = 0;
    virtual size_t size() const = 0;
};

template<class Container> // std::string or std::vector of bytes
class ResizableBufferAdapter : public ResizableBuffer {
public:
    explicit ResizableBufferAdapter(Container* container) : mContainer(container) {}
    void resize(size_t size) override { mContainer->resize(size); }
    void* buffer() override { return mContainer->data(); }
    size_t size() const override { return mContainer->size(); }

private:
    Container* mContainer;
};

// Every file that engine and game read or write goes through the one object of this class. Any thread may read. A
// project's file names are found as its author's system found them: "\" is "/", and letter case does not matter when
// nothing matches exactly.
class FileUtils {
public:
    enum class Status { OK, NotExists, ReadFailed };

    static FileUtils* getInstance();
    static void setDelegate(FileUtils* delegate); // the delegate serves all later calls and belongs to the engine
    virtual ~FileUtils();

    // The only ways to read: a whole file, piece by piece, or its start. open() gives null for a file that can't be
    // read in pieces.
    virtual Status getContents(const std::string& name, ResizableBuffer* buffer);
    using Stream = std::unique_ptr<FILE, int (*)(FILE*)>;
    virtual Stream open(const std::string& name);
    // Reads only the given number of bytes from a file's start. Empty when the file is missing.
    virtual Data getStart(const std::string& name, size_t size);
    std::string getStringFromFile(const std::string& name); // empty when missing
    Data getDataFromFile(const std::string& name);

    void addSearchPath(const std::string& path);
    std::string fullPathForFilename(const std::string& name);
    bool isFileExist(const std::string& name); // a folder or a pipe is no file
    bool isDirectoryExist(const std::string& path);
    bool createDirectory(const std::string& path); // and the folders above it
    bool removeFile(const std::string& path);

    // The old file is replaced only once the new one is complete on the disk.
    virtual bool writeStringToFile(const std::string& text, const std::string& path);
    virtual bool writeDataToFile(const Data& data, const std::string& path);
    bool addStringToFile(const std::string& text, const std::string& path);
    static std::string getWriteFault(const std::string& path); // why writing has just failed: "No space left on device"

    // All these folders end in "/".
    std::string getWritablePath();
    std::string getApplicationPath();
    std::string getDefaultResourceRootPath();

    static void clearFileExistCache();

protected:
    FileUtils();

private:
    static std::atomic<FileUtils*>& current();
    bool replace(const std::string& path, const void* content, size_t size);

    struct Implementation;
    std::unique_ptr<Implementation> mImplementation;
};

// The buffer comes from malloc and belongs to the caller. An invalid text gives 0 and null.
int base64Decode(const unsigned char* text, unsigned int length, unsigned char** buffer);

} // namespace cocos2d
