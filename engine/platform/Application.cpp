#include "platform/Application.h"

#include "audio/AudioEngine.h"
#include "base/Director.h"
#include "platform/Platform.h"
#include "render/ImGuiLayer.h"

#include <algorithm>
#include <cassert>
#include <iterator>
#include <string_view>

namespace cocos2d {

namespace {
Application* application = nullptr;

// The languages that games are made in, in the order in which the debug overlay lists them.
constexpr const char* languages[] = {"en_US", "fr_FR", "de_DE", "es_ES", "it_IT", "ko_KR",
                                     "zh_TW", "zh_CN", "pt_BR", "nl_NL", "ru_RU", "ja_JP"};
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

std::string Application::getCurrentLanguageShortName() {
    const int row = getCurrentLanguage();
    return row < 0 ? platform::userLocale() : languages[row];
}

int Application::getCurrentLanguage() {
    const std::string locale = platform::userLocale(), language = locale.substr(0, locale.find('_'));
    const auto isSame = [&](std::string_view code) { return code == locale; };
    const auto isRelated = [&](std::string_view code) { return code.substr(0, code.find('_')) == language; };
    auto row = std::find_if(std::begin(languages), std::end(languages), isSame);
    if (row == std::end(languages)) row = std::find_if(std::begin(languages), std::end(languages), isRelated);
    return row == std::end(languages) ? -1 : static_cast<int>(row - std::begin(languages));
}

} // namespace cocos2d
