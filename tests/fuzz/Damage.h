#pragma once

#include "data/Json.h"

#include <random>
#include <string>
#include <vector>

using Random = std::minstd_rand;

inline size_t below(Random& random, size_t count) { return random() % count; }

// Turns files into ones that somebody damaged, edited by hand or made to do harm.

std::string damagedBytes(std::string file, Random& random);

// Lists of a whole document get records from the lists of the same name in a second one, which so brings in what the
// first never uses. Other values take each other's places, mostly under the same name, or become what no project holds.
class DocumentDamage {
public:
    DocumentDamage(const std::string& file, const std::string& fileOfOthers);
    std::string operator()(size_t mostChanges, Random& random);

    rapidjson::Document document; // what is changed; copied for each use

private:
    rapidjson::Document mOthers;
};

std::string readFile(const std::string& path);
