#include "Lib/effects/ScreenEffectTarget.h"

#include "base/Director.h"
#include "data/ProjectData.h"
#include "Lib/animation/TextureFile.h"
#include "Lib/effects/RenderTextureCtrl.h"
#include "Lib/values/ValueTimers.h"
#include "manager/GameManager.h"
#include "render/Sprite.h"

#include <algorithm>

using namespace cocos2d;

namespace norv {

// They stand in the middle of the screen, whatever the camera shows.
class ScreenEffectTarget::SceneSprites : public Node {
public:
    static constexpr int localZ = 2000; // before everything on the target

    void show(int imageId, float alpha, float seconds) {
        auto entry = std::find_if(mEntries.begin(), mEntries.end(),
                                  [=](const Entry& entry) { return entry.imageId == imageId; });
        if (entry == mEntries.end()) {
            Texture2D* texture = getImageTexture(imageId);
            if (!texture) return;
            entry = mEntries.insert(entry, {imageId, Sprite::createWithTexture(texture), TimerFloat::create(0)});
            const Size screen = GameManager::getInstance()->getProjectData()->getScreenSize();
            entry->sprite->setPosition(screen.width / 2, screen.height / 2);
            addChild(entry->sprite);
        }
        entry->removing = false;
        entry->fade(std::clamp(alpha, 0.0f, 255.0f), seconds);
    }
    void removeAll(float seconds) {
        for (Entry& entry : mEntries) {
            entry.removing = true;
            entry.fade(0, seconds);
        }
        dropFaded();
    }
    void update(float dt) override {
        for (Entry& entry : mEntries) {
            entry.opacity->update(dt);
            entry.apply();
        }
        dropFaded();
    }
    void visit(Renderer* renderer, const Mat4&, uint32_t flags) override {
        Node::visit(renderer, Mat4::IDENTITY, flags);
    }

private:
    struct Entry {
        int imageId;
        RefPtr<Sprite> sprite;
        RefPtr<TimerFloat> opacity;
        bool removing = false;

        void fade(float alpha, float seconds) {
            opacity->setValue(alpha, seconds);
            if (seconds > 0) return;
            opacity->end();
            opacity->update(0);
            apply();
        }
        void apply() { sprite->setOpacity(static_cast<uint8_t>(opacity->getValue())); }
    };
    void dropFaded() {
        std::erase_if(mEntries, [this](const Entry& entry) {
            if (!entry.removing || entry.opacity->getValue() > 0) return false;
            removeChild(entry.sprite);
            return true;
        });
    }
    std::vector<Entry> mEntries;
};

ScreenEffectTarget::ScreenEffectTarget(Node* node) : mNode(node) {}
ScreenEffectTarget::~ScreenEffectTarget() = default;

RefPtr<RenderTextureCtrl> ScreenEffectTarget::createChain() {
    const data::ProjectData* project = GameManager::getInstance()->getProjectData();
    return RefPtr<RenderTextureCtrl>(
        RenderTextureCtrl::create(project->getScreenWidth(), project->getScreenHeight(), true));
}

RenderTextureCtrl* ScreenEffectTarget::createObjectCommandRenderTexture() {
    if (!mRenderTexture) mRenderTexture = createChain();
    return mRenderTexture;
}

Shader* ScreenEffectTarget::setShader(Shader::ShaderKind kind, float value, float seconds) {
    return createObjectCommandRenderTexture()->addShader(kind, value, seconds);
}

Shader* ScreenEffectTarget::getShader(Shader::ShaderKind kind) const {
    return mRenderTexture ? mRenderTexture->getShader(kind) : nullptr;
}

void ScreenEffectTarget::removeShader(Shader::ShaderKind kind, float seconds) {
    if (mRenderTexture) mRenderTexture->removeShader(kind, seconds);
}

void ScreenEffectTarget::createSceneSprite(int imageId, float alpha, float seconds) {
    if (!mSceneSprites) {
        mSceneSprites = RefPtr<SceneSprites>::adopt(new SceneSprites);
        mNode->addChild(mSceneSprites, SceneSprites::localZ);
    }
    mSceneSprites->show(imageId, alpha, seconds);
}

void ScreenEffectTarget::removeSceneSprite(float seconds) {
    if (mSceneSprites) mSceneSprites->removeAll(seconds);
}

void ScreenEffectTarget::visitSceneSprites(Renderer* renderer) const {
    if (mSceneSprites) mSceneSprites->visit(renderer, Mat4::IDENTITY, 0);
}

void ScreenEffectTarget::updateEffects(float dt) {
    if (mRenderTexture) mRenderTexture->update(dt);
    if (mSceneSprites) mSceneSprites->update(dt);
}

} // namespace norv
