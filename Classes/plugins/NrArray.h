#pragma once

#include "base/Ref.h"

#include <vector>

namespace norv {

// A list of objects that it doesn't retain, for use within a frame. Callers work directly on the elements.
class NrArray : public cocos2d::Ref, public cocos2d::Clonable {
public:
    static NrArray* create() { return static_cast<NrArray*>((new NrArray)->autorelease()); }

    // The copy holds clones of the elements, which live until the end of the frame. Elements that can't be cloned are
    // left out.
    NrArray* clone() const override {
        NrArray* copy = create();
        for (const cocos2d::Ref* element : elements) {
            const auto* clonable = dynamic_cast<const cocos2d::Clonable*>(element);
            auto* cloned = clonable ? dynamic_cast<cocos2d::Ref*>(clonable->clone()) : nullptr;
            if (cloned) copy->elements.push_back(cloned);
        }
        return copy;
    }

    std::vector<cocos2d::Ref*> elements;
};

} // namespace norv
