#pragma once
// What a screen, a cell or a figure looks like before it comes into the world. A file `assets/…/ShopView.template` is a
// tree of objects, one a line, with their components and values:
//
//     # What the player sees when he enters the shop.
//     ShopView  ShopView  CanvasGroup
//         title  Text value="Shop" size=54 color=gold
//         btnClose < CloseButton                       a copy of another template …
//             icon  Image color=#ffcc00                … with a change to one of its children
//         offers  VerticalLayoutGroup spacing=20
//         + ContentSizeFitter vertical=Preferred       one more component of the object above
//
// - The first word is the object's name, words alone are components, words with `=` are values: of the component before
//   them, or of the object: active, position, rotation, scale, and what the interface adds for rectangles.
// - Values: 3.5  true  Preferred  "any text"  1,2,3 (vectors, lists)  #ffcc00  [JSON]  {JSON}; turns are angles x,y,z.
// - A # with blanks around it begins a comment.
// - A component's Ref field takes the name or path of an object. One that is not given is bound by its own name:
//   `btnClose` finds the nearest object of that name below, switched off or not. What is not found stays none.
// - The component that has the file's own name may be left out: ShopView.template is a ShopView.
//
// A template without a file is laid out from the fields of the component class of that name. Mistakes are logged in one
// line with file and line; everything else of the file is kept.

#include "Engine/Scene/Assets.h"
#include "Engine/Scene/SleepingTree.h"

namespace Engine {

class Template {
public:
    Object& Instantiate(Object* parent = nullptr) const { return Root().Copy(parent); }
    const Object& Root() const { return *holder.Root().Child(0); } // asleep for ever; sizes can be read from it
    const std::string& File() const { return file; }               // empty when there is none
    bool IsStandIn() const { return file.empty() && Root().Components().empty(); }

    // The last part of the name becomes the root's. Null when there is no object in the text.
    static std::shared_ptr<Template> Parse(std::string_view text, std::string_view name, std::string_view file = {});
    static std::shared_ptr<Template> Load(const std::string& address); // Assets::Load<Template> shares them

    // How the interface makes a plain screen of a class without a file. The root has the component already and sleeps;
    // what the function adds with Object::Create(name, &root) is bound to the fields afterwards.
    using Layout = std::function<void(Object& root, const ComponentClass& type)>;
    static void SetDefaultLayout(Layout layout);
    // Which class an address without a file shows; otherwise it is the class of that name.
    static void SetClass(std::string_view address, const ComponentClass& type);
    // Values of an object that the object does not know, such as `size=400,120`; false when the function does not
    // either.
    using ObjectValue = std::function<bool(Object& object, std::string_view name, std::string_view value)>;
    static void SetObjectValues(ObjectValue read);

    // Sets the Ref fields that are still none to the objects and components below that carry their names.
    static void Bind(Object& root);

private:
    Template(std::string_view name, std::string file) : holder(name), file(std::move(file)) {}

    SleepingTree holder; // of the root
    std::string file;
};

// The everyday form: a new object from the template of that address.
inline Object& Instantiate(std::string_view address, Object* parent = nullptr) {
    return Assets::Load<Template>(address)->Instantiate(parent);
}

// A new view of class T, which may stand anywhere in its template. Without a file it is laid out from its fields.
template<class T> T& Instantiate(std::string_view address = TypeName<T>(), Object* parent = nullptr) {
    Template::SetClass(address, ClassOf<T>());
    Object& object = Instantiate(address, parent);
    T* view = object.GetInChildren<T>(true);
    return view ? *view : object.Require<T>();
}

} // namespace Engine
