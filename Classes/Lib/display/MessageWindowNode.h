#pragma once

#include "graph/Node.h"

namespace norv {

namespace data {
class ObjectCommandMessageShowData;
class ObjectCommandScrollMessageShowData;
} // namespace data

// The frame behind a message: nothing, a plain rectangle or an image. It is drawn round the node's position, and its
// content size is that of the window.
class MessageWindowNode : public cocos2d::Node {
public:
    static MessageWindowNode* create(const data::ObjectCommandMessageShowData* command);
    static MessageWindowNode* create(const data::ObjectCommandScrollMessageShowData* command);

private:
    struct Look {
        enum Type { nothing = -1, plain, image };
        int type;
        int templateId;
        int imageId;
        int transparency; // percent
        cocos2d::Size size;
    };
    static MessageWindowNode* create(const Look& look);
    void drawPlain(const Look& look);
    void drawImage(const Look& look);
};

} // namespace norv
