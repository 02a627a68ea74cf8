/*
 * Makes templates, each an object tree that sleeps in its own holder. Load first tries the
 * template file of an address. Without a usable one it builds a tree from a component class: it
 * adds the class to a new root, lets a layout create the children and then binds the fields to
 * them. The root is named after the last part of the address, and that name also finds the class.
 */
#include "Engine/Scene/Template.h"

#include "Engine/Base/Log.h"
#include "Engine/Scene/TreeReader.h"

namespace Engine {

namespace {
Template::Layout defaultLayout;
std::unordered_map<std::string, const ComponentClass*> classes; // by address

// "views/ShopView" → "ShopView"
std::string_view LastPart(std::string_view address) {
    // Without a slash rfind returns npos, and npos + 1 wraps to 0, so nothing is cut off.
    address.remove_prefix(address.rfind('/') + 1);
    return address.substr(0, address.rfind(".template"));
}

// Adds a child for each widget in the class's REFLECT list.
void AddWidgets(Object& root, const ComponentClass& type) {
    for (const FieldInfo& field : type.Fields().Fields) {
        const RefType* ref = FindRefType(field.Type());
        if (!ref) continue;
        // The child takes the field's name, by which Bind finds it. If no component class has the
        // target's name, it stays a plain object.
        Object& child = Object::Create(field.Name, &root);
        if (const ComponentClass* widget = ComponentClass::Find(ref->TargetName)) child.Add(*widget);
    }
}
// Counts the object itself and compares exact classes, so a derived component doesn't count.
bool HasBelow(const Object& object, const ComponentClass& type) {
    return std::ranges::any_of(object.Components(), [&](auto* component) { return &component->Class() == &type; }) ||
           std::ranges::any_of(object.Children(), [&](auto* child) { return HasBelow(*child, type); });
}
} // namespace

void Template::SetClass(std::string_view address, const ComponentClass& type) {
    ComponentClass::Register(type);
    // The first class set for an address stays: emplace ignores later ones. Only the pointer is
    // kept, so the class must outlive the map's use.
    classes.emplace(address, &type);
}

void Template::SetDefaultLayout(Layout layout) { defaultLayout = std::move(layout); }

std::shared_ptr<Template> Template::Parse(std::string_view text, std::string_view name, std::string_view file) {
    std::shared_ptr<Template> made(new Template(name, std::string(file)));
    Object& holder = made->holder.Root();
    Mistakes mistakes(file.empty() ? name : file);
    std::vector<TreeLine> lines = SplitTree(text, mistakes);
    TreeReader(holder, mistakes).Read(lines);
    if (lines.empty()) mistakes.Add(1, "there is no object in it");
    if (holder.Children().size() > 1)
        mistakes.Add(lines.back().Number, "a template has one root; the others are left out");
    // Null makes Load fall back to building from the class.
    if (holder.Children().empty()) return nullptr;
    // Replaces the name from the text, since Load looks up the class by it.
    holder.Child(0)->Name = LastPart(name);
    return made;
}

std::shared_ptr<Template> Template::Load(const std::string& address) {
    if (std::string file = Assets::FindFile(address, {"template"}); !file.empty()) {
        if (auto made = Parse(Assets::ReadText(file), address, file)) {
            Object& root = *made->holder.Root().Child(0);
            const ComponentClass* type = ComponentClass::Find(root.Name);
            // A file that already places the class somewhere in its tree is left as it is;
            // otherwise the root gets the component and is bound.
            if (type && !HasBelow(root, *type)) {
                root.Add(*type);
                Bind(root);
            }
            return made;
        }
    }
    std::shared_ptr<Template> made(new Template(address, ""));
    Object& root = Object::Create(LastPart(address), &made->holder.Root());
    auto known = classes.find(address);
    // A class set for the full address wins. Otherwise "views/ShopView" looks for a class named
    // "ShopView".
    if (const ComponentClass* type = known != classes.end() ? known->second : ComponentClass::Find(root.Name)) {
        root.Add(*type);
        (defaultLayout ? defaultLayout : Layout(AddWidgets))(root, *type);
        // Only now do the children exist that the fields are bound to.
        Bind(root);
    } else {
        Log::Warning("There is no template \"{0}\"; an empty object takes its place", address);
    }
    return made;
}

} // namespace Engine
