#include "Lib/display/ImageManager.h"

#include "data/ObjectCommands_show.h"
#include "Lib/display/MovieManager.h"
#include "Lib/display/ShownImage.h"
#include "Lib/object/ObjectWalk.h"

using namespace norv;

namespace {

cocos2d::RefPtr<ImageManager> manager;

} // namespace

ImageManager* ImageManager::getInstance() {
    if (!manager) manager = cocos2d::RefPtr<ImageManager>::adopt(new ImageManager);
    return manager;
}

void ImageManager::purge() { manager = nullptr; }

void ImageManager::update(float dt) { PictureManager::update(dt, MovieManager::getInstance()->checkGameStop()); }

void ImageManager::addImage(Object* object, data::ObjectCommandImageShowData* command) {
    if (command->getImageId() < 0) return;
    ObjectWalk targets;
    addTargets(object, command, targets);
    for (Object* target : targets) add(Image::create(target, command));
}

void ImageManager::removeImage(Object* object) { removeOf(object); }
