#pragma once

#include "data/DeadEnds.h"
#include "data/Json.h"

#include <unordered_set>

namespace norv::data {

// What the author of a project got wrong in its document. While an object of this class lives, the readers note here
// what they can't use, and in the end it is told with its place:
//
//     objectList 3 "Hero", actionList 2 "Run": "moveSpeed": "3" should be a number
//
// Places are looked for only when there is something to tell, so that reading a sound document costs nothing.
class Mistakes {
public:
    explicit Mistakes(const json::Value& document);
    ~Mistakes();
    void tell(DeadEnds& deadEnds); // numbers that lead nowhere go there

    // For the readers. Without effect while no project is read, and for values of other documents.
    static void note(const json::Value& value, const char* mistake);
    static void noteNumber(const json::Value& value, std::string_view member);

private:
    struct Place;
    void search(const Place& place, DeadEnds& deadEnds);
    void tellNote(const Place& place, DeadEnds& deadEnds);
    void tell(const Place& place, const char* mistake);

    const json::Value& mDocument;
    std::map<std::string_view, std::unordered_set<int>> mIds;   // of the records of each kind
    std::map<const json::Value*, const char*> mNotes;           // null for a number that leads nowhere
    std::map<std::pair<std::string, const char*>, int> mCounts; // of the same mistake in members of one name
};

} // namespace norv::data
