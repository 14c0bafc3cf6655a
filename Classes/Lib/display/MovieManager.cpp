#include "Lib/display/MovieManager.h"

#include "data/ObjectCommands_show.h"
#include "Lib/display/ImageManager.h"
#include "Lib/display/Movie.h"
#include "Lib/object/ObjectWalk.h"

using namespace norv;

namespace {

cocos2d::RefPtr<MovieManager> manager;

} // namespace

MovieManager* MovieManager::getInstance() {
    if (!manager) manager = cocos2d::RefPtr<MovieManager>::adopt(new MovieManager);
    return manager;
}

void MovieManager::purge() { manager = nullptr; }

void MovieManager::update(float dt) { PictureManager::update(dt, ImageManager::getInstance()->checkGameStop()); }

void MovieManager::addMovie(Object* object, data::ObjectCommandMovieShowData* command) {
    if (command->getMovieId() < 0) return;
    ObjectWalk targets;
    addTargets(object, command, targets);
    for (Object* target : targets) add(Movie::create(target, command));
}

void MovieManager::removeMovie(Object* object) { removeOf(object); }
