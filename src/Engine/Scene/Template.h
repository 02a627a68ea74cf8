#pragma once
// Prefabs: object trees in text files, for screens, list cells and figures. A file `assets/…/ShopView.template` has one
// object per line, with its components and their values:
//
//     # What the player sees when he enters the shop.
//     ShopView  ShopView  CanvasGroup
//         title  Text value="Shop" size=54 color=gold
//         btnClose < CloseButton                       an instance of another template …
//             icon  Image color=#ffcc00                … with a change to one of its children
//         offers  VerticalLayoutGroup spacing=20
//         + ContentSizeFitter vertical=Preferred       one more component of the object above
//
// - The first word is the object's name, words alone are components, words with `=` are values: of the component before
// them, or of the object: active, position, rotation, scale, and for interface objects a rectangle
// (Engine/UI/Register.h).
// - Formats: 3.5  true  Preferred  "any text"  1,2,3 (vectors, lists)  #ffcc00  [JSON]  {JSON}; rotations are angles
// x,y,z.
// - A # between blanks begins a comment.
// - A Ref field takes the name or path of an object. Without a value it is bound by its own name: `btnClose` finds the
// nearest object of that name below, active or not. If there is none, it stays null.
// - The component with the file's own name may be left out: ShopView.template is a ShopView.
//
// A template without a file is generated from the fields of the component class of that name. Errors are logged in one
// line with file and line numbers; the rest of the file is used.

#include "Engine/Scene/Assets.h"
#include "Engine/Scene/SleepingTree.h"

namespace Engine {

class Template {
public:
    Object& Instantiate(Object* parent = nullptr) const { return Root().Copy(parent); }
    const Object& Root() const { return *holder.Root().Child(0); } // never active; sizes can be read from it
    const std::string& File() const { return file; }               // empty if there is none
    bool IsStandIn() const { return file.empty() && Root().Components().empty(); }

    // The root object is named after the last part of `name`. Null if the text contains no object.
    static std::shared_ptr<Template> Parse(std::string_view text, std::string_view name, std::string_view file = {});
    static std::shared_ptr<Template> Load(const std::string& address); // Assets::Load<Template> shares them

    // Generates a plain screen for a class without a file. The root already has the component and is inactive; children
    // created with Object::Create(name, &root) are bound to its fields afterwards.
    using Layout = std::function<void(Object& root, const ComponentClass& type)>;
    static void SetDefaultLayout(Layout layout);
    // The class for an address without a file; by default the class of that name.
    static void SetClass(std::string_view address, const ComponentClass& type);
    // Parses values that Object doesn't know, such as `size=400,120`; false if the function doesn't know them either.
    using ObjectValue = std::function<bool(Object& object, std::string_view name, std::string_view value)>;
    static void SetObjectValues(ObjectValue read);

    // Points the null Ref fields to the objects and components below that have their names.
    static void Bind(Object& root);

private:
    Template(std::string_view name, std::string file) : holder(name), file(std::move(file)) {}

    SleepingTree holder; // owns the root
    std::string file;
};

// Creates a new object from the template of that address.
inline Object& Instantiate(std::string_view address, Object* parent = nullptr) {
    return Assets::Load<Template>(address)->Instantiate(parent);
}

// Creates a new view of class T, which may be anywhere in its template. Without a file it is generated from its fields.
template<class T> T& Instantiate(std::string_view address = TypeName<T>(), Object* parent = nullptr) {
    Template::SetClass(address, ClassOf<T>());
    Object& object = Instantiate(address, parent);
    T* view = object.GetInChildren<T>(true);
    return view ? *view : object.Require<T>();
}

} // namespace Engine
