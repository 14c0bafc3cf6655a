#pragma once

#include "base/Rect.h"
#include "base/Ref.h"

#include <array>

namespace norv {

class PolygonShape;

// A simple figure: its type and up to five numbers. Two figures of the same type can be blended number by number.
class Shape : public cocos2d::Ref {
public:
    enum class Type { None, Rectangle, Circle, Ellipse };
    using Numbers = std::array<float, 5>;

    static cocos2d::RefPtr<Shape> createWithRectangle(float x, float y, float width, float height, float degrees);
    static cocos2d::RefPtr<Shape> createWithCircle(float x, float y, float radius);
    static cocos2d::RefPtr<Shape> createWithEllipse(float x, float y, float radiusX, float radiusY, float radians);
    static cocos2d::RefPtr<Shape> create(Type type, const Numbers& numbers); // null for Type::None

    virtual cocos2d::Rect getRect() const; // the bounding rectangle of the turned figure
    virtual PolygonShape* getPolygonShape() const = 0;
    Type getType() const { return mType; }
    void setType(Type type) { mType = type; }
    const Numbers& getNumbers() const { return mNumbers; }

protected:
    Shape(Type type, const Numbers& numbers) : mType(type), mNumbers(numbers) {}

private:
    Type mType;
    const Numbers mNumbers;
};

// Origin, size, and an angle in degrees about the centre.
class Rectangle : public Shape {
public:
    explicit Rectangle(const Numbers& numbers = {}) : Shape(Type::Rectangle, numbers) {}
    Rectangle(const cocos2d::Rect& rect, float degrees)
        : Rectangle({rect.origin.x, rect.origin.y, rect.size.width, rect.size.height, degrees}) {}
    cocos2d::Rect getRectangle() const { // before turning
        return {getNumbers()[0], getNumbers()[1], getNumbers()[2], getNumbers()[3]};
    }
    PolygonShape* getPolygonShape() const override;
};

// Centre and radius.
class Circle : public Shape {
public:
    explicit Circle(const Numbers& numbers = {}) : Shape(Type::Circle, numbers) {}
    Circle(cocos2d::Vec2 center, float radius) : Circle({center.x, center.y, radius}) {}
    cocos2d::Rect getRect() const override;
    PolygonShape* getPolygonShape() const override;
};

// Centre, two radii, and an angle in radians.
class Ellipse : public Shape {
public:
    explicit Ellipse(const Numbers& numbers = {}) : Shape(Type::Ellipse, numbers) {}
    Ellipse(cocos2d::Vec2 center, cocos2d::Vec2 radii, float radians)
        : Ellipse({center.x, center.y, radii.x, radii.y, radians}) {}
    PolygonShape* getPolygonShape() const override;
};

} // namespace norv
