#pragma once

// How far apart two areas may lie and still touch, in scene units. A project sets it when it starts.
inline float wallDetectionOverlapMargin = 0.6f;
