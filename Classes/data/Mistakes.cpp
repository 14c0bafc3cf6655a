#include "data/Mistakes.h"

#include "data/ScenePartData.h"
#include "platform/Platform.h"

#include <cctype>

namespace norv::data {

namespace {

thread_local Mistakes* current = nullptr; // of the document that is read

constexpr int mostAlike = 5; // more of a kind are only counted: a thousand lines would hide all others

// Where the numbers of a document lead. Pictures come from one of two lists; another member tells from which.
struct Way {
    std::string_view member; // also with words before it: "playSeId"
    std::string_view kind;
    const char* list;
};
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
    {"sceneId", "Scene", "sceneList"},
};

bool goes(const Way& way, std::string_view member) {
    if (member == way.member) return true;
    if (!member.ends_with(way.member.substr(1)) || member.size() <= way.member.size()) return false;
    return member[member.size() - way.member.size()] == std::toupper(way.member.front());
}

void collectIds(const json::Value& list, std::unordered_set<int>& ids) {
    if (!list.IsArray()) return;
    for (const json::Value& record : json::Elements(list)) {
        ids.insert(json::getInt(record, "id"));
        collectIds(json::member(record, "children"), ids);
    }
}

void tellMistake(const std::string& line) { cocos2d::log("Mistake in the project: %s", line.c_str()); }
void tellMore(int count, const std::string& mistake) {
    if (count > mostAlike) tellMistake(mistake + " in " + std::to_string(count - mostAlike) + " more places");
}

// As it stands in the document, so that a search finds it.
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
    for (const Way& way : ways) collectIds(json::member(document, way.list), mIds[way.kind]);
    mIds["Object"].insert(ScenePartObjectData::START_POINT_OBJECT_ID);
    current = this;
}

Mistakes::~Mistakes() { current = nullptr; }

void Mistakes::note(const json::Value& value, const char* mistake) {
    if (current && !value.IsNull()) current->mNotes.emplace(&value, mistake);
}

void Mistakes::noteNumber(const json::Value& value, std::string_view member) {
    if (!current || !value.IsInt() || value.GetInt() <= 0) return; // those mean "none" or "this one"
    bool leads = false;
    for (const Way& way : ways) {
        if (!goes(way, member)) continue;
        if (current->mIds[way.kind].contains(value.GetInt())) return;
        leads = true;
    }
    if (leads) current->mNotes.emplace(&value, nullptr);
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
    // Its values lie side by side, so one look tells whether any of them was noted. Most lists are sound.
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
    if (note->second) return tell(place, note->second);
    for (const Way& way : ways) {
        if (goes(way, place.name)) deadEnds.add(way.kind, json::toInt(place.value), place.getTextWithValue());
    }
}

void Mistakes::tell(const Place& place, const char* mistake) {
    if (++mCounts[{std::string(place.name), mistake}] > mostAlike) return;
    tellMistake(place.getTextWithValue() + " " + mistake);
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
