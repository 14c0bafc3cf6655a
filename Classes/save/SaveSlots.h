#pragma once

#include "save/SaveTable.h"

#include <future>
#include <limits>
#include <memory>
#include <string>

namespace norv {

// The files of saved games, one for each slot, and the folder where they lie. A slot changes as a whole or not at all:
// its document is written beside the old file and moved over it.
class SaveSlots {
public:
    static constexpr int none = std::numeric_limits<int>::min(); // has no file

    SaveSlots();
    ~SaveSlots();
    std::string getPath(int slot) const; // the folder for none
    std::string createFolder() const;
    bool exists(int slot) const;                               // one that is being written does
    bool write(const rapidjson::Document& document, int slot); // false: the slot still holds what it held
    // The same in a thread, as the disk may take longer than a frame. True: it is being written. All that reads or
    // writes a slot waits for that.
    bool writeInBackground(rapidjson::Document document, int slot);
    bool hasFailed(); // whether that has ended in vain, once, with a line in the log
    bool remove(int slot);
    // False, with a line in the log, for a damaged file. The document stands in the text.
    bool read(int slot, rapidjson::Document& document, std::string& text);

private:
    bool finishWriting();

    std::string mPathInWork;
    std::future<std::string> mWriting; // gives the fault, or nothing
    std::string mUserFolder;           // unless the project keeps them itself; ends in "/"
};

// One that has been read. The game stands in the document, and that in the text.
struct SaveFile {
    std::string text;
    rapidjson::Document document;
    SavedGame game;
};

} // namespace norv
