/*
 * Connects the interface controls to the template system. `RegisterInterface` registers the
 * component types, then installs two hooks: `ReadRectangle` for the values of an object itself,
 * and `LayoutPlainly` as the default layout.
 */
#include "Engine/UI/Register.h"

#include "Engine/Scene/Template.h"
#include "Engine/Scene/Values.h"
#include "Engine/UI/AvoidsOverlap.h"
#include "Engine/UI/Canvas.h"
#include "Engine/UI/Dropdown.h"
#include "Engine/UI/Groups.h"
#include "Engine/UI/Image.h"
#include "Engine/UI/InputField.h"
#include "Engine/UI/Joystick.h"
#include "Engine/UI/PlainLayout.h"
#include "Engine/UI/RecycledList.h"
#include "Engine/UI/SkeletonGraphic.h"
#include "Engine/UI/Slider.h"
#include "Engine/UI/Text.h"
#include "Engine/UI/ThumbRest.h"
#include "Engine/UI/Toggle.h"

namespace Engine {

namespace {

// `inset=20` or `inset=left,top,right,bottom` fills the parent; `pin=1,1` attaches the object to a point of it,
// `size=400,120` and `at=-30,-30` set its size and distance from there.
bool ReadRectangle(Object& object, std::string_view name, std::string_view value) {
    auto read = [&](auto& to) { return ReadValue(value, to); };
    if (name == "inset") {
        Vector4 inset;
        if (!read(inset)) return false;
        object.Require<RectTransform>().Stretch(inset.x, inset.y, inset.z, inset.w);
        return true;
    }
    Vector2 pair;
    // The name is tested before the value is read, and both before `Require`, so a refused value
    // leaves the object as it was.
    if ((name != "size" && name != "at" && name != "pin") || !read(pair)) return false;
    auto& rect = object.Require<RectTransform>();
    // With `pin`, both anchors coincide, so `SizeDelta` is the full size and `AnchoredPosition`
    // the distance from that point. The pivot is the same point: `pin=1,1 at=-30,-30` puts the
    // object's upper right corner 30 units left of and below the parent's.
    if (name == "size")
        rect.SizeDelta = pair;
    else if (name == "at")
        rect.AnchoredPosition = pair;
    else
        rect.AnchorMin = rect.AnchorMax = rect.Pivot = pair;
    return true;
}

} // namespace

void RegisterInterface() {
    RegisterComponents<AvoidsOverlap, Graphic, RectTransform, Canvas, CanvasGroup, Mask, SafeArea, ScaleToFit,
                       ThumbRest, Image, Text, Button, Toggle, ToggleGroup, Slider, SkeletonGraphic, InputField,
                       Dropdown, ScrollView, RecycledList, Joystick, LayoutElement, ContentSizeFitter,
                       HorizontalLayoutGroup, VerticalLayoutGroup, GridLayoutGroup, FlowLayoutGroup, PlainFrame,
                       CardColumns, PlainCell>();
    Template::SetObjectValues(ReadRectangle);
    Template::SetDefaultLayout(LayoutPlainly);
}

} // namespace Engine
