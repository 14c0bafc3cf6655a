#include "platform/Configuration.h"

#include "render/Graphics.h"

#include <imgui.h>
#include <js-config.h>
#include <png.h>

namespace cocos2d {

std::string Configuration::getInfo() {
    return "Largest texture: " + std::to_string(GL::getMaxTextureSize()) + "\nJavaScript " +
           std::to_string(MOZJS_MAJOR_VERSION) + "\nlibpng " + png_get_libpng_ver(nullptr) + "\nDear ImGui " +
           IMGUI_VERSION;
}

} // namespace cocos2d
