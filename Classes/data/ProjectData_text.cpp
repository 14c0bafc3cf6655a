#include "data/ObjectData.h"
#include "data/PlayData.h"
#include "data/ProjectData.h"
#include "data/RunningGame.h"
#include "data/TextData.h"

#include <algorithm>
#include <cmath>

namespace norv::data {

namespace {

struct Tag {
    size_t start;
    size_t length;
};

// The first tag: a backslash, V, T or O, and brackets around text without backslash. Two backslashes begin no tag.
// Length 0 when there is no tag.
Tag findTag(const std::string& text) {
    for (size_t at = 0; at + 4 < text.size();) {
        if (text[at] != '\\') {
            ++at;
        } else if (text[at + 1] == '\\') {
            at += 2;
        } else if (std::string_view("VTO").find(text[at + 1]) == std::string_view::npos) {
            ++at;
        } else if (text[at + 2] != '[') {
            at += 2;
        } else {
            const size_t end = text.find_first_of("\\]", at + 3);
            if (end != std::string::npos && text[end] == ']' && end > at + 3) return {at, end + 1 - at};
            at += 3;
        }
    }
    return {text.size(), 0};
}

std::string formatNumber(double value, int decimals) {
    decimals = std::clamp(decimals, 0, 100);
    if (decimals == 0) value = std::isfinite(value) ? std::trunc(value) + 0.0 : 0; // no "-0"
    std::string text(std::snprintf(nullptr, 0, "%.*f", decimals, value), '\0');
    std::snprintf(text.data(), text.size() + 1, "%.*f", decimals, value);
    return text;
}

// The first object of the definition in the current scene, menus included.
const PlayObjectData* findObject(int objectId) {
    const PlayObjectData* first = nullptr;
    RunningGame::get().visitObjects(objectId, [&first](const PlayObjectData* object, RunningGame::LayerType) {
        if (!first) first = object;
    });
    return first;
}

// Owner and variable are each named by a number or by a name; owner 0 has the common variables.
const PlayVariableData* findVariable(const std::string& owner, const std::string& name) {
    int ownerId, id;
    const bool ownerByNumber = ProjectData::isNumber(owner.c_str(), &ownerId);
    const bool byNumber = ProjectData::isNumber(name.c_str(), &id);
    if (ownerByNumber && ownerId == PlayData::COMMON_PLAY_DATA_ID) {
        const PlayData* play = RunningGame::get().getPlayData();
        if (!play) return nullptr;
        return byNumber ? play->getCommonVariableData(id) : play->getCommonVariableDataByName(name.c_str());
    }
    const PlayObjectData* object =
        ownerByNumber ? findObject(ownerId) : RunningGame::get().getObjectByName(owner.c_str());
    if (!object) return nullptr;
    return byNumber ? object->getVariableData(id) : object->getVariableDataByName(name.c_str());
}

std::string expandVariable(const std::string& content) {
    const std::vector<std::string> pieces = ProjectData::stringSplit(content, ',');
    const PlayVariableData* variable = pieces.size() < 2 ? nullptr : findVariable(pieces[0], pieces[1]);
    return variable ? formatNumber(variable->getValue(), pieces.size() > 2 ? std::atoi(pieces[2].c_str()) : 0) : "";
}

// An object's name may hold tags, even a tag for the object itself, which then gives nothing. The object is open until
// the search has passed the end of its name, measured from the end of the text.
struct OpenObject {
    int id;
    size_t toEnd;
};

} // namespace

// The text that replaces a tag is searched for tags again, together with the text around it: a tag may hold another tag
// that gives its number.
std::string ProjectData::getExpandedText(const char* locale, const std::string& text,
                                         std::list<int>& usedTextIds) const {
    std::string result = text;
    std::vector<OpenObject> open;
    for (Tag tag = findTag(result); tag.length > 0; tag = findTag(result)) {
        const std::string content = result.substr(tag.start + 3, tag.length - 4);
        const size_t toEnd = result.size() - tag.start - tag.length;
        std::erase_if(open, [&](const OpenObject& object) { return result.size() - tag.start <= object.toEnd; });
        for (OpenObject& object : open) object.toEnd = std::min(object.toEnd, toEnd);

        std::string replacement;
        if (result[tag.start + 1] == 'V') {
            replacement = expandVariable(content);
        } else if (result[tag.start + 1] == 'T') {
            int id;
            const TextData* nested =
                isNumber(content.c_str(), &id) ? getTextData(id) : getTextDataByName(content.c_str());
            const int nestedId = nested ? nested->getId() : 0;
            if (nested && std::find(usedTextIds.begin(), usedTextIds.end(), nestedId) == usedTextIds.end()) {
                usedTextIds.push_back(nestedId);
                replacement = getExpandedText(locale, nested->getText(locale), usedTextIds);
            }
        } else {
            const int id = std::atoi(content.c_str());
            ObjectData* object = getObjectData(id);
            const auto isOpen = [id](const OpenObject& other) { return other.id == id; };
            if (object && std::none_of(open.begin(), open.end(), isOpen)) {
                replacement = object->getName();
                open.push_back({id, toEnd});
            }
        }
        result.replace(tag.start, tag.length, replacement);
    }
    return result;
}

} // namespace norv::data
