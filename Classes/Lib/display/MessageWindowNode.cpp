#include "Lib/display/MessageWindowNode.h"

#include "data/ObjectCommands_show.h"
#include "Lib/effects/TextureFile.h"
#include "render/DrawNode.h"
#include "render/Sprite.h"

#include <algorithm>

using namespace cocos2d;

namespace norv {

MessageWindowNode* MessageWindowNode::create(const data::ObjectCommandMessageShowData* command) {
    return create({command->getWindowType(),
                   command->getTemplateId(),
                   command->getImageId(),
                   command->getWindowTransparency(),
                   {static_cast<float>(command->getWindowWidth()), static_cast<float>(command->getWindowHeight())}});
}

MessageWindowNode* MessageWindowNode::create(const data::ObjectCommandScrollMessageShowData* command) {
    return create(
        {command->getBackgroundType(),
         command->getTemplateId(),
         command->getImageId(),
         command->getBackgroundTransparency(),
         {static_cast<float>(command->getBackgroundWidth()), static_cast<float>(command->getBackgroundHeight())}});
}

MessageWindowNode* MessageWindowNode::create(const Look& look) {
    auto* node = new MessageWindowNode;
    node->setCascadeOpacityEnabled(true);
    if (look.type == Look::plain) node->drawPlain(look);
    if (look.type == Look::image) node->drawImage(look);
    if (look.type >= Look::nothing && look.type <= Look::image) node->setContentSize(look.size);
    return autoreleaseIf(true, node);
}

void MessageWindowNode::drawPlain(const Look& look) {
    enum { blackWithBorder, black };
    const float alpha = static_cast<float>(100 - std::clamp(look.transparency, 0, 100)) / 100;
    const float grey = look.templateId == blackWithBorder || look.templateId == black ? 0 : 1;
    const Vec2 corner(look.size.width / 2, look.size.height / 2);
    DrawNode* shape = DrawNode::create(2);
    shape->drawSolidRect(-corner, corner, {grey, grey, grey, alpha});
    if (look.templateId == blackWithBorder) shape->drawRect(-corner, corner, {1, 1, 1, alpha});
    addChild(shape);
}

void MessageWindowNode::drawImage(const Look& look) {
    Texture2D* texture = look.imageId < 0 ? nullptr : getImageTexture(look.imageId);
    if (!texture) return;
    Sprite* sprite = Sprite::createWithTexture(texture);
    sprite->setContentSize(look.size);
    sprite->setOpacity(static_cast<uint8_t>((100 - std::clamp(look.transparency, 0, 100)) * 255 / 100));
    addChild(sprite);
}

} // namespace norv
