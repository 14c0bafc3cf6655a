#pragma once

#include "data/DeadEnds.h"
#include "data/Json.h"
#include "data/RecordFields.h"

#include <unordered_set>

namespace norv::data {

class ObjectActionData;
class ObjectData;

// The mistakes that the author of a project made in its document. While an object of this class lives, the readers note
// here what they can't use. In the end each mistake is told with its place:
//
//     objectList 3 "Hero", actionList 2 "Run": "moveSpeed": "3" should be a number
//
// Places are looked for only when there is something to tell, so that reading a sound document costs nothing.
class Mistakes {
public:
    explicit Mistakes(const json::Value& document);
    ~Mistakes();
    void tell(DeadEnds& deadEnds); // hands numbers that lead nowhere to deadEnds

    // For the readers. Without effect while no project is read, and for values of other documents.
    static void note(const json::Value& value, std::string_view mistake);
    static void noteNumber(const json::Value& value, std::string_view member, const json::Value& record);
    // Tells a member that is one or two letters away from the name, unless the table knows it.
    static void noteMissing(const json::Value& record, std::string_view wanted, FieldTable known = {});
    static constexpr std::string_view sameId = "has the same id as another one";

    static void know(std::string_view kind, int id, int object = 0); // notes that there is such a record
    static void enter(int object);                                   // values that are read now belong to this object

    // Called by the game, which alone knows the motion that an action shows.
    static void tellMissingMotion(ObjectData* object, ObjectActionData* action, int motionId);

private:
    struct Place;
    void collectIds(std::string_view kind, const json::Value& owner, const char* list, int object = 0);
    void search(const Place& place, DeadEnds& deadEnds);
    void tellNote(const Place& place, DeadEnds& deadEnds);
    void tell(const Place& place, const std::string& mistake);

    const json::Value& mDocument;
    int mObject = -1;
    std::map<std::pair<std::string_view, int>, std::unordered_set<int>> mIds; // by kind and object, 0 for the document
    std::map<const json::Value*, std::string> mNotes;           // empty for a number that the game may follow
    std::map<std::pair<std::string, std::string>, int> mCounts; // of the same mistake in members of one name
};

} // namespace norv::data
