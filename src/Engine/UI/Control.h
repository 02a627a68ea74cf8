#pragma once
// Base class of all interface components. A control has a rectangle; it may draw, change how its children are drawn,
// and request a size from the layout.

#include "Engine/UI/DrawList.h"
#include "Engine/UI/RectTransform.h"

namespace Engine {

class Text;

// Drawing state that a control inherits from its parents.
struct DrawState {
    Placement Place; // from the rectangle's local space to pixels
    Rect Area;       // in local space
    Rect Clip;       // in pixels
    float Alpha = 1;
    Color Tint; // multiplies the colours of the control and its children, as for a pressed button
    bool GrayScale = false;
    bool Interactable = true, BlocksTouches = true;
    std::vector<Ref<Text>>* NewTexts = nullptr; // collects texts whose characters were laid out anew

    bool IsVisible(const Rect& area) const; // false if the area is completely clipped
};

// Requested size along one axis. Negative: not specified.
struct SizeWish {
    float Min = -1, Preferred = -1, Flexible = -1;
};

class Control : public Component {
public:
    ~Control() override;
    RectTransform& Transform() const;

    virtual void Frame(DrawState&) {}                  // changes the state for this control and its children
    virtual void Draw(DrawList&, const DrawState&) {}  // called from back to front
    virtual bool LiesBehind() const { return false; }  // other controls of the same object are drawn over it
    virtual bool IsTouchable() const { return false; } // touches on its rectangle end here
    virtual SizeWish Wish(int /*axis: 0 width, 1 height*/) { return {}; }
    virtual bool IgnoresLayout() const { return false; } // layout groups don't move its object
    virtual int WishPriority() const { return 0; }       // the request with the highest priority counts

    void OnAdded() override;

private:
    Ref<RectTransform> transform;
};

// Base class of controls that draw in one colour.
class Graphic : public Control {
public:
    Engine::Color Color;
    bool Touchable = true; // if false, touches reach what lies behind
    REFLECT(Graphic, Color, Touchable)

    bool IsTouchable() const override { return Touchable; }
};

} // namespace Engine
