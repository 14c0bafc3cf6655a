#pragma once

#include "graph/ScriptProxy.h"

#include <jsapi.h>

namespace cocos2d {

class Node;

// The tie between a node and its script object. The object holds the proxy in a reserved slot and ends it when it is
// collected itself.
//
// A node that the game made doesn't depend on its script object, which lives as long as the node, so that a layer
// always has the same one. A node that a script made lives as long as its script object, and that in turn as long as
// scripts hold the object or anything else, such as a parent, holds the node.
class NodeProxy final : public ScriptProxy {
public:
    enum class MadeBy { Game, Script };
    static JSObject* create(JSContext* context, Node* node, JS::HandleObject prototype, MadeBy maker);
    static Node* nodeOf(JS::HandleValue value); // null when it is no node's object or the node is gone

    static void start(JSContext* context);
    static void stop(JSContext* context); // the end of the context ends the proxies

    JSObject* getObject() const { return mObject; }
    void setUpdateFunction(JS::HandleValue function); // called every frame with the time
    void nodeGone() override;

private:
    NodeProxy(Node* node, JSObject* object, MadeBy maker);
    ~NodeProxy();
    void callUpdateFunction(float dt);
    static void trace(JSTracer* tracer, void*);
    static void finalize(JS::GCContext*, JSObject* object);
    static const JSClass* getClass();

    Node* mNode;
    JS::Heap<JSObject*> mObject;
    const MadeBy mMaker;
    size_t mIndex; // among all proxies
};

} // namespace cocos2d
