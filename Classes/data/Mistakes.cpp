#include "data/Mistakes.h"

#include "data/ObjectActionData.h"
#include "data/ObjectData.h"
#include "data/SceneData.h"
#include "data/ScenePartData.h"
#include "data/SystemTables.h"
#include "data/ValueRules.h"
#include "platform/Platform.h"

#include <algorithm>
#include <cctype>

namespace norv::data {

namespace {

thread_local Mistakes* current = nullptr; // for the document that is being read

constexpr int mostAlike = 5; // further mistakes of a kind are only counted: a thousand lines would hide all others

// Where the numbers of a document lead. Picture ids come from one of two lists; another member tells from which.
struct Way {
    std::string_view member; // also with words before it: "playSeId"
    std::string_view kind;
    const char* list;             // a list of the document, or of one object; null where there is no such list
    std::string_view object = ""; // the member beside the number that names this object, with the same words before it
    enum { whenFollowed, atOnce } told = whenFollowed;

    // Only common switches and variables are known here, since they stand in the document.
    bool leadsIntoObjects() const { return told == atOnce && !object.empty(); }
};
constexpr std::string_view itself = "itself"; // in place of a member: the object in whose record the number stands
constexpr Way ways[] = {
    {"objectId", "Object", "objectList"},
    {"animationId", "Animation", "animationList"},
    {"effectId", "Animation", "animationList"},
    {"particleId", "Animation", "animationList"},
    {"imageId", "Image", "imageList"},
    {"imageId", "AnimationOnly", "animationOnlyList"},
    {"fontId", "Font", "fontList"},
    {"textId", "Text", "textList"},
    {"bgmId", "Bgm", "bgmList"},
    {"seId", "Se", "seList"},
    {"voiceId", "Voice", "voiceList"},
    {"movieId", "Movie", "movieList"},
    {"databaseId", "Database", "databaseList"},
    {"tilesetId", "Tileset", "tilesetList"},
    {"tileset", "Tileset", "tilesetList", "", Way::atOnce},
    {"sceneId", "Scene", "sceneList"},
    {"variableId", "Variable", "variableList", "variableObjectId"},
    {"switchId", "Switch", "switchList", "switchObjectId"},
    {"actionId", "Action", "actionList", "objectId", Way::atOnce},
    {"actionId", "Action", "actionList", "actionObjectId", Way::atOnce},
    {"initialActionId", "Action", "actionList", "objectId", Way::atOnce},
    {"bulletId", "Bullet", "fireBulletSettingList", itself, Way::atOnce},
    {"keyId", "Key", nullptr, "", Way::atOnce},
    {"layerId", "MenuLayer", nullptr, "", Way::atOnce},
};

// How many letters of the member stand before the words that the way knows; -1 when the member ends otherwise.
int countBefore(std::string_view words, std::string_view member) {
    if (member == words) return 0;
    if (!member.ends_with(words.substr(1)) || member.size() <= words.size()) return -1;
    const size_t before = member.size() - words.size();
    return member[before] == std::toupper(words.front()) ? static_cast<int>(before) : -1;
}

// The object whose list the way leads to; 0 for the document itself.
int findObject(const Way& way, std::string_view wordsBefore, const json::Value& record, int recordOwner) {
    if (way.object.empty()) return 0;
    if (way.object == itself) return recordOwner;
    std::string name = std::string(wordsBefore) + std::string(way.object);
    if (!wordsBefore.empty()) name[wordsBefore.size()] = static_cast<char>(std::toupper(way.object.front()));
    const int object = json::getInt(record, name, noObject);
    return object == ownerItself ? recordOwner : object;
}

// Whether one name is the other with a letter changed, with one or two letters too few or too many, or with two letters
// that have changed places. Capitals and digits make other names: "colorR" and "colorG".
bool isMisspelt(std::string_view name, std::string_view wanted) {
    const size_t shorter = std::min(name.size(), wanted.size()), longer = std::max(name.size(), wanted.size());
    if (longer - shorter > 2) return false;
    size_t start = 0, end = 0;
    while (start < shorter && name[start] == wanted[start]) ++start;
    while (end < shorter - start && name[name.size() - 1 - end] == wanted[wanted.size() - 1 - end]) ++end;
    if (longer - start - end > 2 || start + end < 3) return false;
    const std::string_view own = name.substr(start, name.size() - start - end),
                           other = wanted.substr(start, wanted.size() - start - end);
    if (own.size() + other.size() > 2) return std::is_permutation(own.begin(), own.end(), other.begin(), other.end());
    const auto isSmall = [](char letter) { return letter >= 'a' && letter <= 'z'; };
    const auto isInOtherCase = [](char a, char b) { return (a ^ b) == ('a' ^ 'A'); };
    return (std::all_of(own.begin(), own.end(), isSmall) && std::all_of(other.begin(), other.end(), isSmall)) ||
           (own.size() == other.size() && isInOtherCase(own.front(), other.front()));
}

// Visits the records of a list and of its folders.
template<class Visit>
void visitRecords(const json::Value& list, const Visit& visit) {
    if (!list.IsArray()) return;
    for (const json::Value& record : json::Elements(list)) {
        if (!record.IsObject()) continue;
        visit(record);
        visitRecords(json::member(record, "children"), visit);
    }
}

void tellMistake(const std::string& line) { cocos2d::log("Mistake in the project: %s", line.c_str()); }
void tellMore(int count, const std::string& mistake) {
    if (count > mostAlike) tellMistake(mistake + " in " + std::to_string(count - mostAlike) + " more places");
}

// The value as it stands in the document, so that a search finds it.
std::string quote(const json::Value& value) {
    std::string text = json::write(value);
    constexpr size_t longest = 60;
    if (text.size() <= longest) return text;
    size_t end = longest;
    while ((text[end] & 0xC0) == 0x80) --end; // not within a character
    return text.substr(0, end) + "...";
}

} // namespace

// One step of the way to a value: a member, or an entry of a list, which has the list's name.
struct Mistakes::Place {
    const Place* outer;
    std::string_view name;
    const json::Value& value;
    int index = -1; // in a list

