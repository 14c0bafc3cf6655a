#pragma once

#include "base/Containers.h"

// Stand-ins for parts of the game that are still to come, under their real names. They do nothing and say that nothing is
// there, so that their callers are already what they will be. Whoever writes the real thing removes its lines here and
// includes the new header where the build asks for it.

template<class Manager>
class LaterManager : public cocos2d::Ref {
public:
    static Manager* getInstance() {
        static Manager manager;
        return &manager;
    }
    static void purge() {}
};

// Sounds and music
class AudioManager : public LaterManager<AudioManager> {
public:
    template<class SoundSetting>
    void init(SoundSetting*) {}
    void stopAllBgmNonObject(float fadeSeconds) {}
    void stopAllSe(float fadeSeconds) {}
    void stopAllVoice(float fadeSeconds) {}
    void setBgmVolume(float volume, float seconds) {}
    void setSeVolume(float volume, float seconds) {}
    void setVoiceVolume(float volume, float seconds) {}
};

// Effect animations shown by objects and commands
class EffectManager : public LaterManager<EffectManager> {
public:
    void enableAllLayers() {}
};

// Particles emitted by objects and commands
class ParticleManager : public LaterManager<ParticleManager> {
public:
    void enableAllLayers() {}
};

// Pictures shown by commands
class ImageManager : public LaterManager<ImageManager> {};

// Movies shown by commands
class MovieManager : public LaterManager<MovieManager> {
public:
    cocos2d::__Dictionary* getMovieList() const { return nullptr; } // not empty while a movie plays
};

// Message windows, scrolling texts and gauges
class GuiManager : public LaterManager<GuiManager> {};

// Fonts by name and the labels made with them
class FontManager : public LaterManager<FontManager> {};

// Bullets
class BulletManager : public LaterManager<BulletManager> {};

// Shapes that the debug tools draw over the scene
class PrimitiveManager : public LaterManager<PrimitiveManager> {
public:
    void clear() {}
};
