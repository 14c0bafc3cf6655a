#pragma once

#include "data/Json.h"

#include <random>
#include <string>
#include <vector>

using Random = std::minstd_rand;

inline size_t below(Random& random, size_t count) { return random() % count; }

// Turns files into damaged, badly edited or malicious ones.

std::string damagedBytes(std::string file, Random& random);

// Damages a document. Its lists get records from the lists of the same name in a second document, which brings in kinds
// of records that the first never uses. Other values are exchanged, mostly under the same name, or become values that
// no project holds.
class DocumentDamage {
public:
    DocumentDamage(const std::string& file, const std::string& fileOfOthers);
    std::string operator()(size_t mostChanges, Random& random);

    rapidjson::Document document; // the undamaged document; copied for each use

private:
    rapidjson::Document mOthers;
};

std::string readFile(const std::string& path);
