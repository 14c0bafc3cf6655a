#pragma once

#include <string>

namespace cocos2d {

struct Configuration {
    static std::string getInfo(); // a few lines for the log: libraries and limits
};

} // namespace cocos2d
