#pragma once

#include "base/Color.h"
#include "base/Director.h"
#include "graph/Scene.h"
#include "render/Renderer.h"
#include "render/RenderTexture.h"
#include "render/Texture2D.h"

#include <functional>
#include <string>
#include <vector>

// What stands in the window, for tests that look at it. (0, 0) is the lower left corner; one unit is one pixel.
struct Picture {
    int width = 0;
    int height = 0;
    std::vector<uint8_t> pixels; // RGBA, lowest row first

    cocos2d::Color4B at(int x, int y) const;

    // No channel of any pixel differs by more than the tolerance from the PNG file in tests/fixtures. When one does,
    // the picture is written beside the running program for a look.
    bool looksLike(const std::string& file, int tolerance = 2) const;
};

constexpr int windowWidth = 64;
constexpr int windowHeight = 48;

// The window, opened once for all tests of the program.
cocos2d::Director* openWindow();
Picture readWindow();
Picture readTarget(cocos2d::RenderTexture* target);

// Clears the window to black, lets the function visit nodes and draws them.
Picture drawn(const std::function<void(cocos2d::Renderer*)>& visits);
Picture drawn(cocos2d::Node* node);

// A texture of one colour.
cocos2d::RefPtr<cocos2d::Texture2D> plainTexture(const cocos2d::Color4B& color, int width = 1, int height = 1);
