/*
 * Builds the look of controls from child objects, coloured and sized by the current theme. Dress
 * looks for a known component on the object and passes it to the matching function, which creates
 * the children through Box, Area and Label and stores references to the moving or changing ones in
 * the control. Theme values are read while the parts are made; nothing here updates them later.
 * ReadableName stands apart and turns field names into captions.
 */
#include "Engine/UI/Styled.h"

#include "Engine/UI/Dropdown.h"
#include "Engine/UI/Groups.h"
#include "Engine/UI/Image.h"
#include "Engine/UI/InputField.h"
#include "Engine/UI/Joystick.h"
#include "Engine/UI/RecycledList.h"
#include "Engine/UI/Slider.h"
#include "Engine/UI/Text.h"
#include "Engine/UI/Theme.h"
#include "Engine/UI/Toggle.h"

namespace Engine::Styled {

namespace {

Color Shade(Color color, float amount) { return {color.r * amount, color.g * amount, color.b * amount, color.a}; }

struct Paint {
    Color Face, Text;
};
Paint PaintOf(ETone tone) {
    const Theme& theme = Theme::Current();
    switch (tone) {
    case ETone::Accent: return {theme.Accent, theme.TextOnAccent};
    case ETone::Good: return {theme.Good, theme.Text};
    case ETone::Danger: return {theme.Danger, theme.Text};
    case ETone::Quiet: return {theme.Card, theme.TextSoft};
    default: return {theme.Button, theme.Text};
    }
}

constexpr Color Unused{0.5f, 0.5f, 0.54f, 1}; // a uniform tint for parts that overlap

// Adds a face on a darker edge, which looks raised.
void Raise(Object& object, Color color, float radius) {
    // An object that already has an image keeps its own look and gets neither edge nor face.
    if (object.Get<Image>()) return;
    auto& edge = object.Add<Image>();
    edge.Color = Shade(color, 0.66f);
    edge.Radius = radius;
    Image& face = Area(object, "~face", color, radius);
    face.Touchable = false;
    face.Transform().Stretch(0, 0, 0, 8);
}

void DressButton(Button& button, std::string_view label, ETone tone) {
    Paint paint = PaintOf(tone);
    Object& object = button.Owner();
    Raise(object, paint.Face, Theme::Current().Radius);
    // A button with a label keeps it as it is; the given text and the tone's text colour then go
    // unused.
    if (button.Label()) return;
    Text& text = Label(object, "~label", label, 0, paint.Text);
    text.Align = ETextAlign::Center;
    text.Bold = true;
    text.AutoSize = true;
    // The face ends 8 units short of the edge, so the margins 6 and 14 = 6 + 8 centre the text on
    // the face, not on the whole button.
    text.Transform().Stretch(16, 6, 16, 14);
}

void DressToggle(Toggle& toggle, std::string_view label) {
    const Theme& theme = Theme::Current();
    Object& object = toggle.Owner();
    Text& text = Label(object, "~label", label);
    text.Transform().Stretch(0, 0, 130, 0);
    text.AutoSize = true;
    // A knob in a groove, left or right.
    Image& groove = Area(object, "~groove", theme.Backdrop, 30);
    // The radius of 30 is half the height of 60, which makes round ends. The knobs are 44 high and
    // keep (60 - 44) / 2 = 8 units above and below, the same as their offset from the side.
    groove.Transform().Pin({1, 0.5f}, {0, 0}, {108, 60});
    Image& off = Area(groove.Owner(), "~off", theme.TextSoft, 22);
    off.Transform().Pin({0, 0.5f}, {8, 0}, {44, 44});
    // This part fills the groove, hides the knob on the left and carries its own knob on the
    // right. So the toggle needs just one object to show or hide, its Checkmark.
    Image& on = Area(groove.Owner(), "~on", theme.Good, 30);
    Image& knob = Area(on.Owner(), "~knob", theme.Text, 22);
    knob.Transform().Pin({1, 0.5f}, {-8, 0}, {44, 44});
    toggle.Checkmark = on.Owner();
    toggle.DisabledColor = Unused; // a translucent tint would show the knob below
}

void DressSlider(Slider& slider, std::string_view label) {
    const Theme& theme = Theme::Current();
    Object& object = slider.Owner();
    if (!label.empty()) {
        Text& text = Label(object, "~label", label, theme.SmallSize, theme.TextSoft);
        text.Transform().AnchorMin = {0, 0.5f};
        text.Transform().AnchorMax = {1, 1};
        text.Transform().SetOffsets({0, 0}, {0, 0});
    }
    // A label takes the upper half, so the rail moves to the middle of the lower half.
    float middle = label.empty() ? 0.5f : 0.25f;
    Image& rail = Area(object, "~rail", theme.Backdrop, 10);
    rail.Transform().AnchorMin = {0, middle};
    rail.Transform().AnchorMax = {1, middle};
    rail.Transform().SetOffsets({20, -10}, {-20, 10});
    // Fill and handle must be children of the rail, since the slider sets their anchors as shares
    // of the parent: at a share of 0.3, the fill ends at 0.3 of the rail. Dragging is measured
    // along the handle's parent, too.
    Image& fill = Area(rail.Owner(), "~fill", theme.Accent, 10);
    Image& handle = Area(rail.Owner(), "~handle", theme.Text, 22);
    handle.Transform().Pin({0, 0.5f}, {0, 0}, {44, 44});
    // The slider moves only the anchors, so the centred pivot is what puts the handle's middle,
    // not its edge, at the value.
    handle.Transform().Pivot = {0.5f, 0.5f};
    slider.DisabledColor = Unused;
    slider.Fill = fill.Transform();
    slider.Handle = handle.Transform();
}

void DressInput(InputField& input, std::string_view label) {
    const Theme& theme = Theme::Current();
    Object& object = input.Owner();
    auto& back = object.Require<Image>();
    back.Color = theme.Backdrop;
    back.Radius = theme.Radius / 2;
    Text& value = Label(object, "~value", "");
    // The label serves as the hint here, not as a caption. Both texts share one rectangle, and
    // without wrapping they stay on one line.
    Text& hint = Label(object, "~hint", label, 0, theme.TextSoft);
    for (Text* text : {&value, &hint}) {
        text->Transform().Stretch(24, 4, 24, 4);
        text->Wrap = false;
    }
    input.Label = value;
    input.Placeholder = hint;
}

void DressDropdown(Dropdown& dropdown, std::string_view label) {
    Raise(dropdown.Owner(), PaintOf(ETone::Plain).Face, Theme::Current().Radius);
    Text& caption = Label(dropdown.Owner(), "~caption", label);
    // The margin of 80 holds the arrow, which needs 48 + 24 = 72 units. As on buttons, 12 = 4 + 8
    // allows for the raised edge.
    caption.Transform().Stretch(28, 4, 80, 12);
    caption.AutoSize = true;
    Text& arrow = Label(dropdown.Owner(), "~arrow", "▼", Theme::Current().SmallSize, Theme::Current().TextSoft);
    arrow.Transform().Pin({1, 0.5f}, {-24, 4}, {48, 48});
    arrow.Align = ETextAlign::Center;
    dropdown.Caption = caption;
}

void DressScroll(ScrollView& scroll) {
    Object& object = scroll.Owner();
    // Parts that were set beforehand are kept. New content goes into the viewport, so the viewport
    // has to exist first.
    if (!scroll.Viewport) {
        scroll.Viewport = Box(object, "~viewport");
        scroll.Viewport->Owner().Add<Mask>();
    }
    if (!scroll.Content) {
        RectTransform& content = Box(scroll.Viewport->Owner(), "~content");
        // The content spans the window across the scrolling direction and has no length along it.
        // Whoever fills it must give it a size, because MaxPosition stays zero until the content
        // is larger than the window.
        content.AnchorMin = {0, scroll.Horizontal ? 0.f : 1.f};
        content.AnchorMax = {scroll.Horizontal ? 0.f : 1.f, 1};
        content.Pivot = {0, 1};
        content.SizeDelta = content.AnchoredPosition = {};
        scroll.Content = content;
    }
}

void DressJoystick(Joystick& stick) {
    const Theme& theme = Theme::Current();
    // Light and dark layers, so that it is visible on any background.
    Image& base = Area(stick.Owner(), "~base", theme.Text.WithAlpha(0.25f), 150);
    base.Transform().Pin({0.5f, 0}, {0, 280}, {300, 300});
    Image& inner = Area(base.Owner(), "~inner", theme.Panel.WithAlpha(0.5f), 142);
    // The inset of 8 and the radius 142 = 150 - 8 leave a ring of even width.
    inner.Transform().Stretch(8);
    inner.Touchable = false;
    Image& handle = Area(base.Owner(), "~handle", theme.Text.WithAlpha(0.8f), 65);
    handle.Transform().Pin({0.5f, 0.5f}, {0, 0}, {130, 130});
    base.Touchable = handle.Touchable = false;
    stick.Background = base.Transform();
    stick.Handle = handle.Transform();
}

} // namespace

RectTransform& Box(Object& parent, std::string_view name) {
    auto& rect = Object::Create(name, &parent).Require<RectTransform>();
    rect.Stretch();
    return rect;
}

Image& Area(Object& parent, std::string_view name, Color color, float radius) {
    auto& image = Box(parent, name).Owner().Add<Image>();
    image.Color = color;
    image.Radius = radius;
    return image;
}

Image& Panel(Object& parent, Color color, float radius) {
    constexpr float reach = 36;
    Image& panel = Area(parent, "~panel", color, radius);
    // Each SetAsFirst moves its object before all siblings, so the shadow must come second: the
    // order becomes shadow, panel, other children.
    panel.Owner().SetAsFirst();
    Image& shadow = Area(parent, "~shadow", Theme::Current().Shade, radius + reach);
    shadow.Softness = reach * 1.5f;
    shadow.Touchable = false;
    shadow.Transform().Stretch(-reach, -reach / 2, -reach, -reach * 1.5f);
    shadow.Owner().SetAsFirst();
    return panel;
}

Text& Label(Object& parent, std::string_view name, std::string_view text, float size, Color color) {
    auto& label = Box(parent, name).Owner().Add<Text>();
    label.Value = text;
    // A size of zero or less and the colour white stand for the theme's text size and colour.
    label.Size = size > 0 ? size : Theme::Current().TextSize;
    label.Color = color == Color::White() ? Theme::Current().Text : color;
    label.Touchable = false;
    return label;
}

Button& MakeButton(Object& parent, std::string_view name, std::string_view label, ETone tone) {
    auto& button = Box(parent, name).Owner().Add<Button>();
    DressButton(button, label, tone);
    return button;
}

void Dress(Object& object, std::string_view label, ETone tone) {
    // The first match wins. Text and images come last because a control may have an image on the
    // same object, as dressed buttons and input fields do. For a plain image, the label names the
    // sprite.
    if (auto* button = object.Get<Button>()) return DressButton(*button, label, tone);
    if (auto* toggle = object.Get<Toggle>()) return DressToggle(*toggle, label);
    if (auto* slider = object.Get<Slider>()) return DressSlider(*slider, label);
    if (auto* input = object.Get<InputField>()) return DressInput(*input, label);
    if (auto* dropdown = object.Get<Dropdown>()) return DressDropdown(*dropdown, label);
    if (auto* scroll = object.Get<ScrollView>()) return DressScroll(*scroll);
    if (auto* stick = object.Get<Joystick>()) return DressJoystick(*stick);
    if (auto* text = object.Get<Text>()) {
        text->Value = label;
        text->Color = Theme::Current().Text;
        text->Touchable = false;
    } else if (auto* image = object.Get<Image>()) {
        image->Sprite = label;
        image->PreserveAspect = true;
    }
}

std::string ReadableName(std::string_view field) {
    static constexpr std::string_view prefixes[] = {
        "btn", "button", "txt",  "text", "lbl",    "img",   "image", "tog",  "toggle", "sld",    "slider", "input",
        "obj", "go",     "list", "lst",  "scroll", "group", "rect",  "anim", "icon",   "parent", "dd"};
    auto lower = [](char c) { return c >= 'A' && c <= 'Z' ? static_cast<char>(c + 32) : c; };
    auto isUpper = [](char c) { return c >= 'A' && c <= 'Z'; };
    while (field.starts_with('_')) field.remove_prefix(1);
    // A prefix counts only before a capital, so "objective" and a bare "list" stay whole. At most
    // one is removed: "btnTextSize" becomes "TextSize".
    for (std::string_view prefix : prefixes) {
        bool same =
            field.size() > prefix.size() && isUpper(field[prefix.size()]) &&
            std::equal(prefix.begin(), prefix.end(), field.begin(), [&](char a, char b) { return a == lower(b); });
        if (same) {
            field.remove_prefix(prefix.size());
            break;
        }
    }
    // The order matters: "mailListAdapter" first loses "Adapter" and only then ends in "List". A
    // name that consists of just an ending keeps it.
    for (std::string_view ending : {"Adapter", "Controller", "List"}) {
        if (field.size() > ending.size() && field.ends_with(ending)) field.remove_suffix(ending.size());
    }
    std::string name;
    for (size_t i = 0; i < field.size(); ++i) {
        // Beyond the ends, '_' and 'A' stand in as neighbours that aren't small letters, so a last
        // capital is never taken for the start of a lower-case word.
        char c = field[i], before = i > 0 ? field[i - 1] : '_', after = i + 1 < field.size() ? field[i + 1] : 'A';
        auto isSmall = [&](char letter) { return letter >= 'a' && letter <= 'z'; };
        // A capital begins a new word unless it is one of several: "UserID", "ToS", "X2".
        bool digit = c >= '0' && c <= '9';
        // After a small letter, a digit or a capital begins a word: "Level2" gives "Level 2".
        // Among capitals, the last one before a small letter does: "HTTPServer" gives "HTTP
        // server".
        bool begins = isSmall(before) ? digit || (isUpper(c) && i + 1 < field.size())
                                      : isUpper(before) && isUpper(c) && isSmall(after);
        if (name.empty())
            c = isSmall(c) ? static_cast<char>(c - 32) : c;
        else if (begins && isSmall(after))
            c = lower(c);
        // An underscore turns into a space and is dropped itself: "max_hp" gives "Max hp".
        if ((begins || c == '_') && !name.empty()) name += ' ';
        if (c != '_') name += c;
    }
    return name;
}

} // namespace Engine::Styled
