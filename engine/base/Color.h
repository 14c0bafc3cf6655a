#pragma once

#include <cstdint>

namespace cocos2d {

struct Color4B;
struct Color4F;

// Bytes; a value made from an int keeps its low 8 bits, and adding wraps.
struct Color3B {
    uint8_t r = 0, g = 0, b = 0;
    static const Color3B BLACK, WHITE;

    constexpr Color3B() = default;
    constexpr Color3B(int r, int g, int b)
        : r(static_cast<uint8_t>(r)), g(static_cast<uint8_t>(g)), b(static_cast<uint8_t>(b)) {}
    explicit constexpr Color3B(const Color4B& color);
    explicit constexpr Color3B(const Color4F& color);
    constexpr bool operator==(const Color3B&) const = default;
    constexpr Color3B operator+(Color3B other) const { return {r + other.r, g + other.g, b + other.b}; }
};

struct Color4B {
    uint8_t r = 0, g = 0, b = 0, a = 0;
    static const Color4B BLACK, WHITE;

    constexpr Color4B() = default;
    constexpr Color4B(int r, int g, int b, int a)
        : r(static_cast<uint8_t>(r)), g(static_cast<uint8_t>(g)), b(static_cast<uint8_t>(b)),
          a(static_cast<uint8_t>(a)) {}
    explicit constexpr Color4B(Color3B color, int a = 255) : Color4B(color.r, color.g, color.b, a) {}
    explicit constexpr Color4B(const Color4F& color);
    constexpr bool operator==(const Color4B&) const = default;
};

// Shares from 0 to 1. When they are turned into bytes, smaller and larger values count as 0 and 1.
struct Color4F {
    float r = 0, g = 0, b = 0, a = 0;
    static const Color4F BLACK, WHITE;

    constexpr Color4F() = default;
    constexpr Color4F(float r, float g, float b, float a) : r(r), g(g), b(b), a(a) {}
    explicit constexpr Color4F(Color3B color, float a = 1)
        : r(color.r / 255.0f), g(color.g / 255.0f), b(color.b / 255.0f), a(a) {}
    explicit constexpr Color4F(Color4B color) : Color4F(Color3B(color), color.a / 255.0f) {}
    constexpr bool operator==(const Color4F&) const = default;
};

constexpr Color3B::Color3B(const Color4B& color) : r(color.r), g(color.g), b(color.b) {}
constexpr int shareToByte(float share) { return share > 0 ? (share < 1 ? static_cast<int>(share * 255) : 255) : 0; }
constexpr Color3B::Color3B(const Color4F& color)
    : Color3B(shareToByte(color.r), shareToByte(color.g), shareToByte(color.b)) {}
constexpr Color4B::Color4B(const Color4F& color) : Color4B(Color3B(color), shareToByte(color.a)) {}

inline constexpr Color3B Color3B::BLACK{0, 0, 0}, Color3B::WHITE{255, 255, 255};
inline constexpr Color4B Color4B::BLACK{0, 0, 0, 255}, Color4B::WHITE{255, 255, 255, 255};
inline constexpr Color4F Color4F::BLACK{0, 0, 0, 1}, Color4F::WHITE{1, 1, 1, 1};

} // namespace cocos2d
