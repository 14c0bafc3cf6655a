#include "platform/Application.h"

#include "audio/AudioEngine.h"
#include "base/Director.h"
#include "platform/Platform.h"
#include "render/ImGuiLayer.h"

#include <algorithm>
#include <cassert>
#include <iterator>

namespace cocos2d {

namespace {
Application* application = nullptr;
} // namespace

Application::Application() {
    assert(!application);
    application = this;
}

Application::~Application() {
    experimental::AudioEngine::end();
    CCIMGUI::end();
    Director::getInstance()->purge();
    application = nullptr;
}

Application* Application::getInstance() { return application; }

int Application::run() {
    initGLContextAttrs();
    if (!applicationDidFinishLaunching()) return 1;
    Director* director = Director::getInstance();
    while (!director->isEnding()) director->mainLoop();
    return 0;
}

std::string Application::getCurrentLanguageShortName() const { return platform::userLocale(); }

int Application::getCurrentLanguage() const {
    // The order in which the debug overlay lists the languages.
    static constexpr const char* languages[] = {"en_US", "fr_FR", "de_DE", "es_ES", "it_IT", "ko_KR",
                                                "zh_TW", "zh_CN", "pt_BR", "nl_NL", "ru_RU", "ja_JP"};
    const auto row = std::find(std::begin(languages), std::end(languages), getCurrentLanguageShortName());
    return row == std::end(languages) ? -1 : static_cast<int>(row - std::begin(languages));
}

} // namespace cocos2d
