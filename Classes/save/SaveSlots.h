#pragma once

#include "save/SaveTable.h"

#include <future>
#include <limits>
#include <memory>
#include <string>

namespace norv {

// The files of saved games, one for each slot, and their folder. A slot changes as a whole or not at all: its document
// is written beside the old file and moved over it.
class SaveSlots {
public:
    static constexpr int none = std::numeric_limits<int>::min(); // no slot, and so no file

    SaveSlots();
    ~SaveSlots();
    std::string getPath(int slot) const; // the folder when the slot is `none`
    std::string createFolder() const;
    bool exists(int slot) const;                               // also while the slot is being written
    bool write(const rapidjson::Document& document, int slot); // false: the slot keeps its old content
    // Writes in a thread, as the disk may take longer than a frame. True: the slot is being written. All that reads or
    // writes a slot waits for the end.
    bool writeInBackground(rapidjson::Document document, int slot);
    bool hasFailed(); // whether the last background write has failed; says so once, with a line in the log
    bool remove(int slot);
    // False, with a line in the log, for a damaged file. The document points into the text.
    bool read(int slot, rapidjson::Document& document, std::string& text);

private:
    bool finishWriting();

    std::string mPathInWork;
    std::future<std::string> mWriting; // gives the fault; empty when there is none
    std::string mUserFolder;           // for games that don't keep saves in their own folder; ends in "/"
};

// A save slot that has been read. The game points into the document, and the document into the text.
struct SaveFile {
    std::string text;
    rapidjson::Document document;
    SavedGame game;
};

} // namespace norv
