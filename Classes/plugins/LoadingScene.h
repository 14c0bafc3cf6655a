#pragma once

#include "scene/BaseLayer.h"

// Says "Loading" for a moment, then asks for the canvas of the next scene. Only plug-ins show it.
class LoadingScene : public norv::BaseLayer {
public:
    static LoadingScene* create();
    bool init() override;

private:
    void changeScene();
};
