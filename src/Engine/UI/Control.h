#pragma once
// What every part of the interface has in common: it lives on a rectangle, may draw, may frame what lies below it, and
// may wish for a size.

#include "Engine/UI/DrawList.h"
#include "Engine/UI/RectTransform.h"

namespace Engine {

class Text;

// What a control gets from everything above it in the tree.
struct DrawState {
    Placement Place; // from the rectangle's own space to pixels
    Rect Area;       // in its own space
    Rect Clip;       // in pixels
    float Alpha = 1;
    Color Tint; // of everything it and its children show: how a pressed button looks
    bool GrayScale = false;
    bool Interactable = true, BlocksTouches = true;
    std::vector<Ref<Text>>* NewTexts = nullptr; // texts that made their characters anew

    bool IsVisible(const Rect& area) const; // is any of it inside the clip rectangle
};

// How large something wants to be along one axis. A negative number is no opinion.
struct SizeWish {
    float Min = -1, Preferred = -1, Flexible = -1;
};

class Control : public Component {
public:
    ~Control() override;
    RectTransform& Transform() const;

    virtual void Frame(DrawState&) {}                  // changes what it and everything below it gets
    virtual void Draw(DrawList&, const DrawState&) {}  // from back to front
    virtual bool LiesBehind() const { return false; }  // other controls of the same object are drawn over it
    virtual bool IsTouchable() const { return false; } // does a touch on its rectangle end here
    virtual SizeWish Wish(int /*axis: 0 width, 1 height*/) { return {}; }
    virtual bool IgnoresLayout() const { return false; } // groups leave its object where it is
    virtual int WishPriority() const { return 0; }       // the opinion of the higher one counts

    void OnAdded() override;

private:
    Ref<RectTransform> transform;
};

// A control that shows something in a colour.
class Graphic : public Control {
public:
    Engine::Color Color;
    bool Touchable = true; // switched off, touches fall through to what lies behind
    REFLECT(Graphic, Color, Touchable)

    bool IsTouchable() const override { return Touchable; }
};

} // namespace Engine
