#pragma once

#include "base/Containers.h"
#include "base/Numbers.h"
#include "data/ProjectData.h"
#include "data/ResourceData.h"
#include "data/RunningGame.h"
#include "script/ScriptCall.h"

#include <utility>

// Makes the lists of the project available to scripts. Each list is a collection object such as `Norv.texts` with the
// functions get(id), getIdList() and getIdByName(name). get() makes a record object with copies of the record's fields.
// One row describes a collection:
//
//     constexpr Collection<data::BgmData> bgms = {
//         .name = "bgms", .record = "bgm", .key = "bgmId",   // Norv.bgms.get(3).bgmId == 3
//         .list = &ProjectData::getBgmList, .find = &ProjectData::getBgmData,
//         .findByName = &ProjectData::getBgmDataByName, .fields = {"filename"}};
//
// A list inside a record, such as the motions of an animation, names the collection that the record belongs to. Its
// objects also carry the record's key, so that every call can find the way from the project down to them.
namespace norv {

struct NoCollection { // the owner of the project's own lists
    using Record = data::ProjectData;
};

enum class Listing {
    everything, // all records, but no folders; their contents stand in their place
    topLevel,   // records outside of folders, and the folders themselves
    topRecords, // records outside of folders
};

template<class RecordType, class Owner = NoCollection, class List = cocos2d::__Dictionary>
struct Collection {
    using Record = RecordType;
    using OwnerCollection = Owner;
    using Holder = typename Owner::Record;

