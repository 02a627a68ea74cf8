#include "Engine/UI/PlainWidgets.h"

#include "Engine/Scene/Template.h"
#include "Engine/UI/Button.h"
#include "Engine/UI/Groups.h"
#include "Engine/UI/Image.h"
#include "Engine/UI/LayoutGroup.h"
#include "Engine/UI/Styled.h"
#include "Engine/UI/Text.h"
#include "Engine/UI/Theme.h"
#include "Engine/UI/Toggle.h"

namespace Engine {

namespace {

bool Point(const RefType& ref, void* field, Object& object) {
    if (ref.Set(field, &object)) return true;
    return std::any_of(object.Components().begin(), object.Components().end(),
                       [&](Component* component) { return ref.Set(field, component); });
}

} // namespace

std::string Lower(std::string_view text) {
    std::string lower(text);
    for (char& c : lower) c = c >= 'A' && c <= 'Z' ? static_cast<char>(c + 32) : c;
    return lower;
}

bool HasAny(std::string_view text, std::initializer_list<std::string_view> words) {
    return std::any_of(words.begin(), words.end(), [&](std::string_view word) { return text.find(word) != text.npos; });
}

std::vector<Widget> PlainWidgets::Make() {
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
    if (ref.Get(value)) return;
    const ComponentClass* widget = ComponentClass::Find(ref.TargetName);
    bool plainObject = ref.TargetName == "Object" || ref.TargetName == "RectTransform";
    if (!widget && !plainObject) return; // nobody can name it, so nobody expects it
    bool isView = widget && HasAny(widget->Name, {"View"});
    if (isView) {
        Object& view = MakeView(widget->Name, field.Name);
        Point(ref, value, view);
        return Note(view, field);
    }
    Object& made = Object::Create(field.Name, &root);
    made.Require<RectTransform>();
    if (widget && !plainObject) made.Add(*widget);
    // Groups and effects of the whole view sit on its own object.
    bool shows = plainObject || made.Components().size() > 2 ||
                 (made.Get<Control>() && !made.Get<CanvasGroup>() && !made.Get<ToggleGroup>());
    if (!shows) {
        made.DestroyNow();
        Component* own = nullptr;
        for (Component* component : root.Components()) own = &component->Class() == widget ? component : own;
        ref.Set(value, own ? own : &root.Add(*widget));
        return;
    }
    Point(ref, value, made);
    Note(made, field);
}

void PlainWidgets::Note(Object& made, const FieldInfo& field) {
    std::string name = Styled::ReadableName(field.Name);
    widgets.push_back({&made, name, Lower(name), Lower(field.Name)});
}

// Another view inside this one looks as it does alone. One that holds itself ends here.
Object& PlainWidgets::MakeView(std::string_view viewClass, std::string_view name) {
    static std::vector<std::string_view> building;
    bool again = std::find(building.begin(), building.end(), viewClass) != building.end() || building.size() > 4;
    building.push_back(viewClass);
    Object& view = again ? Object::Create(name, &root) : Assets::Load<Template>(viewClass)->Instantiate(&root);
    building.pop_back();
    view.Name = name;
    view.Require<RectTransform>();
    if (again) view.Add(*ComponentClass::Find(viewClass));
    return view;
}

// A list of widgets gets three, in an object of its name: that is where templates look for them.
void PlainWidgets::MakeList(const FieldInfo& field, const RefType& element) {
    const ComponentClass* widget = ComponentClass::Find(element.TargetName);
    Object& holder = Object::Create(field.Name, &root);
    holder.Require<RectTransform>();
    auto& flow = holder.Add<FlowLayoutGroup>();
    flow.Spacing = {Theme::Current().Gap, Theme::Current().Gap};
    for (int i = 0; widget && i < 3; ++i) {
        Object& one = Object::Create(Format("{0} {1}", field.Name, i), &holder);
        one.Require<RectTransform>().SizeDelta = {280, 88};
        one.Add(*widget);
        Styled::Dress(one, Format("{0} {1}", Styled::ReadableName(field.Name), i + 1));
    }
    Note(holder, field);
}

// "btnSound" with "imgSound" and "txtSound" is one button with its picture and its text.
void PlainWidgets::JoinButtonParts() {
    for (Widget& button : widgets) {
        if (!button.Made->Get<Button>()) continue;
        for (Widget& part : widgets) {
            if (part.Used || &part == &button || part.Words != button.Words) continue;
            bool isText = part.Made->Get<Text>() && !part.Made->Get<Button>();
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
