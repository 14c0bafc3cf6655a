#pragma once

// Angles are degrees everywhere, except where sines and vectors ask for radians.
namespace cocos2d {

inline constexpr float radiansPerDegree = 0.017453292f;
inline constexpr float degreesPerRadian = 57.29578f;

} // namespace cocos2d
