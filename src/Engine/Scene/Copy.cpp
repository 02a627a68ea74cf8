// Copies object trees: the way templates are instantiated.

#include "Engine/Scene/Object.h"

namespace Engine {

namespace {
// Fields of a component that are copied.
struct FieldPlan {
    const FieldInfo* Field;
    bool HoldsRefs;
};
// The list is built when a class is first copied. Fields without an Assign function are left out,
// so the copy keeps what its new component already has there. The returned reference survives
// later insertions, since an unordered_map doesn't move its values.
const std::vector<FieldPlan>& PlanOf(const ComponentClass& type) {
    static std::unordered_map<const ComponentClass*, std::vector<FieldPlan>> plans;
    auto [place, isNew] = plans.try_emplace(&type);
    if (isNew) {
        for (const FieldInfo& field : type.Fields().Fields) {
            if (field.Assign) place->second.push_back({&field, HoldsRefs(field.Type())});
        }
    }
    return place->second;
}
} // namespace

// Works in three passes over the source tree, tied together by `twin`, which leads from a copied
// object or component to its copy. All twins must exist before values are copied, as a reference
// may point to something later in the tree.
class TreeCopy {
public:
    // The copy has no parent yet, and none of its objects is awake.
    static Object& Make(const Object& source) {
        Object& copy = CopyObjects(source);
        CopyValues(source);
        // Twins left behind would make a later copy of another tree redirect its references into
        // this copy.
        Forget(source);
        return copy;
    }

private:
    static Object& CopyObjects(const Object& source) {
        Object& copy = *new Object(source.Name);
        source.twin = &copy;
        copy.switchedOn = source.switchedOn;
        copy.localPosition = source.localPosition;
        copy.localRotation = source.localRotation;
        copy.localScale = source.localScale;
        copy.components.reserve(source.components.size());
        for (size_t i = 0; i < source.components.size(); ++i) {
            Component& original = *source.components[i];
            // An earlier component may have added it already (Require).
            bool there = i < copy.components.size() && copy.components[i]->type == original.type;
            // If A adds B when attached, copying A from [A, B] already gives [A, B], and the next
            // step reuses that B instead of adding a second.
            Component& component = there ? *copy.components[i] : copy.Attach(*original.type);
            component.switchedOn = original.switchedOn;
            original.twin = &component;
        }
        copy.children.reserve(source.children.size());
        for (Object* child : source.children) {
            // In a living tree, dying children are left out. Their twin stays null, by which
            // CopyValues skips them.
            if (child->IsAlive() != source.IsAlive()) continue;
            Object& childCopy = CopyObjects(*child);
            childCopy.parent = &copy;
            copy.children.push_back(&childCopy);
        }
        return copy;
    }

    static void CopyValues(const Object& source) {
        for (Component* original : source.components) {
            auto& component = static_cast<Component&>(*original->twin);
            auto* from = static_cast<std::byte*>(original->type->FieldsOf(*original));
            auto* to = static_cast<std::byte*>(component.type->FieldsOf(component));
            for (auto [field, holdsRefs] : PlanOf(*original->type)) {
                field->Assign(field->In(to), field->In(from));
                if (holdsRefs) Redirect(field->Type(), field->In(to));
            }
            const TypeInfo& type = component.type->Fields();
            // The fields of this component are complete here, but those of later components and of
            // children are not copied yet.
            if (type.OnRead) type.OnRead(to);
        }
        for (Object* child : source.children) {
            if (child->twin) CopyValues(*child);
        }
    }

    // Redirects references that point into the source tree to the copy.
    static void Redirect(const TypeInfo& type, void* value) {
        if (!HoldsRefs(type)) return;
        if (const RefType* ref = FindRefType(type)) {
            Living* target = ref->Get(value);
            // A target without a twin wasn't copied, such as one outside the tree, so the copy
            // keeps referring to the original.
            if (target && target->twin) ref->Set(value, target->twin);
            return;
        }
        for (const FieldInfo& field : type.Fields) Redirect(field.Type(), field.In(value));
        if (type.Visit)
            VisitItems(type, value, [&](const void*, void* item) { Redirect(type.ElementType(), item); });
        else if (type.Shape == Shape::Maybe && type.Target(value))
            Redirect(type.ElementType(), type.Target(value));
    }

    static void Forget(const Object& source) {
        source.twin = nullptr;
        for (Component* component : source.components) component->twin = nullptr;
        for (Object* child : source.children) Forget(*child);
    }
};

Object& Object::Copy(Object* parent) const {
    Object& copy = TreeCopy::Make(*this);
    // Awake and OnEnable can run from here on, with all values and references in place.
    copy.SetParent(parent);
    return copy;
}

} // namespace Engine
