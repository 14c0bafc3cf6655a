#include "external/spriteanimation/SSPlayerControl.h"

using namespace cocos2d;

namespace ss {

SSPlayerControl::SSPlayerControl() {
    PartPainter::getCollector(); // compiles the programs now instead of in the middle of a fight
    mCommand.func = [this] {
        PartPainter& painter = PartPainter::getCollector();
        mPlayer.draw(painter, mCommand.getTransform(), getDisplayedOpacity());
        painter.draw();
    };
}

Rect SSPlayerControl::getDrawnArea() const {
    PartPainter& painter = PartPainter::getCollector();
    mPlayer.draw(painter, Mat4::translation(mRootPosition.x, mRootPosition.y), 255);
    return painter.measure();
}

void SSPlayerControl::draw(Renderer* renderer, const Mat4& transform, uint32_t flags) {
    const Mat4 root = transform * Mat4::translation(mRootPosition.x, mRootPosition.y);
    if (mPlayer.isPlain()) {
        PartPainter painter(renderer, getGlobalZOrder());
        mPlayer.draw(painter, root, getDisplayedOpacity());
    } else {
        mCommand.init(getGlobalZOrder(), root, flags);
        renderer->addCommand(&mCommand);
    }
}

} // namespace ss
