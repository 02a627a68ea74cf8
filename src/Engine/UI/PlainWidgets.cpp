/*
 * Creates the objects that a view class's fields refer to and points the fields at them. Make
 * walks the reflected fields: single references go through MakeWidget and lists through MakeList,
 * and both rely on MakeOne to decide whether a class becomes a control, a button with parts, a
 * nested view or nothing visible. Note collects what can be arranged. JoinButtonParts runs last,
 * because it compares the names of everything collected.
 */
#include "Engine/UI/PlainWidgets.h"

#include "Engine/Base/IgnoreCase.h"
#include "Engine/Scene/Template.h"
#include "Engine/UI/Button.h"
#include "Engine/UI/Groups.h"
#include "Engine/UI/Image.h"
#include "Engine/UI/LayoutGroup.h"
#include "Engine/UI/PlainLayout.h"
#include "Engine/UI/SkeletonGraphic.h"
#include "Engine/UI/Styled.h"
#include "Engine/UI/Text.h"
#include "Engine/UI/Theme.h"
#include "Engine/UI/Toggle.h"

namespace Engine {

namespace {

// A field may want the object or one of its components. The object is offered first, then its
// components in order until the reference accepts one.
bool Point(const RefType& ref, void* field, Object& object) {
    if (ref.Set(field, &object)) return true;
    return std::any_of(object.Components().begin(), object.Components().end(),
                       [&](Component* component) { return ref.Set(field, component); });
}

Component* ComponentOf(Object& object, const ComponentClass& type) {
    for (Component* component : object.Components()) {
        // Compares the exact class: a component of a derived class doesn't match.
        if (&component->Class() == &type) return component;
    }
    return nullptr;
}

Component* FindBelow(Object& object, const ComponentClass& type) {
    if (Component* own = ComponentOf(object, type)) return own;
    for (Object* child : object.Children()) {
        if (Component* found = FindBelow(*child, type)) return found;
    }
    return nullptr;
}

// True for components that draw themselves: buttons, texts, pictures.
bool IsControl(const ComponentClass* type) {
    if (!type) return false;
    // The casts need an instance, so one is created for them and dropped at the end of the
    // function.
    std::unique_ptr<Component> one(type->Create());
    return dynamic_cast<Control*>(one.get()) && !dynamic_cast<CanvasGroup*>(one.get()) &&
           !dynamic_cast<ToggleGroup*>(one.get());
}

bool CanBeSeen(std::string_view target) {
    return target == "Object" || target == "RectTransform" || HasAny(target, {"View"}) ||
           IsControl(ComponentClass::Find(target));
}

} // namespace

bool HasAny(std::string_view text, std::initializer_list<std::string_view> words) {
    return std::any_of(words.begin(), words.end(), [&](std::string_view word) { return text.find(word) != text.npos; });
}

std::vector<Widget> PlainWidgets::Make() {
    // The root must have a component already. The first one is the fallback if none has exactly
    // the class `type`.
    void* fields = type.FieldsOf(*root.Components()[0]);
    for (Component* component : root.Components()) {
        if (&component->Class() == &type) fields = type.FieldsOf(*component);
    }
    for (const FieldInfo& field : type.Fields().Fields) {
        const TypeInfo& kind = field.Type();
        if (const RefType* ref = FindRefType(kind)) {
            MakeWidget(field, *ref, field.In(fields));
        } else if (kind.Shape == Shape::List && kind.Insert) {
            if (const RefType* element = FindRefType(kind.ElementType())) MakeList(field, *element);
        }
    }
    JoinButtonParts();
    return std::move(widgets);
}

void PlainWidgets::MakeWidget(const FieldInfo& field, const RefType& ref, void* value) {
    // A field that is bound already keeps its target and gets no widget.
    if (ref.Get(value)) return;
    const ComponentClass* widget = ComponentClass::Find(ref.TargetName);
    const bool isPlain = ref.TargetName == "Object" || ref.TargetName == "RectTransform";
    if (!widget && !isPlain) return; // no template can name the class, so nobody expects a widget
    Object* made = isPlain ? &Object::Create(field.Name, &root) : MakeOne(root, field.Name, *widget);
    if (made) {
        made->Require<RectTransform>();
        Point(ref, value, *made);
        return Note(*made, field);
    }
    // Groups and effects of the whole view are added to its root, each only once.
    bool isTaken = std::find(ownEffects.begin(), ownEffects.end(), widget) != ownEffects.end();
    // With two fields of such a class, the first gets the component on the root. The second finds
    // the class in `ownEffects` and gets a stretched child of its own. Neither is noted, so both
    // are missing from the result of Make.
    ownEffects.push_back(widget);
    if (isTaken) {
        Object& holder = Object::Create(field.Name, &root);
        holder.Require<RectTransform>().Stretch();
        ref.Set(value, &holder.Add(*widget));
        return;
    }
    Component* own = ComponentOf(root, *widget);
    ref.Set(value, own ? own : &root.Add(*widget));
}

// Null for components without a visible part.
Object* PlainWidgets::MakeOne(Object& parent, std::string_view name, const ComponentClass& widget) {
    if (!Assets::FindFile(widget.Name, {"template"}).empty()) return &MakeView(parent, name, widget);
    Object& made = Object::Create(name, &parent);
    made.Require<RectTransform>();
    Component& component = made.Add(widget);
    if (made.Get<SkeletonView>()) made.Require<SkeletonGraphic>();
    if (dynamic_cast<CanvasGroup*>(&component) || dynamic_cast<ToggleGroup*>(&component)) {
        made.DestroyNow();
        return nullptr;
    }
    if (dynamic_cast<Control*>(&component)) return &made;

    // Components from the game. Those that declare widgets are treated as nested views.
    const ComponentClass* control = nullptr;
    // `place` and `control` end up with the last visible field, so they are meaningful only if
    // exactly one was counted.
    const FieldInfo* place = nullptr;
    int named = 0;
    for (const FieldInfo& field : widget.Fields().Fields) {
        const RefType* ref = FindRefType(field.Type());
        if (!ref || !CanBeSeen(ref->TargetName)) continue;
        ++named;
        place = &field;
        control = ComponentClass::Find(ref->TargetName);
    }
    // Checked before the case of a single part, so a pressable class with just one text still gets
    // the insets of a button.
    if (named > 0 && made.Get<Pressable>()) {
        MakeButtonOfParts(made, widget);
        return &made;
    }
    if (named == 1 && IsControl(control)) { // it controls one text or picture, so both share an object
        Component& its = made.Add(*control);
        FindRefType(place->Type())->Set(place->In(widget.FieldsOf(component)), &its);
        return &made;
    }
    const bool isView = named > 0 || HasAny(widget.Name, {"View"});
    // The RectTransform and the class's own component make two. With a third, such as the
    // SkeletonGraphic added above, the object stays as it is.
    if (made.Components().size() > 2) return &made;
    made.DestroyNow();
    return isView ? &MakeView(parent, name, widget) : nullptr;
}

// A button with several parts, such as a price, a badge and a hint: the first text is its label, further ones are
// below, badges in the corner.
void PlainWidgets::MakeButtonOfParts(Object& button, const ComponentClass& buttonType) {
    const Theme& theme = Theme::Current();
    Text* label = nullptr;
    for (Widget& part : PlainWidgets(button, buttonType).Make()) {
        auto& rect = part.Made->Require<RectTransform>();
        if (auto* text = part.Made->Get<Text>()) {
            Styled::Dress(*part.Made, part.Name);
            text->Align = ETextAlign::Center;
            text->AutoSize = text->Bold = true;
            if (label) {
                // The second text occupies 12 to 40 units from the bottom, so the label's lower
                // inset grows from 14 to 42 to stay above it.
                label->Transform().Stretch(16, 4, 16, 42);
                rect.Pin({0.5f, 0}, {0, 12}, {300, 28});
                text->Size = theme.SmallSize;
            } else {
                rect.Stretch(16, 6, 16, 14);
                label = text;
            }
        } else {
            rect.Pin({1, 1}, {8, 8}, {36, 36});
            // An object with nothing but its RectTransform would be invisible, so it gets a dot:
            // 36 units wide with a radius of 18 is a circle.
            if (part.Made->Components().size() > 1) continue;
            auto& mark = part.Made->Add<Image>();
            mark.Color = theme.Danger;
            mark.Radius = 18;
            mark.Touchable = false;
        }
    }
}

void PlainWidgets::Note(Object& made, const FieldInfo& field) {
    std::string name = Styled::ReadableName(field.Name);
    widgets.push_back({&made, name, Lower(name), Lower(field.Name)});
}

// A nested view looks as it does alone. Recursion ends at a view that contains itself.
Object& PlainWidgets::MakeView(Object& parent, std::string_view name, const ComponentClass& view) {
    // Static, because nested views are built by separate PlainWidgets. Up to four views may be
    // under construction when another is added, so five can be nested. A sixth, or one that is
    // already being built, becomes an empty object.
    static std::vector<const ComponentClass*> building;
    bool again = std::find(building.begin(), building.end(), &view) != building.end() || building.size() > 4;
    building.push_back(&view);
    Object& made = again ? Object::Create(name, &parent) : Assets::Load<Template>(view.Name)->Instantiate(&parent);
    building.pop_back();
    made.Name = name;
    made.Require<RectTransform>();
    // The view's component may be missing, as it is in the empty object. It is added before the
    // binding.
    if (!made.Get<Component>() || !FindBelow(made, view)) {
        made.Add(view);
        Template::Bind(made);
    }
    return made;
}

// A list of widgets gets three, in an object with the list's name, where templates look for them.
void PlainWidgets::MakeList(const FieldInfo& field, const RefType& element) {
    const ComponentClass* widget = ComponentClass::Find(element.TargetName);
    Object& holder = Object::Create(field.Name, &root);
    holder.Require<RectTransform>();
    const float gap = Theme::Current().Gap;
    bool areViews = false;
    for (int i = 0; widget && i < 3; ++i) {
        std::string name = Format("{0} {1}", field.Name, i);
        Object* one = MakeOne(holder, name, *widget);
        // MakeOne gives null for effects and other invisible classes. The list still gets an
        // object, and the next line adds the component to it.
        if (!one) one = &Object::Create(name, &holder);
        if (!FindBelow(*one, *widget)) one->Add(*widget);
        // One PlainCell among the three is enough to stack the entries in lines. Otherwise they
        // flow.
        areViews |= one->Get<PlainCell>() != nullptr;
        if (!one->Children().empty()) continue; // it has its size
        one->Require<RectTransform>().SizeDelta = {280, 88};
        Styled::Dress(*one, Format("{0} {1}", Styled::ReadableName(field.Name), i + 1));
    }
    if (areViews) {
        auto& lines = holder.Add<VerticalLayoutGroup>();
        lines.Spacing = gap;
        lines.ExpandWidth = true;
    } else {
        holder.Add<FlowLayoutGroup>().Spacing = {gap, gap};
    }
    Note(holder, field);
}

// Joins "btnSound", "imgSound" and "txtSound" into one button with picture and text.
void PlainWidgets::JoinButtonParts() {
    for (Widget& button : widgets) {
        if (!button.Made->Get<Button>()) continue;
        for (Widget& part : widgets) {
            // Equal words mean the same readable name. The check of `Used` keeps a part from
            // joining two buttons.
            if (part.Used || &part == &button || part.Words != button.Words) continue;
            bool isText = part.Made->Get<Text>() && !part.Made->Get<Button>();
            // The two components are the RectTransform and the Image itself. A picture with
            // anything more isn't joined.
            bool isImage = part.Made->Get<Image>() && part.Made->Components().size() == 2;
            if (!isText && !isImage) continue;
            part.Used = true;
            part.Made->SetParent(button.Made);
            Styled::Dress(*part.Made, part.Name);
            auto* rect = part.Made->Get<RectTransform>();
            if (isImage) {
                rect->Pin({0, 0.5f}, {16, 4}, {56, 56});
                part.Made->Get<Image>()->Touchable = false;
            } else {
                rect->Stretch(16, 6, 16, 14);
                auto& text = *part.Made->Get<Text>();
                text.Align = ETextAlign::Center;
                text.AutoSize = text.Bold = true;
            }
        }
    }
}

} // namespace Engine
