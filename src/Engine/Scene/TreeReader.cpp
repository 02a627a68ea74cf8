/*
 * Turns the tokenised lines of a template or scene file into a tree of objects under a holder, and
 * fills the fields of their components. Read keeps a stack of levels from the holder to the latest
 * object; indentation decides how far it is popped and so which object becomes the parent. Plain
 * values are set while the lines are read. Values with references wait until every line is read,
 * and Bind then fills the references that are still null by field name. Mistakes are collected and
 * reading goes on, so one bad value does not cost the rest of the file.
 */
#include "Engine/Scene/TreeReader.h"

#include "Engine/Scene/SleepingTree.h"

#include "Engine/Scene/EntityScene.h"
#include "Engine/Scene/Template.h"
#include "Engine/Scene/Values.h"

namespace Engine {

namespace {
// Shared by all readers. While it is empty, a value that SetObjectValue doesn't know itself is
// reported as a mistake.
Template::ObjectValue objectValues;

// Points the Ref to the object itself or to its first matching component.
bool PointTo(const RefType& type, void* ref, Object& object) {
    // The object is tried first. A Ref to a component refuses it, and the loop then offers the
    // components in their order.
    if (type.Set(ref, &object)) return true;
    for (Component* component : object.Components()) {
        if (type.Set(ref, component)) return true;
    }
    return false;
}

// "btnClose" and "BtnClose" are one name.
bool SameName(std::string_view a, std::string_view b) {
    auto lower = [](char c) { return c >= 'A' && c <= 'Z' ? char(c + 32) : c; };
    return a.size() == b.size() && !a.empty() && lower(a[0]) == lower(b[0]) && a.substr(1) == b.substr(1);
}

// Binds the Ref to the nearest descendant with that name and the right component.
bool BindByName(const RefType& type, void* ref, std::string_view name, Object& from) {
    // Searches breadth first, one whole level at a time, so that a near object wins over a deeper
    // one of the same name. An object with the right name but without a matching component is
    // passed over and the search goes on below it.
    std::vector<Object*> level(from.Children().begin(), from.Children().end());
    while (!level.empty()) {
        std::vector<Object*> next;
        for (Object* object : level) {
            if (SameName(object->Name, name) && PointTo(type, ref, *object)) return true;
            next.insert(next.end(), object->Children().begin(), object->Children().end());
        }
        level = std::move(next);
    }
    // A component on the same object, for a field named after its class.
    for (Component* component : from.Components()) {
        if (SameName(component->Class().Name, name) && type.Set(ref, component)) return true;
    }
    return false;
}

// A list of Refs gets the children of the object with its name.
void BindList(const TypeInfo& list, const RefType& element, void* value, std::string_view name, Object& from) {
    Ref<Object> parent;
    // A list that already has elements, for example from the file, is left alone.
    if (list.Count(value) != 0 || !BindByName(*FindRefType(TypeOf<Ref<Object>>()), &parent, name, from)) return;
    for (Object* child : parent->Children()) {
        AnyValue ref(list.ElementType());
        // Children without the component are left out, so an index in the list may differ from the
        // sibling index.
        if (PointTo(element, ref.Get(), *child)) list.Insert(value, nullptr, ref.Get());
    }
}
} // namespace

void Template::SetObjectValues(ObjectValue read) { objectValues = std::move(read); }

void Template::Bind(Object& root) {
    for (Component* component : root.Components()) {
        void* fields = component->Class().FieldsOf(*component);
        for (const FieldInfo& field : component->Class().Fields().Fields) {
            const TypeInfo& type = field.Type();
            if (const RefType* ref = FindRefType(type)) {
                // Only null references are bound, which keeps those that the file or a copied
                // template has set.
                if (!ref->Get(field.In(fields))) BindByName(*ref, field.In(fields), field.Name, root);
            } else if (type.Shape == Shape::List && type.Insert) {
                if (const RefType* element = FindRefType(type.ElementType()))
                    BindList(type, *element, field.In(fields), field.Name, root);
            }
        }
    }
    // Each object searches below itself, so equal field names in two branches find their own
    // objects.
    for (Object* child : root.Children()) Bind(*child);
}

void TreeReader::Read(const std::vector<TreeLine>& lines) {
    for (const TreeLine& line : lines) {
        // For an object line, levels of the same or greater depth are popped, which leaves the
        // parent on top. A "+" line counts as one column deeper, so the object at its own depth
        // stays: with `offers` at column 4 and "+" at column 4, 4 >= 5 is false, while a child of
        // `offers` at column 8 is popped. The holder at the bottom is never popped.
        bool more = line.Words[0].Text == "+" && !line.Words[0].Quoted;
        while (levels.size() > 1 && levels.back().Depth >= line.Depth + more) levels.pop_back();
        if (!more)
            ReadObject(line);
        else if (levels.size() > 1)
            ReadComponents(*levels.back().Object, line, 1, levels.back().Named);
        else
            mistakes.Add(line.Number, "\"+\" needs an object above it");
    }
    // References are set only now because they may name objects further down in the file.
    for (const LateValue& value : late) {
        Try(value.Word, value.Line, [&] { SetField(*value.Component, *value.Field, value.Word, value.Line); });
    }
    // Must come after the late values, since it takes each null reference for one that the file
    // did not set.
    Template::Bind(*levels.front().Object);
}

void TreeReader::ReadObject(const TreeLine& line) {
    const TreeWord& name = line.Words[0];
    if (!name.Key.empty()) return mistakes.Add(line.Number, "a line begins with the name of an object");
    // The holder counts as one level, so 100 objects can be nested below it.
    if (levels.size() > MaxDepth) return mistakes.Add(line.Number, "this is too deep in the tree");
    // This reference into the vector must not be used after the push_back at the end, which may
    // move the levels.
    Level& level = levels.back();
    Object& parent = *level.Object;
    Object* object = nullptr;
    // Climbs from the found object to the direct child of the parent that contains it. The first
    // `Copied` children came with the instance: if it brought one child `icon`, that has index 0 <
    // 1 and is changed. An object that the file itself added has index 1 or more, so a second line
    // of the same name creates a second object.
    if (Object* found = level.Copied ? parent.Find(name.Text) : nullptr) {
        // Changes only objects that came with the instance; the file's own objects may have the same name.
        Object* top = found;
        while (top->Parent() && top->Parent() != &parent) top = top->Parent();
        if (static_cast<size_t>(top->SiblingIndex()) < level.Copied) object = found;
    }
    size_t next = 1;
    // Inside an instance, an object that already exists is not copied again; the address is
    // skipped and the rest of the line changes the object. The limit on `next` covers a "<" at the
    // end of the line.
    if (line.Words.size() > 1 && line.Words[1].Text == "<" && !line.Words[1].Quoted) {
        std::string_view address = line.Words.size() > 2 ? std::string_view(line.Words[2].Text) : "";
        if (!object) object = CopyTemplate(line, address, parent);
        next = std::min<size_t>(3, line.Words.size());
    }
    // Also reached when the template could not be copied: an empty object takes its place, so that
    // the lines below still have their parent.
    if (!object) object = &Object::Create(name.Text, &parent);
    std::vector<Component*> named;
    ReadComponents(*object, line, next, named);
    // The children are counted after the components were read, so that children created by a
    // component count as copied too and can be changed by the following lines.
    levels.push_back({line.Depth, object, object->Children().size(), std::move(named)});
}

Object* TreeReader::CopyTemplate(const TreeLine& line, std::string_view address, Object& parent) {
    auto source = Assets::Load<Template>(address);
    if (!source.Succeeded()) {
        // A source that is valid but not done is still being loaded further up the call chain,
        // which means that the templates contain each other.
        mistakes.Add(line.Number, Format("\"{0}\" cannot be copied here{1}", address,
                                         source.IsValid() && !source.IsDone() ? ": it contains this file" : ""));
        return nullptr;
    }
    Object& copy = source->Instantiate(&parent);
    // The copy is named by this line and not by the template, because references are bound by that
    // name.
    copy.Name = line.Words[0].Text;
    return &copy;
}

void TreeReader::ReadComponents(Object& object, const TreeLine& line, size_t firstWord,
                                std::vector<Component*>& named) {
    // For a "+" line `named` already holds components of earlier lines. Comparing with `before`
    // tells whether this line has named one; until then its values belong to the object.
    const size_t before = named.size();
    bool skipping = false;
    for (size_t i = firstWord; i < line.Words.size(); ++i) {
        const TreeWord& word = line.Words[i];
        if (word.Key.empty()) {
            const ComponentClass* type = ComponentClass::Find(word.Text);
            // Values after an unknown component are skipped without further mistakes, until the
            // next known component. Otherwise they would end up in the component before it.
            skipping = !type;
            if (!type) {
                mistakes.Add(line.Number, Format("there is no component \"{0}\"", word.Text));
                continue;
            }
            // A component that came with the instance, or was added by another component, is changed and not added
            // again.
            Component* component = nullptr;
            // Takes the first component of exactly this class that the file hasn't named yet. If
            // an instance brings one Image, the first `Image` in the file changes it and a second
            // `Image` adds another.
            for (Component* there : object.Components()) {
                bool isNew = std::find(named.begin(), named.end(), there) == named.end();
                if (!component && isNew && &there->Class() == type) component = there;
            }
            named.push_back(component ? component : &object.Add(*type));
        } else if (!skipping) {
            // Each value has its own Try, so the words after a failed one are still read.
            Try(word, line.Number, [&] {
                if (named.size() == before)
                    SetObjectValue(object, word, line.Number);
                else
                    SetValue(*named.back(), word, line.Number);
            });
        }
    }
}

template<class F> void TreeReader::Try(const TreeWord& word, int line, F&& set) {
    try {
        set();
    } catch (const std::exception& error) {
        // ReadValue returns false for most bad texts but throws for invalid JSON; both end as a
        // mistake in the same line of the log.
        mistakes.Add(line, Format("{0}={1} cannot be read: {2}", word.Key, word.Text, error.what()));
    }
}

void TreeReader::SetObjectValue(Object& object, const TreeWord& word, int line) {
    bool active = true, read = true;
    int section = 0;
    Vector3 vector;
    // The key and a successful parse are tested together. A known key with an unreadable value
    // therefore falls through to `objectValues` and is reported if that refuses it too.
    if (word.Key == "active" && ReadValue(word.Text, active))
        object.SetActive(active);
    else if (word.Key == "position" && ReadValue(word.Text, vector))
        object.SetLocalPosition(vector);
    else if (word.Key == "rotation" && ReadValue(word.Text, vector))
        object.SetLocalEuler(vector);
    else if (word.Key == "scale" && ReadValue(word.Text, vector))
        object.SetLocalScale(vector);
    else if (word.Key == "section" && ReadValue(word.Text, section))
        static_cast<SectionNumber&>(object.Add(DefineComponent<SectionNumber>())).Value = section;
    else
        read = objectValues && objectValues(object, word.Key, word.Text);
    if (!read) mistakes.Add(line, Format("an object has no value {0}={1}", word.Key, word.Text));
}

void TreeReader::SetValue(Component& component, const TreeWord& word, int line) {
    const FieldInfo* field = component.Class().Fields().FindField(word.Key, true);
    if (field) {
        // The word is copied into `late`, but component and field are kept as pointers, so the
        // component must live until Read has ended.
        if (HoldsRefs(field->Type()))
            late.push_back({&component, field, word, line});
        else
            SetField(component, *field, word, line);
    } else if (bool on = true; word.Key == "enabled" && ReadValue(word.Text, on)) {
        // Reached only if the class has no field of that name; a field `enabled` takes precedence.
        component.SetEnabled(on);
    } else {
        mistakes.Add(line, Format("{0} has no value \"{1}\"", component.Class().Name, word.Key));
    }
}

void TreeReader::SetField(Component& component, const FieldInfo& field, const TreeWord& word, int line) {
    // Names are resolved from the component's own object, which is why ReadValue gets a function
    // bound to this component.
    auto find = [&](const RefType& type, void* ref, std::string_view name) {
        return FindReference(component, type, ref, name);
    };
    if (!ReadValue(field.Type(), field.In(component.Class().FieldsOf(component)), word.Text, find)) {
        mistakes.Add(line, Format("{0}={1} does not fit {2}", word.Key, word.Text, component.Class().Name));
    }
}

bool TreeReader::FindReference(Component& from, const RefType& type, void* ref, std::string_view name) const {
    Object &near = from.Owner(), &all = *levels.front().Object;
    if (name == "none") return type.Set(ref, nullptr);
    // Looks around the component's object first and then in the whole file, so that two instances
    // with equal names inside refer to their own parts. A candidate without the required component
    // is passed over for the next one.
    for (Object* found : {near.Find(name), near.FindBelow(name), all.Find(name), all.FindBelow(name)}) {
        if (found && PointTo(type, ref, *found)) return true;
    }
    return false;
}

void ReadSceneFile(Object& holder, const std::string& file) {
    // Declared outside the try block, so that a file that can't be read is also added to it and
    // logged when the function ends.
    Mistakes mistakes(file);
    try {
        std::string text = Assets::ReadText(file);
        TreeReader(holder, mistakes).Read(SplitTree(text, mistakes));
        if (holder.Children().empty()) mistakes.Add(1, "there is no object in it");
    } catch (const std::exception& error) { mistakes.Add(1, error.what()); }
}

} // namespace Engine
