#pragma once

#include "data/RecordFields.h"
#include "plugins/Shape.h"

namespace norv {

// A collision area of one animation frame, as written in a document: {"type": "circle", "x": 5, "y": 6, "width": 3}.
class Collision : public cocos2d::Ref {
    NORV_FIELD(bool, Ignored, false)
    NORV_FIELD(bool, SamePrevFrame, false) // the area of the frame before stays valid
    NORV_FIELD(Shape::Type, Type, Shape::Type::None)

public:
    static Collision* create(const data::json::Value& json); // a rectangle unless the type says otherwise
    virtual bool init(const data::json::Value& json);

    // The figure of an area, or null when the area has none of its own in this frame.
    static cocos2d::RefPtr<Shape> getShape(const Collision* area);

    // The figure between the areas of two frames, at `elapsed` of `duration`. getReLinear goes from the second to the
    // first. When the second frame has no area of its own, the first one's figure stays. Null for areas of different
    // kinds.
    static cocos2d::RefPtr<Shape> getLinear(const Collision* first, const Collision* second, float duration,
                                            float elapsed);
    static cocos2d::RefPtr<Shape> getReLinear(const Collision* first, const Collision* second, float duration,
                                              float elapsed);

protected:
    static Shape::Type getType(const data::json::Value& json);
    virtual Shape* getFigure() const { return nullptr; }

private:
    bool hasOwnFigure() const { return !mIgnored && !mSamePrevFrame; }
    static Shape* figureOf(const Collision* area); // null unless the figure has the area's type
};

// A rectangle in percent of the frame's size.
class CollisionRect : public Collision {
public:
    static CollisionRect* create(const data::json::Value& json);
    bool init(const data::json::Value& json) override;
    cocos2d::Rect getRect() const { return mRect; }
    void setRect(const cocos2d::Rect& rect) { mRect = rect; }
    cocos2d::Rect GetCollisionRect(cocos2d::Size frame) const;

private:
    cocos2d::Rect mRect;
};

class CollisionRectangle : public Collision {
    NORV_REF(Rectangle, Rectangle)
    NORV_REF(Shape, Shape)

public:
    static CollisionRectangle* create(const data::json::Value& json);
    bool init(const data::json::Value& json) override;
    using Collision::getShape;
    cocos2d::Rect getRect() const { return mRectangle->getRect(); }
    cocos2d::Rect getRect(cocos2d::Size frame) const; // the numbers are percent of the frame's size

protected:
    norv::Shape* getFigure() const override { return mRectangle; }
};

class CollisionCircle : public Collision {
    NORV_REF(Circle, Circle)

public:
    static CollisionCircle* create(const data::json::Value& json);
    bool init(const data::json::Value& json) override;
    cocos2d::Rect getRect() const { return mCircle->getRect(); }

protected:
    Shape* getFigure() const override { return mCircle; }
};

class CollisionEllipse : public Collision {
    NORV_REF(Ellipse, Ellipse)

public:
    static CollisionEllipse* create(const data::json::Value& json);
    bool init(const data::json::Value& json) override;
    cocos2d::Rect getRect() const { return mEllipse->getRect(); }

protected:
    Shape* getFigure() const override { return mEllipse; }
};

} // namespace norv
