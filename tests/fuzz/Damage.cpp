#include "fuzz/Damage.h"

#include <fstream>
#include <iterator>
#include <rapidjson/stringbuffer.h>
#include <rapidjson/writer.h>

using rapidjson::Document;
using rapidjson::Value;

namespace {

struct Place {
    std::string_view name; // of the member that is the value or contains it
    Value* value;
    bool isElement = false; // an element of a list
};

void collect(std::string_view name, Value& value, std::vector<Place>& all, bool isElement = false) {
    all.push_back({name, &value, isElement});
    if (value.IsObject()) {
        for (auto& member : value.GetObject()) collect(norv::data::json::text(member.name), member.value, all);
    } else if (value.IsArray()) {
        for (Value& element : value.GetArray()) collect(name, element, all, true);
    }
}

Value oddValue(Random& random) {
    constexpr double numbers[] = {-1, 0, 1, 2, 3, 50, 100000, 2147483647, -2147483648.0, 0.001, 1e30, -1e30, 1e300};
    const size_t kind = below(random, 20);
    if (kind == 0) return Value(rapidjson::kNullType);
    if (kind == 1) return Value(rapidjson::kArrayType);
    if (kind == 2) return Value(rapidjson::kObjectType);
    if (kind < 6) return Value(below(random, 2) == 0);
    return Value(numbers[below(random, std::size(numbers))]);
}

// Makes a record do something. With random flags and numbers, most commands are ignored and most ids lead nowhere.
void enliven(Value& record, Random& random) {
    std::vector<Place> all;
    collect("", record, all);
    for (const auto& [name, value, isElement] : all) {
        if (value->IsBool()) value->SetBool(name != "ignored" && below(random, 2));
        if (value->IsNumber() && below(random, 2)) value->SetInt(static_cast<int>(below(random, 10)));
    }
}

} // namespace

std::string readFile(const std::string& path) {
    std::ifstream file(path, std::ios::binary);
    return {std::istreambuf_iterator<char>(file), {}};
}

std::string damagedBytes(std::string file, Random& random) {
    for (size_t changes = 1 + below(random, 4); changes > 0 && !file.empty(); --changes) {
        const size_t place = below(random, below(random, 2) ? file.size() : std::min<size_t>(file.size(), 64));
        switch (below(random, 6)) {
        case 0:
            file.erase(place, below(random, 10));
            break;
        case 1:
            file.insert(place, file, below(random, file.size()), below(random, 40));
            break;
        case 2:
            file[place] = "{}[],:\"\\-0e.tn \xff"[below(random, 17)];
            break;
        default:
            file[place] = static_cast<char>(below(random, 2) ? random() >> 8 : file[place] ^ 1 << below(random, 8));
        }
    }
    return file;
}

DocumentDamage::DocumentDamage(const std::string& file, const std::string& fileOfOthers) {
    document.Parse(readFile(file).c_str());
    mOthers.Parse(readFile(fileOfOthers).c_str());
}

std::string DocumentDamage::operator()(size_t mostChanges, Random& random) {
    Document damaged;
    damaged.CopyFrom(document, damaged.GetAllocator());
    std::vector<Place> own, others;
    collect("", damaged, own);
    collect("", mOthers, others);
    std::vector<const Place*> records; // records in lists
    for (const Place& place : others) {
        if (place.isElement && place.value->IsObject()) records.push_back(&place);
    }
    const auto anyNamed = [&](std::string_view name, bool isList) -> Value* { // null when there is none
        const size_t start = below(random, own.size());
        for (size_t i = 0; i < own.size(); ++i) {
            const Place& place = own[(start + i) % own.size()];
            if (place.name == name && (!isList || place.value->IsArray())) return place.value;
        }
        return nullptr;
    };
    // Replaced values stay in memory, so that all places remain valid.
    auto& memory = damaged.GetAllocator();
    for (size_t changes = 1 + below(random, mostChanges); changes > 0; --changes) {
        if (below(random, 2)) {
            const Place& record = *records[below(random, records.size())];
            Value fresh(*record.value, memory);
            enliven(fresh, random);
            if (Value* list = anyNamed(record.name, true)) list->PushBack(fresh, memory);
            continue;
        }
        // The name is chosen from the second document, which has one member of each kind. Most of a game's members
        // belong to tiles and pictures.
        const std::string_view name = others[1 + below(random, others.size() - 1)].name;
        Value* victim = anyNamed(name, false);
        if (!victim) continue;
        Value fresh = oddValue(random);
        if (below(random, 2)) {
            const Value* source = below(random, 4) ? anyNamed(name, false) : own[below(random, own.size())].value;
            fresh.CopyFrom(*source, memory);
        }
        *victim = fresh;
    }
    rapidjson::StringBuffer buffer;
    rapidjson::Writer<rapidjson::StringBuffer> writer(buffer);
    damaged.Accept(writer);
    return {buffer.GetString(), buffer.GetSize()};
}
