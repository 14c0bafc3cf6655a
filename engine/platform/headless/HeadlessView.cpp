#include "base/Numbers.h"
#include "platform/Views.h"

namespace cocos2d {

namespace {

class HeadlessView final : public IMGUIGLViewImpl {
public:
    void setFrameSize(float width, float height, float zoom) override {
        mZoom = zoom;
        takeWindowSize(truncateToInt(width * zoom), truncateToInt(height * zoom));
    }
    void setCursorVisible(bool visible) override {}
    void setIcon(const Image& image) override {}
    void pollEvents() override {}
    void swapBuffers(float turnSeconds) override {}
    bool windowShouldClose() const override { return false; }
    void setFullScreen(bool full, int width, int height) override { mFull = full; }
    bool isFullScreen() const override { return mFull; }
    GLFWwindow* getWindow() const override { return nullptr; }

private:
    bool mFull = false;
};

} // namespace

IMGUIGLViewImpl* createHeadlessView(const Size& frameSize, float zoom) {
    auto* view = new HeadlessView;
    view->setFrameSize(frameSize.width, frameSize.height, zoom);
    return autoreleaseIf(true, view);
}

} // namespace cocos2d
