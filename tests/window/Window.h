#pragma once

#include "base/Director.h"
#include "graph/Scene.h"
#include "Picture.h"
#include "render/Renderer.h"
#include "render/RenderTexture.h"
#include "render/Texture2D.h"

#include <functional>
#include <vector>

constexpr int windowWidth = 64;
constexpr int windowHeight = 48;

// Gives the window, which is opened once for all tests of the program.
cocos2d::Director* openWindow();
Picture readWindow();
Picture readTarget(cocos2d::RenderTexture* target);

// Clears the window to black, lets the function visit nodes and draws them.
Picture drawn(const std::function<void(cocos2d::Renderer*)>& visits);
Picture drawn(cocos2d::Node* node);

// A texture of one colour.
cocos2d::RefPtr<cocos2d::Texture2D> plainTexture(const cocos2d::Color4B& color, int width = 1, int height = 1);