    std::string getText() const {
        std::string text = outer ? outer->getText() : "";
        if (!outer || (value.IsArray() && index < 0)) return text; // the entries name their list
        if (!text.empty()) text += ", ";
        text += name;
        if (index < 0) return text;
        const json::Value& id = json::member(value, "id");
        const std::string_view ownName = json::text(json::member(value, "name"));
        text += id.IsInt() ? " " + std::to_string(id.GetInt()) : "[" + std::to_string(index) + "]";
        return ownName.empty() ? text : text + " \"" + std::string(ownName) + "\"";
    }

    // With the value as it stands in the document, so that a search finds it.
    std::string getTextWithValue() const {
        std::string text = index < 0 ? outer->getText() : getText();
        if (index < 0) text += (text.empty() ? "\"" : ": \"") + std::string(name) + "\"";
        return value.IsObject() || value.IsArray() ? text : text + ": " + quote(value);
    }
};

Mistakes::Mistakes(const json::Value& document) : mDocument(document) {
    current = this;
    for (const Way& way : ways) {
        if (way.list && !way.leadsIntoObjects()) collectIds(way.kind, document, way.list);
    }
    visitRecords(json::member(document, "objectList"), [&](const json::Value& object) {
        const int id = json::getInt(object, "id");
        for (const Way& way : ways) {
            if (way.leadsIntoObjects()) collectIds(way.kind, object, way.list, id);
        }
        visitRecords(json::member(object, "commonActionSettingList"), [&](const json::Value& common) {
            know("Action", json::getInt(json::member(common, "objAction"), "id"), id);
        });
    });
    auto& menuLayers = mIds[{"MenuLayer", 0}];
    visitRecords(json::member(document, "sceneList"), [&](const json::Value& scene) {
        if (json::getInt(scene, "id") != SceneData::MENU_SCENE_ID) return;
        for (int layer = 1; json::has(scene, "layer" + std::to_string(layer)); ++layer) menuLayers.insert(layer);
    });
    know("Object", ScenePartObjectData::START_POINT_OBJECT_ID);
    for (const SystemSwitch& own : projectSystemSwitches()) know("Switch", own.id);
    for (const SystemVariable& own : projectSystemVariables()) know("Variable", own.id);
}

Mistakes::~Mistakes() { current = nullptr; }

void Mistakes::collectIds(std::string_view kind, const json::Value& owner, const char* list, int object) {
    const auto [ids, isNew] = mIds.try_emplace({kind, object});
    if (!isNew) return; // several ways lead to one list
    visitRecords(json::member(owner, list), [&, ids = ids](const json::Value& record) {
        if (!ids->second.insert(json::getInt(record, "id")).second) note(record, sameId);
    });
}

void Mistakes::know(std::string_view kind, int id, int object) {
    if (current) current->mIds[{kind, object}].insert(id);
}

void Mistakes::enter(int object) {
    if (current) current->mObject = object;
}

void Mistakes::note(const json::Value& value, std::string_view mistake) {
    if (current && !value.IsNull()) current->mNotes.emplace(&value, mistake);
}

void Mistakes::noteMissing(const json::Value& record, std::string_view wanted, FieldTable known) {
    if (!current || !record.IsObject()) return;
    for (const auto& [name, value] : json::members(record)) {
        const auto isName = [own = json::text(name)](const Field& field) { return field.key == own; };
        if (isMisspelt(json::text(name), wanted) && std::none_of(known.begin(), known.end(), isName))
            note(value, "should be called \"" + std::string(wanted) + "\"");
    }
}

void Mistakes::noteNumber(const json::Value& value, std::string_view member, const json::Value& record) {
    if (!current || !value.IsInt() || value.GetInt() <= 0) return; // 0 and below mean "none" or "this one"
    const Way* deadEnd = nullptr;
    for (const Way& way : ways) {
        const int before = countBefore(way.member, member);
        if (before < 0) continue;
        const auto ids =
            current->mIds.find({way.kind, findObject(way, member.substr(0, before), record, current->mObject)});
        if (ids == current->mIds.end()) continue;
        if (ids->second.contains(value.GetInt())) return;
        deadEnd = &way;
    }
    if (deadEnd) note(value, deadEnd->told == Way::atOnce ? "leads nowhere" : "");
}

void Mistakes::tell(DeadEnds& deadEnds) {
    current = nullptr;
    if (!mNotes.empty()) search({nullptr, "", mDocument}, deadEnds);
    for (const auto& [mistake, count] : mCounts) {
        tellMore(count, "\"" + mistake.first + "\" " + mistake.second);
    }
}

void Mistakes::search(const Place& place, DeadEnds& deadEnds) {
    const json::Members members = json::members(place.value);
    const json::Elements elements(place.value);
    // The list's values lie side by side, so one look tells whether any of them was noted. Most lists are sound.
    const void* end = elements.end() ? static_cast<const void*>(elements.end()) : members.end();
    const void* begin = elements.end() ? static_cast<const void*>(elements.begin()) : members.begin();
    const auto next = mNotes.lower_bound(static_cast<const json::Value*>(begin));
    const bool hasNotes = next != mNotes.end() && next->first < end;
    const auto visit = [&](const Place& inner) {
        if (hasNotes) tellNote(inner, deadEnds);
        if (inner.value.IsObject() || inner.value.IsArray()) search(inner, deadEnds);
    };
    for (const auto& [name, value] : members) visit({&place, json::text(name), value});
    int index = 0;
    for (const json::Value& element : elements) visit({&place, place.name, element, index++});
}

void Mistakes::tellNote(const Place& place, DeadEnds& deadEnds) {
    const auto note = mNotes.find(&place.value);
    if (note == mNotes.end()) return;
    if (!note->second.empty()) return tell(place, note->second);
    for (const Way& way : ways) {
        if (countBefore(way.member, place.name) >= 0)
            deadEnds.add(way.kind, json::toInt(place.value), place.getTextWithValue());
    }
}

void Mistakes::tell(const Place& place, const std::string& mistake) {
    if (++mCounts[{std::string(place.name), mistake}] > mostAlike) return;
    tellMistake(place.getTextWithValue() + " " + mistake);
}

void Mistakes::tellMissingMotion(ObjectData* object, ObjectActionData* action, int motionId) {
    if (motionId <= 0) return;
    cocos2d::logOnce("Mistake in the project: objectList " + std::to_string(object->getId()) + " \"" +
                     object->getName() + "\", actionList " + std::to_string(action->getId()) + " \"" +
                     action->getName() + "\": \"animMotionId\": " + std::to_string(motionId) + " leads nowhere");
}

void DeadEnds::add(std::string_view kind, int number, const std::string& place) {
    DeadEnd& end = mDeadEnds[{kind, number}];
    if (++end.count <= mostAlike) end.places.push_back(place);
}

void DeadEnds::tell(std::string_view kind, int number) const {
    const auto found = mDeadEnds.find({kind, number});
    if (found == mDeadEnds.end() || found->second.isTold.test_and_set()) return;
    for (const std::string& place : found->second.places) tellMistake(place + " leads nowhere");
    tellMore(found->second.count, std::to_string(number) + " leads nowhere");
}

} // namespace norv::data
