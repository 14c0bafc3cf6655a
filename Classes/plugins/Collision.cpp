#include "plugins/Collision.h"

#include "data/Json.h"

#include <algorithm>
#include <iterator>

using namespace cocos2d;

namespace norv {

namespace json = data::json;

namespace {

float number(const json::Value& area, const char* key) { return static_cast<float>(json::getInt(area, key)); }

Rect inPercentOf(Size frame, const Rect& rect) {
    const Size size(frame.width * (rect.size.width * 0.01f), frame.height * (rect.size.height * 0.01f));
    const float y = size.height - frame.height + frame.height * (rect.origin.y * 0.01f);
    return {{frame.width * (rect.origin.x * 0.01f), y}, size};
}

// The share of `to` is elapsed / duration.
RefPtr<Shape> blend(const Shape* from, const Shape* to, float duration, float elapsed) {
    Shape::Numbers numbers;
    for (size_t i = 0; i < numbers.size(); ++i) {
        const float p = from->getNumbers()[i], q = to->getNumbers()[i];
        numbers[i] = p == q ? q : ((duration - elapsed) * p + q * elapsed) / duration;
    }
    return Shape::create(from->getType(), numbers);
}

} // namespace

// --- Collision ---

Collision* Collision::create(const json::Value& json) {
    switch (getType(json)) {
    case Shape::Type::Circle:
        return CollisionCircle::create(json);
    case Shape::Type::Ellipse:
        return CollisionEllipse::create(json);
    case Shape::Type::None:
    case Shape::Type::Rectangle:
        break;
    }
    return CollisionRectangle::create(json);
}

Shape::Type Collision::getType(const json::Value& json) {
    static const std::string_view names[] = {"none", "rect", "circle", "ellipse"};
    const std::string& name = json::getString(json, "type")->getValue();
    const auto found = std::find(std::begin(names), std::end(names), name);
    return found == std::end(names) ? Shape::Type::None : static_cast<Shape::Type>(found - names);
}

bool Collision::init(const json::Value& json) {
    mIgnored = json::getBool(json, "ignored");
    mSamePrevFrame = json::getBool(json, "samePrevFrame");
    mType = json::has(json, "type") ? getType(json) : Shape::Type::Rectangle;
    return true;
}

Shape* Collision::figureOf(const Collision* area) {
    Shape* figure = area->getFigure();
    return figure && figure->getType() == area->mType ? figure : nullptr;
}

RefPtr<Shape> Collision::getShape(const Collision* area) {
    const Shape* figure = figureOf(area);
    return figure && area->hasOwnFigure() ? Shape::create(figure->getType(), figure->getNumbers()) : nullptr;
}

RefPtr<Shape> Collision::getLinear(const Collision* first, const Collision* second, float duration, float elapsed) {
    RefPtr<Shape> from = getShape(first);
    if (!from || !second->hasOwnFigure()) return from;
    const RefPtr<Shape> to = getShape(second);
    if (!to || to->getType() != from->getType()) return nullptr;
    return duration == 0 ? to : blend(from, to, duration, elapsed);
}

RefPtr<Shape> Collision::getReLinear(const Collision* first, const Collision* second, float duration, float elapsed) {
    return getLinear(first, second, duration, duration - elapsed);
}

// --- the kinds ---

CollisionRect* CollisionRect::create(const json::Value& json) { return data::createRecord<CollisionRect>(json); }

bool CollisionRect::init(const json::Value& json) {
    if (!Collision::init(json)) return false;
    for (const char* key : {"x", "y", "width", "height"}) {
        if (!json::has(json, key)) return true;
    }
    mRect = {number(json, "x"), number(json, "y"), number(json, "width"), number(json, "height")};
    return true;
}

Rect CollisionRect::GetCollisionRect(Size frame) const { return inPercentOf(frame, mRect); }

CollisionRectangle* CollisionRectangle::create(const json::Value& json) {
    return data::createRecord<CollisionRectangle>(json);
}

bool CollisionRectangle::init(const json::Value& json) {
    const Rect rect(number(json, "x"), number(json, "y"), number(json, "width"), number(json, "height"));
    mRectangle = RefPtr<Rectangle>::adopt(new Rectangle(rect, 0));
    return Collision::init(json);
}

Rect CollisionRectangle::getRect(Size frame) const { return inPercentOf(frame, mRectangle->getRectangle()); }

CollisionCircle* CollisionCircle::create(const json::Value& json) { return data::createRecord<CollisionCircle>(json); }

// When one number of a pair is missing, both count as missing.
bool CollisionCircle::init(const json::Value& json) {
    const bool placed = json::has(json, "x") && json::has(json, "y");
    const Vec2 center = placed ? Vec2(number(json, "x"), number(json, "y")) : Vec2();
    mCircle = RefPtr<Circle>::adopt(new Circle(center, number(json, "width")));
    return Collision::init(json);
}

CollisionEllipse* CollisionEllipse::create(const json::Value& json) {
    return data::createRecord<CollisionEllipse>(json);
}

bool CollisionEllipse::init(const json::Value& json) {
    const bool placed = json::has(json, "x") && json::has(json, "y");
    const bool sized = json::has(json, "width") && json::has(json, "height");
    const Vec2 center = placed ? Vec2(number(json, "x"), number(json, "y")) : Vec2();
    const Vec2 radii = sized ? Vec2(number(json, "width"), number(json, "height")) : Vec2();
    mEllipse = RefPtr<Ellipse>::adopt(new Ellipse(center, radii, 0));
    return Collision::init(json);
}

} // namespace norv
