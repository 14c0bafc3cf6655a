#pragma once

#include <string>

namespace cocos2d {

// The program's start-up derives from this. Its destructor ends the engine.
class Application {
public:
    Application();
    virtual ~Application();
    static Application* getInstance();

    // Start-up, turns until the director ends, result 0; 1 when the start-up said no.
    int run();

    virtual void initGLContextAttrs() {}
    virtual bool applicationDidFinishLaunching() = 0;
    virtual void applicationDidEnterBackground() {}  // the window was minimised
    virtual void applicationWillEnterForeground() {} // and is back

    // The user's language as games name it: "en_US" in Britain, too. A language that no game is made in stays as it is.
    static std::string getCurrentLanguageShortName();
    static int getCurrentLanguage(); // its row in the list of languages, else -1
};

} // namespace cocos2d
