#pragma once

#include <cstdio>
#include <filesystem>
#include <fstream>
#include <iterator>
#include <stdexcept>
#include <string>
#include <unistd.h>

// The bytes of a sprite-animation file. The description is explained in tools/sprite_animation.py; here it has single
// quotes instead of double ones.
inline std::string makeSpriteFile(std::string description) {
    for (char& c : description) {
        if (c == '\'') c = '"';
    }
    const std::string target = std::filesystem::temp_directory_path() / ("sprites" + std::to_string(getpid()));
    FILE* writer = popen(("python3 " SOURCE_FOLDER "tools/sprite_animation.py - " + target).c_str(), "w");
    std::fwrite(description.data(), 1, description.size(), writer);
    const bool written = pclose(writer) == 0;
    std::ifstream file(target, std::ios::binary);
    const std::string bytes{std::istreambuf_iterator<char>(file), {}};
    std::filesystem::remove(target);
    if (!written) throw std::runtime_error("no sprite animation from " + description);
    return bytes;
}

// The description of a file with everything that a file can hold.
inline constexpr char wholeSpriteFile[] =
    R"({"images": ")" FIXTURES
    R"(", "maps": [{"image": "three_by_two.png", "size": [3, 2]}], "cells": [{"map": 0, "rect": [0, 0, 2, 2]}],
    "packs": [{"name": "hero", "parts": [{"name": "root"}, {"name": "arm"}, {"name": "skin", "type": "mesh"},
            {"name": "friend", "instance": "friend/run"}, {"name": "light", "effect": "sparks"}],
        "animations": [{"name": "run", "frames": 4, "fps": 10, "start": 1, "meshes":
                {"skin": {"texture": [[0, 0], [1, 0], [0, 1]], "triangles": [[0, 1, 2]]}},
            "parts": {"arm": {"cell": 0, "rotation": {"0": 0, "3": 90}, "colors": {"blend": "add", "all": [1, 9, 9, 9, 9]},
                    "corners": [[1, 0], [0, 0], [0, 0], [0, 1]]},
                "skin": {"cell": 0, "points": [[0, 0, 0], [9, 0, 0], [0, 9, 0]]},
                "friend": {"instance": [0, 0, 1, 1, 1, 1]}, "light": {"effect": [0, 0, 1, 1]}}}]},
        {"name": "friend", "parts": [{"name": "root"}, {"name": "cut", "masked": true, "blend": "screen"}, {"name": "mask", "type": "mask"}],
        "animations": [{"name": "run", "frames": 2, "parts": {"cut": {"cell": 0}, "mask": {"cell": 0}}}]}],
    "effects": [{"name": "sparks", "nodes": [{}, {"parent": 0, "emitter": true, "cell": 0, "elements": [
        ["basic", 0, 20, 1, 1, 30, 2, 4, 10, 20, 0, 60], ["color", [1, 2, 3, 4], [9, 8, 7, 6]], ["infinite"]]}]}]})";
