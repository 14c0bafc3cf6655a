#include "plugins/Shape.h"

#include "Lib/geometry/PolygonShape.h"

using namespace cocos2d;

namespace norv {

namespace {
constexpr unsigned int roundVertices = 32; // of circles and ellipses
} // namespace

RefPtr<Shape> Shape::create(Type type, const Numbers& numbers) {
    switch (type) {
    case Type::None:
        break;
    case Type::Rectangle:
        return RefPtr<Shape>::adopt(new Rectangle(numbers));
    case Type::Circle:
        return RefPtr<Shape>::adopt(new Circle(numbers));
    case Type::Ellipse:
        return RefPtr<Shape>::adopt(new Ellipse(numbers));
    }
    return nullptr;
}

RefPtr<Shape> Shape::createWithRectangle(float x, float y, float width, float height, float degrees) {
    return create(Type::Rectangle, {x, y, width, height, degrees});
}

RefPtr<Shape> Shape::createWithCircle(float x, float y, float radius) { return create(Type::Circle, {x, y, radius}); }

RefPtr<Shape> Shape::createWithEllipse(float x, float y, float radiusX, float radiusY, float radians) {
    return create(Type::Ellipse, {x, y, radiusX, radiusY, radians});
}

Rect Shape::getRect() const { return getPolygonShape()->getRect(); }

PolygonShape* Rectangle::getPolygonShape() const {
    return PolygonShape::createRectangle(getRectangle(), getNumbers()[4]);
}

Rect Circle::getRect() const {
    const auto& [x, y, radius, unused1, unused2] = getNumbers();
    return {x - radius, y - radius, 2 * radius, 2 * radius};
}

PolygonShape* Circle::getPolygonShape() const {
    return PolygonShape::createCircle({getNumbers()[0], getNumbers()[1]}, getNumbers()[2], roundVertices);
}

PolygonShape* Ellipse::getPolygonShape() const {
    const auto& [x, y, radiusX, radiusY, radians] = getNumbers();
    return PolygonShape::createEllipse({x, y}, radiusX, radiusY, radians, roundVertices);
}

} // namespace norv