    const char* name;
    const char* record;
    const char* key;
    const Owner* owner = nullptr;
    List* (Holder::*list)() const;
    Record* (Holder::*find)(int id) const;
    // Null: the first record of that name is searched in the list.
    Record* (Holder::*findByName)(const char* name) const = nullptr;
    Listing listing = Listing::everything;
    bool (Holder::*isUsed)() const = nullptr;   // whether the holder has such a list at all
    bool (Record::*isHidden)() const = nullptr; // records for which get() gives null although they exist
    bool hasOwnerKeys = true;   // whether record objects carry the owner's keys; the collection always does
    const char* fields[4] = {}; // names in the record's table
    const JSFunctionSpec* functions = nullptr; // of the record objects
    const JSPropertySpec* accessors = nullptr;
    // Adds members before the key.
    bool (*addMore)(JSContext* context, JS::HandleObject object, Record* record) = nullptr;
    // Adds collections inside the record.
    bool (*addLists)(JSContext* context, JS::HandleObject object, Record* record) = nullptr;
};

template<const auto& collection>
using CollectionOf = std::remove_cvref_t<decltype(collection)>;
template<const auto& collection>
using RecordOf = typename CollectionOf<collection>::Record;
template<const auto& collection>
constexpr bool isOfProject = std::is_same_v<typename CollectionOf<collection>::OwnerCollection, NoCollection>;

constexpr bool isGiven(auto pointer) { return pointer != nullptr; } // whether an optional column has a value

// Null without a project.
inline data::ProjectData* getProject() { return data::project(); }

// --- from `this` to the record that it stands for ---

template<const auto& collection>
bool findSelf(const ScriptCall& call, RecordOf<collection>** record);

// Finds the record that holds the list; null when it is gone. False when `this` lacks a key.
template<const auto& collection>
bool findHolder(const ScriptCall& call, typename CollectionOf<collection>::Holder** holder) {
    if constexpr (isOfProject<collection>) {
        *holder = getProject();
        return true;
    } else {
        return findSelf<*collection.owner>(call, holder);
    }
}

template<const auto& collection>
RecordOf<collection>* find(const typename CollectionOf<collection>::Holder* holder, int id) {
    if (!holder || (isGiven(collection.isUsed) && !(holder->*collection.isUsed)())) return nullptr;
    return (holder->*collection.find)(id);
}

// Finds the record for which `this`, a record object or a list inside of one, stands. Null and false mean the same as
// above.
template<const auto& collection>
bool findSelf(const ScriptCall& call, RecordOf<collection>** record) {
    typename CollectionOf<collection>::Holder* holder = nullptr;
    int id;
    if (!findHolder<collection>(call, &holder) || !call.getOwn(collection.key, &id)) return false;
    *record = find<collection>(holder, id);
    return true;
}

// --- record objects ---

// Finished objects for the project's own records. These never change, so each object is made once and then copied.
class RecordPatterns {
public:
    static JSObject* copy(JSContext* context, const void* collection, int id); // null when there is none yet
    static void add(JSContext* context, const void* collection, int id, JS::HandleObject pattern);
    static void clear(); // called when another project is loaded
};

template<const auto& collection>
ScriptObjectType recordType{collection.record, collection.functions, {}, collection.accessors};

template<const auto& collection>
bool copyKeys(JSContext* context, JS::HandleObject from, JS::HandleObject to) {
    if constexpr (!isOfProject<collection>) {
        constexpr const auto& owner = *collection.owner;
        JS::RootedValue key(context);
        return copyKeys<owner>(context, from, to) && JS_GetProperty(context, from, owner.key, &key) &&
               addValue(context, to, owner.key, key);
    }
    return true;
}

template<class Record>
bool addFieldsOf(JSContext* context, JS::HandleObject object, Record* record, std::span<const char* const> names) {
    if constexpr (std::is_base_of_v<data::ResourceData, Record>) { // of a file, scripts only see the name
        return addFields(context, object, data::ResourceData::getFields(), static_cast<data::ResourceData*>(record),
                         names);
    } else if constexpr (requires { Record::getFields(); }) {
        return addFields(context, object, Record::getFields(), record, names);
    }
    return true;
}

template<const auto& collection>
JSObject* createRecordObject(const ScriptCall& call, int id, RecordOf<collection>* record) {
    JSContext* context = call.context;
    JS::RootedObject object(context, recordType<collection>.create(context));
    if (!object || (collection.hasOwnerKeys && !copyKeys<collection>(context, call.self, object))) return nullptr;
    const cocos2d::__String* name = std::as_const(*record).getName();
    const bool isComplete = addCopy(context, object, "id", id) &&
                            addCopy(context, object, "name", name ? name->getValue() : std::string()) &&
                            addFieldsOf(context, object, record, collection.fields) &&
                            (!isGiven(collection.addMore) || collection.addMore(context, object, record)) &&
                            addKey(context, object, collection.key, id);
    return isComplete ? object.get() : nullptr;
}

// --- the three functions ---

template<const auto& collection>
bool getRecord(ScriptCall& call) {
    typename CollectionOf<collection>::Holder* holder = nullptr;
    int id;
    if (!call.getNumber(0, &id) || !findHolder<collection>(call, &holder)) return false;
    RecordOf<collection>* record = find<collection>(holder, id);
    if (!record || (isGiven(collection.isHidden) && (record->*collection.isHidden)())) return call.giveNull();

    constexpr bool isAlwaysSame = isOfProject<collection> && !isGiven(collection.addMore);
    JS::RootedObject object(call.context);
    if (isAlwaysSame) object = RecordPatterns::copy(call.context, &collection, id);
    if (!object) {
        object = createRecordObject<collection>(call, id, record);
        if (!object) return false;
        if (isAlwaysSame) {
            RecordPatterns::add(call.context, &collection, id, object);
            object = RecordPatterns::copy(call.context, &collection, id);
        }
    }
    if (isGiven(collection.addLists) && !collection.addLists(call.context, object, record)) return false;
    return call.giveMember(collection.record, object);
}

template<class Record>
void addIds(const auto* list, Listing listing, std::vector<int>* ids) {
    for (const Record* record : cocos2d::walk<Record>(list)) {
        bool isFolder = false;
        if constexpr (requires { record->getFolder(); }) isFolder = record->getFolder();
        if (!isFolder || listing == Listing::topLevel) ids->push_back(static_cast<int>(record->getId()));
        if constexpr (requires { record->getChildren(); }) {
            if (listing == Listing::everything) addIds<Record>(record->getChildren(), listing, ids);
        }
    }
}

template<const auto& collection>
bool getIdList(ScriptCall& call) {
    typename CollectionOf<collection>::Holder* holder = nullptr;
    std::vector<int> ids;
    if (!findHolder<collection>(call, &holder)) holder = nullptr; // without keys, the list is empty
    if (JS_IsExceptionPending(call.context)) return false;
    if (holder && (!isGiven(collection.isUsed) || (holder->*collection.isUsed)())) {
        addIds<RecordOf<collection>>((holder->*collection.list)(), collection.listing, &ids);
    }
    return call.giveList(ids);
}

template<const auto& collection>
RecordOf<collection>* findByName(const typename CollectionOf<collection>::Holder* holder, const std::string& name) {
    if (!holder || (isGiven(collection.isUsed) && !(holder->*collection.isUsed)())) return nullptr;
    if (isGiven(collection.findByName)) return (holder->*collection.findByName)(name.c_str());
    for (auto* record : cocos2d::walk<RecordOf<collection>>((holder->*collection.list)())) {
        const cocos2d::__String* own = std::as_const(*record).getName();
        if (own && own->getValue() == name) return record;
    }
    return nullptr;
}

template<const auto& collection>
bool getIdByName(ScriptCall& call) {
    typename CollectionOf<collection>::Holder* holder = nullptr;
    std::string name;
    if (!call.getText(0, &name) || !findHolder<collection>(call, &holder)) return false;
    const RecordOf<collection>* record = findByName<collection>(holder, name);
    return call.give(record ? static_cast<int>(record->getId()) : -1);
}

template<const auto& collection>
const JSFunctionSpec collectionFunctions[] = {
    JS_FN("get", native<getRecord<collection>>, 0, 0),
    JS_FN("getIdList", native<getIdList<collection>>, 0, 0),
    JS_FN("getIdByName", native<getIdByName<collection>>, 0, 0),
    JS_FS_END,
};

template<const auto& collection>
ScriptObjectType collectionType{collection.name, collectionFunctions<collection>};

// Makes the collection a member of `Norv`, or of the record object that holds it.
template<const auto& collection>
bool addCollection(JSContext* context, JS::HandleObject parent) {
    JS::RootedObject object(context, collectionType<collection>.create(context));
    return object && copyKeys<collection>(context, parent, object) &&
           addObject(context, parent, collection.name, object);
}

} // namespace norv
