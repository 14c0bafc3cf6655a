#include "physics/PhysicsBody.h"

#include "graph/Node.h"
#include "physics/Chipmunk.h"
#include "physics/PhysicsJoint.h"
#include "physics/PhysicsWorld.h"

#include <algorithm>
#include <cassert>
#include <utility>

namespace cocos2d {

using namespace physics;

namespace {

// Scene units and radians a second. Springs and bouncy materials of games can push bodies to ever greater speeds, until
// the numbers overflow.
constexpr double greatestSpeed = 1e6;
constexpr double greatestSpin = 1e4;

void updatePosition(cpBody* body, cpFloat dt) {
    cpVect velocity = cpBodyGetVelocity(body);
    double spin = cpBodyGetAngularVelocity(body);
    if (!(cpvlengthsq(velocity) < greatestSpeed * greatestSpeed) || !(std::abs(spin) < greatestSpin)) {
        bool finite = std::isfinite(cpvlengthsq(velocity)) && std::isfinite(spin);
        cpBodySetVelocity(body, finite ? cpvclamp(velocity, greatestSpeed) : cpvzero);
        cpBodySetAngularVelocity(body, finite ? std::clamp(spin, -greatestSpin, greatestSpin) : 0);
    }
    cpBodyUpdatePosition(body, dt);
}

// The way from a node's position to its centre, where the body stands.
cpVect centreOffset(const Node& node) {
    const Vec2& anchor = node.getAnchorPoint();
    const Size& size = node.getContentSize();
    return cpv((0.5 - anchor.x) * size.width, (0.5 - anchor.y) * size.height);
}

constexpr double radiansPerDegree = CP_PI / 180;

} // namespace

PhysicsBody* PhysicsBody::create() { return autoreleaseIf(true, new PhysicsBody); }

PhysicsBody::PhysicsBody() : mBody(cpBodyNew(smallestMass, smallestMass)) {
    cpBodySetUserData(mBody, this);
    // A step of the world moves all bodies on, finds what they touch, changes their speeds and solves the contacts.
    cpBodySetPositionUpdateFunc(mBody, [](cpBody* body, cpFloat dt) {
        updatePosition(body, dt);
        static_cast<PhysicsBody*>(cpBodyGetUserData(body))->limitMass();
    });
    cpBodySetVelocityUpdateFunc(mBody, [](cpBody* body, cpVect gravity, cpFloat damping, cpFloat dt) {
        auto* own = static_cast<PhysicsBody*>(cpBodyGetUserData(body));
        cpBodyUpdateVelocity(body, own->mGravityEnabled ? gravity : cpvzero, damping, dt);
        own->weakenHolds();
        own->stopPressing();
        own->passOnPush();
        own->mRise = std::abs(cpvdot(cpBodyGetVelocity(body), toVect(own->getUp())));
    });
}

PhysicsBody::~PhysicsBody() {
    for (PhysicsShape* shape : mShapes) shape->mBody = nullptr;
    PhysicsWorld::stopWaiting(this);
    cpBodyFree(mBody);
}

void PhysicsBody::addShape(PhysicsShape* shape) {
    if (!shape) return;
    assert(!shape->mBody);
    shape->mBody = this;
    cpShapeSetBody(shape->mShape, mBody);
    mShapes.push_back(shape);
    updateFilters();
    updateMass();
    changed();
}

void PhysicsBody::removeAllShapes() {
    for (RefPtr<PhysicsShape>& shape : mShapes) {
        if (cpShapeGetSpace(shape->mShape)) {
            mRemovedShapes.push_back(std::move(shape));
        } else {
            shape->mBody = nullptr;
        }
    }
    mShapes.clear();
    updateMass();
    changed();
}

void PhysicsBody::setDynamic(bool dynamic) {
    mDynamic = dynamic;
    changed();
}

void PhysicsBody::setRotationEnabled(bool enabled) {
    mRotationEnabled = enabled;
    if (!enabled) cpBodySetAngularVelocity(mBody, 0);
    updateMass();
}

void PhysicsBody::setEnabled(bool enabled) {
    mEnabled = enabled;
    changed();
}

void PhysicsBody::setCategoryBitmask(int mask) {
    mCategoryBitmask = mask;
    updateFilters();
}

void PhysicsBody::setCollisionBitmask(int mask) {
    mCollisionBitmask = mask;
    updateFilters();
}

void PhysicsBody::updateFilters() {
    cpShapeFilter filter = cpShapeFilterNew(CP_NO_GROUP, mCategoryBitmask, mCollisionBitmask);
    for (PhysicsShape* shape : mShapes) cpShapeSetFilter(shape->mShape, filter);
}

void PhysicsBody::setMass(float mass) {
    if (!isFinite("mass of a body", mass)) return;
    mMass = mass;
    updateMass();
}

void PhysicsBody::unsetMass() {
    mMass.reset();
    updateMass();
}

float PhysicsBody::getMass() const {
    double mass = mMass.value_or(0);
    if (!mMass) {
        for (PhysicsShape* shape : mShapes) mass += shape->mMaterial.density * shape->mArea;
    }
    return static_cast<float>(std::clamp<double>(mass, smallestMass, PHYSICS_INFINITY));
}

void PhysicsBody::setMoment(float moment) {
    if (!isFinite("moment of a body", moment)) return;
    mMoment = moment;
    updateMass();
}

float PhysicsBody::getMoment() const {
    if (!mRotationEnabled) return PHYSICS_INFINITY;
    double moment = mMoment.value_or(0);
    if (!mMoment) { // the mass is spread evenly over the shapes
        double area = 0;
        for (PhysicsShape* shape : mShapes) {
            area += shape->mArea;
            moment += shape->mArea * shape->mMomentOfUnitMass;
        }
        if (area > 0) moment *= getMass() / area;
    }
    return static_cast<float>(std::clamp<double>(moment, smallestMass, PHYSICS_INFINITY));
}

void PhysicsBody::updateMass() {
    if (cpBodyGetType(mBody) != CP_BODY_TYPE_DYNAMIC) return;
    weigh(getMass());
    cpBodySetMoment(mBody, mRotationEnabled ? getMoment() : INFINITY);
}

void PhysicsBody::weigh(double mass) {
    if (mass < cpBodyGetMass(mBody)) mMassLeft *= mass / cpBodyGetMass(mBody);
    cpBodySetMass(mBody, mass);
}

// Joints and contacts begin a step with the impulses of the last one. What held the body then would fling it away when
// it has become lighter.
void PhysicsBody::weakenHolds() {
    if (mMassLeft == 1 && !mDriven) return;
    for (PhysicsJoint* joint : mJoints) joint->weaken(mMassLeft);
    const auto weaken = [](cpBody*, cpArbiter* arbiter, void* massLeft) {
        // A contact that begins anew still has the impulse of its last step, when the body may have been far heavier.
        const double share = cpArbiterIsFirstContact(arbiter) ? 0 : *static_cast<double*>(massLeft);
        for (int i = 0; i < arbiter->count; ++i) {
            arbiter->contacts[i].jnAcc *= share;
            arbiter->contacts[i].jtAcc *= share;
        }
    };
    cpBodyEachArbiter(mBody, weaken, &mMassLeft);
    mMassLeft = 1;
}

void PhysicsBody::accelerate(const Vec2& change) {
    if (mDriven) {
        mDrivenChange += change;
    } else {
        setVelocity(getVelocity() + change);
    }
}

void PhysicsBody::setVelocity(const Vec2& velocity) {
    if (mDynamic && isFinite("velocity of a body", velocity.x, velocity.y)) cpBodySetVelocity(mBody, toVect(velocity));
}

Vec2 PhysicsBody::getVelocity() const { return toVec2(cpBodyGetVelocity(mBody)); }

void PhysicsBody::setAngularVelocity(float velocity) {
    if (mDynamic && isFinite("angular velocity of a body", velocity)) cpBodySetAngularVelocity(mBody, velocity);
}

float PhysicsBody::getAngularVelocity() const { return static_cast<float>(cpBodyGetAngularVelocity(mBody)); }

void PhysicsBody::applyImpulse(const Vec2& impulse, const Vec2& offset) {
    if (!mDynamic || !isFinite("impulse on a body", impulse.x, impulse.y, offset.x, offset.y)) return;
    cpBodyApplyImpulseAtWorldPoint(mBody, toVect(impulse), cpvadd(cpBodyGetPosition(mBody), toVect(offset)));
}

void PhysicsBody::getTouches(std::vector<Touch>& touches) const {
    const auto add = [](cpBody* body, cpArbiter* arbiter, void* list) {
        cpBody *own, *other;
        cpArbiterGetBodies(arbiter, &own, &other);
        if (own != body) std::swap(own, other);
        double depth = 0;
        for (int i = 0; i < cpArbiterGetCount(arbiter); ++i) depth = std::max(depth, -cpArbiterGetDepth(arbiter, i));
        static_cast<std::vector<Touch>*>(list)->push_back({static_cast<PhysicsBody*>(cpBodyGetUserData(other)),
                                                           toVec2(cpArbiterGetNormal(arbiter)),
                                                           static_cast<float>(depth)});
    };
    if (mSpace) cpBodyEachArbiter(mBody, add, &touches);
}

bool PhysicsBody::canGiveWay(const Vec2& direction) const {
    constexpr float ahead = 0.5f;     // for normals and pins that lead about that way
    constexpr float near = 1;         // to the centre: such a pin holds in all directions
    constexpr double heavier = 10000; // times the mass of others: they don't move the body
    struct Link {
        const PhysicsBody* body;
        bool isPinned; // to the one before instead of touched by it
    };
    static std::vector<Link> row;
    static std::vector<Touch> touches;
    const auto add = [](const PhysicsBody* body, bool isPinned) {
        const auto isSame = [body](const Link& link) { return link.body == body; };
        if (std::none_of(row.begin(), row.end(), isSame)) row.push_back({body, isPinned});
    };
    row.assign(1, {this, false});
    for (size_t i = 0; i < row.size(); ++i) {
        const auto [body, isPinned] = row[i];
        if (!body->isDynamic() || body->getMass() > getMass() * heavier) return false;
        for (const PhysicsJoint* joint : body->mJoints) {
            const std::optional<Vec2> way = joint->getHeldPoint(body);
            if (!way) continue;
            const PhysicsBody* other = joint->getBodyA() == body ? joint->getBodyB() : joint->getBodyA();
            if (other->isDynamic()) {
                if (way->dot(direction) >= way->length() * ahead - near) add(other, true);
            } else if (!isPinned) { // the planks of a bridge give way though its ends are fixed
                return false;
            }
        }
        touches.clear();
        body->getTouches(touches);
        for (const Touch& touch : touches) {
            if (touch.normal.dot(direction) >= ahead) add(touch.body, false);
        }
    }
    return true;
}

void PhysicsBody::startDriven() {
    if (mDriven) setVelocity(mDrivenVelocity + std::exchange(mDrivenChange, {}));
}

void PhysicsBody::stopPressing() {
    if (!mDriven) return;
    mMostMass = 0;
    const auto look = [](cpBody* body, cpArbiter* arbiter, void* driven) {
        cpBody *own, *other;
        cpArbiterGetBodies(arbiter, &own, &other);
        if (own != body) std::swap(own, other);
        const auto* neighbour = static_cast<const PhysicsBody*>(cpBodyGetUserData(other));
        const cpVect normal = cpArbiterGetNormal(arbiter), velocity = cpBodyGetVelocity(body);
        if (!neighbour->isDynamic() || neighbour->canGiveWay(toVec2(normal))) return;
        cpBodySetVelocity(body, cpvsub(velocity, cpvmult(normal, std::max(cpvdot(velocity, normal), 0.0))));
        // Nor does the driven body push the neighbour out of an overlap: the driven body's program steps back.
        for (int i = 0; i < arbiter->count; ++i) arbiter->contacts[i].bias = 0;
        // A bouncy neighbour would spring to and fro between the driven body and the wall, and the driven body would
        // sink into it each time that it leaves the wall. The impulse with which the wall withstood the heavy body in
        // the last step would fling the neighbour away now that the body is light.
        const auto calm = [](cpBody*, cpArbiter* touched, void*) {
            for (int i = 0; i < touched->count; ++i) {
                touched->contacts[i].bounce = touched->contacts[i].jnAcc = touched->contacts[i].jtAcc = 0;
            }
        };
        cpBodyEachArbiter(other, calm, nullptr);
        static_cast<PhysicsBody*>(driven)->mMostMass += neighbour->getMass();
    };
    cpBodyEachArbiter(mBody, look, this);
}

void PhysicsBody::limitMass() {
    if (mDriven) weigh(mMostMass > 0 ? std::min<double>(getMass(), mMostMass) : getMass());
}

Vec2 PhysicsBody::getUp() const { return -mSpace->getGravity().getNormalized(); }

// The bodies that a driven body pushes push others in turn.
void PhysicsBody::passOnPush() {
    constexpr double lasting = 1.5; // seconds: pushed balls roll apart and meet again
    constexpr float upright = 0.9f; // a body that lies on another is carried, not pushed
    if (mDriven) mPushed = lasting;
    if (mPushed <= 0) return;
    static std::vector<Touch> touches;
    touches.clear();
    getTouches(touches);
    for (const auto& [body, normal, depth] : touches) {
        if (std::abs(normal.dot(getUp())) < upright) body->mPushed = std::max(body->mPushed, mPushed);
    }
}

// Contacts never make a pushed body rise or fall faster. A ball that is pushed under another one would throw it up many
// times as fast as the driven body moves. Overlaps still part, so the ball is lifted, but it keeps no speed from that.
void PhysicsBody::keepDown() {
    if (mPushed <= 0) return;
    mPushed -= cpSpaceGetCurrentTimeStep(mSpace->mSpace);
    const cpVect velocity = cpBodyGetVelocity(mBody), up = toVect(getUp());
    const double rise = cpvdot(velocity, up), kept = std::clamp(rise, -mRise, mRise);
    if (rise == kept || mDriven || !mJoints.empty() || isCarriedUp()) return;
    cpBodySetVelocity(mBody, cpvadd(velocity, cpvmult(up, kept - rise)));
}

// Whether the body lies on a slope, a driven body or a body with joints, such as a seesaw.
bool PhysicsBody::isCarriedUp() const {
    constexpr float beneath = 0.5f, level = 0.99f;
    static std::vector<Touch> touches;
    touches.clear();
    getTouches(touches);
    return std::any_of(touches.begin(), touches.end(), [down = -getUp()](const Touch& touch) {
        const PhysicsBody* body = touch.body;
        const float share = touch.normal.dot(down);
        return share > beneath && (body->isDynamic() ? body->mDriven || !body->mJoints.empty() : share < level);
    });
}

Vec2 PhysicsBody::getPosition() {
    takeNodePlace();
    return toVec2(cpBodyGetPosition(mBody));
}

Vec2 PhysicsBody::convertToWorldSpace(const Vec2& local) {
    takeNodePlace();
    return toVec2(cpBodyLocalToWorld(mBody, toVect(local)));
}

void PhysicsBody::setNode(Node* node) {
    leaveWorld();
    PhysicsWorld::stopWaiting(this);
    mNode = node;
    if (!node) return;
    nodeMoved();
    PhysicsWorld::startWaiting(this);
}

void PhysicsBody::nodeMoved() {
    if (mMovingNode) return;
    mNodeMoved = true;
    changed();
}

void PhysicsBody::leaveWorld() {
    for (PhysicsJoint* joint : mJoints) { // a joint may have joined the world before its body
        if (joint->mWorld) joint->mWorld->removeJoint(joint);
    }
    if (!mWorld) return;
    RefPtr<PhysicsBody> held = this;
    mWorld->removeBody(this);
    if (mNode) PhysicsWorld::startWaiting(this);
}

void PhysicsBody::changed() {
    if (!mWorld || mChanged) return;
    mChanged = true;
    mWorld->mChanged.emplace_back(this);
}

void PhysicsBody::takeNodePlace() {
    if (!mNodeMoved || !mNode) return;
    mNodeMoved = false;
    Vec2 position = mNode->getPosition();
    cpVect centre = cpvadd(toVect(position), centreOffset(*mNode));
    double angle = -mNode->getRotation() * radiansPerDegree;
    if (!isFinite("place of a node", centre.x, centre.y, angle)) return;
    cpBodySetPosition(mBody, centre);
    cpBodySetAngle(mBody, angle);
}

// Into how many steps a time is to be divided, so that the body gets on by no more than half its thickness in one step.
// In a longer step it would pass what it should hit. Only bodies near its way count; debris that has left the scene
// falls ever faster.
double PhysicsBody::countSteps(double dt) const {
    constexpr double edge = 1; // nothing in the body's way is thinner
    const double turn = std::abs(cpBodyGetAngularVelocity(mBody));
    double thickness = INFINITY, reach = 0, sweep = 0; // a disk that only turns stays where it is
    for (const PhysicsShape* shape : mShapes) {
        thickness = std::min(thickness, shape->mHalfThickness + edge);
        reach = std::max(reach, shape->mReach);
        sweep = std::max(sweep, turn * (shape->mReach - shape->mHalfThickness));
    }
    const cpVect velocity = cpBodyGetVelocity(mBody);
    if ((cpvlength(velocity) + sweep) * dt <= thickness) return 1;

    struct Search {
        const cpBody* body;
        cpVect velocity;
        double greatestSpeed;
    } search{mBody, velocity, -sweep}; // nothing there: no step is needed
    const auto look = [](cpShape* shape, void* data) {
        auto& [body, velocity, speed] = *static_cast<Search*>(data);
        const cpBody* other = cpShapeGetBody(shape);
        if (other != body) speed = std::max(speed, cpvdist(velocity, cpBodyGetVelocity(other)));
    };
    const cpVect from = cpBodyGetPosition(mBody), to = cpvadd(from, cpvmult(velocity, dt));
    const cpBB way = cpBBMerge(cpBBNewForCircle(from, reach), cpBBNewForCircle(to, reach));
    cpSpaceBBQuery(mSpace->mSpace, way, cpShapeFilterNew(CP_NO_GROUP, mCategoryBitmask, mCollisionBitmask), look,
                   &search);
    return (search.greatestSpeed + sweep) * dt / thickness;
}

void PhysicsBody::moveNode() {
    if (!mNode || mNodeMoved) return; // a node that a contact handler moved stays there
    Vec2 position = toVec2(cpvsub(cpBodyGetPosition(mBody), centreOffset(*mNode)));
    float rotation = static_cast<float>(-cpBodyGetAngle(mBody) / radiansPerDegree);
    mMovingNode = true;
    if (position != mNode->getPosition()) mNode->setPosition(position);
    if (rotation != mNode->getRotation()) mNode->setRotation(rotation);
    mMovingNode = false;
}

// Brings the library's space in line with the body's present state.
void PhysicsBody::updateSpace() {
    mChanged = false;
    takeNodePlace();
    PhysicsWorld* wanted = mEnabled ? mWorld : nullptr;
    cpBodyType type = mDynamic ? CP_BODY_TYPE_DYNAMIC : CP_BODY_TYPE_STATIC;
    if (mSpace && (mSpace != wanted || type != cpBodyGetType(mBody))) takeOutOfSpace();
    dropRemovedShapes();
    if (!wanted) return;
    if (!mSpace) {
        cpBodySetType(mBody, type);
        updateMass();
        if (mDynamic) cpSpaceAddBody(wanted->mSpace, mBody); // a static body only needs its shapes there
        mSpace = wanted;
    }
    for (PhysicsShape* shape : mShapes) {
        if (!cpShapeGetSpace(shape->mShape)) {
            cpSpaceAddShape(mSpace->mSpace, shape->mShape);
        } else if (!mDynamic) {
            cpSpaceReindexShape(mSpace->mSpace, shape->mShape);
        }
    }
}

// Removing a shape tells the contact handlers that bodies part, and these handlers may change this body in turn. Such
// changes reach the body's lists, but never the space.
void PhysicsBody::dropRemovedShapes() {
    for (size_t i = 0; i < mRemovedShapes.size(); ++i) {
        PhysicsShape* shape = mRemovedShapes[i];
        if (cpShapeGetSpace(shape->mShape)) cpSpaceRemoveShape(mSpace->mSpace, shape->mShape);
        shape->mBody = nullptr;
    }
    mRemovedShapes.clear();
}

void PhysicsBody::takeOutOfSpace() {
    for (PhysicsJoint* joint : mJoints) joint->takeOutOfSpace();
    auto remove = [](cpBody*, cpShape* shape, void* space) { cpSpaceRemoveShape(static_cast<cpSpace*>(space), shape); };
    cpBodyEachShape(mBody, remove, mSpace->mSpace);
    if (cpBodyGetType(mBody) == CP_BODY_TYPE_DYNAMIC) cpSpaceRemoveBody(mSpace->mSpace, mBody);
    mSpace = nullptr;
}

} // namespace cocos2d
