/*
 * Keeps a tree of objects with their components and runs the components' callbacks as objects are
 * activated, changed or destroyed. `switchedOn` is an object's own switch; `active` also depends
 * on the parent and is updated by Refresh, which marks the whole tree, then wakes it, then enables
 * it. Destruction has two stages: Destroy marks the tree as dying and queues it, while DestroyNow
 * runs the last callbacks, detaches it and hands it to SceneFrame. World matrices are computed
 * when asked for and forgotten when something above them changes.
 */
#include "Engine/Scene/Object.h"

#include "Engine/Base/Log.h"
#include "Engine/Scene/Scene.h"
#include "Engine/Scene/SceneFrame.h"

namespace Engine {

namespace {
// Calls f for each item although f may change the list. After a change it starts again, so f must skip items that are
// done.
template<class T, class F> void VisitSafely(const std::vector<T*>& list, F&& f) {
    for (size_t i = 0; i < list.size();) {
        T* item = list[i];
        f(*item);
        // If f removes B from [A, B, C], position 1 holds C and the walk restarts at A. An item
        // appended at the end causes no restart, but is still reached because the size is read
        // each time.
        i = i < list.size() && list[i] == item ? i + 1 : 0;
    }
}
} // namespace

Object& Object::Create(std::string_view name, Object* parent) {
    Object& object = *new Object(name);
    object.SetParent(parent);
    return object;
}

// Runs no callbacks and doesn't leave the parent's list; DestroyNow does both.
Object::~Object() {
    for (Object* child : children) delete child;
    for (Component* component : components) delete component;
}

// ---- Life cycle

void Object::Destroy() {
    if (!IsAlive()) return;
    DieAll();
    SceneFrame::Current().Dying.push_back(this);
}

// The order matters: components are refreshed as inactive before OnDestroy runs, and the object is
// detached only afterwards, so the callbacks still find its parent. `gone` stops a second call,
// also one made from these callbacks.
void Object::DestroyNow() {
    if (std::exchange(gone, true)) return;
    DieAll();
    MarkActive(false);
    EnableAll();
    RunOnDestroy();
    Detach();
    SceneFrame::Current().Gone.push_back(this);
}

void Object::DestroyChildren() const {
    // Destroy only marks and queues, so the list doesn't change during the loop.
    for (Object* child : children) child->Destroy();
}

void Object::DieAll() {
    Die();
    for (Component* component : components) component->Die();
    for (Object* child : children) child->DieAll();
}

void Object::RunOnDestroy() {
    gone = true;
    VisitSafely(components, [](Component& component) {
        // VisitSafely may come back to a component. Clearing `awake` before the call keeps
        // OnDestroy from running twice.
        if (std::exchange(component.awake, false)) RunStep(component, &Component::OnDestroy, "OnDestroy");
    });
    VisitSafely(children, [](Object& child) {
        if (!child.gone) child.RunOnDestroy();
    });
}

void Object::SetActive(bool on) {
    if (switchedOn == on) return;
    switchedOn = on;
    Refresh();
    if (parent) parent->ChildrenChanged();
}

void Object::Refresh() {
    // A dying object can stay active until it is destroyed, but an inactive one cannot become
    // active any more. Without a parent the result is false.
    bool on = switchedOn && parent && parent->active && (IsAlive() || active);
    if (on == active) {
        if (!on) EnableAll(); // an OnDisable may have moved it out of a tree that is being deactivated
        return;
    }
    MarkActive(on);
    if (on) WakeAll();
    EnableAll();
}

void Object::MarkActive(bool on) {
    active = on;
    for (Object* child : children) {
        // A child already in the right state is skipped with everything below it. When the parent
        // goes on, a child that is switched off compares false with false and stays as it is.
        if (child->active != (on && child->switchedOn)) child->MarkActive(!child->active);
    }
}

// Awakes all components before the first is enabled, so that OnEnable can rely on the whole tree.
void Object::WakeAll() {
    if (!active) return;
    VisitSafely(components, [](Component& component) { component.Wake(); });
    VisitSafely(children, [this](Object& child) {
        child.WakeAll();
        // It moved to another parent in Awake, which doesn't enable it.
        if (child.parent != this && child.IsAlive()) child.EnableAll();
    });
}

void Object::EnableAll() {
    VisitSafely(components, [](Component& component) { component.Refresh(); });
    if (!active) routines.reset();
    VisitSafely(children, [](Object& child) { child.EnableAll(); });
}

CancelToken Object::WhileActive() {
    if (!routines) routines = std::make_unique<CancelSource>();
    CancelToken token = routines->Token();
    // An object that is inactive or dying drops the source at once, as EnableAll does on
    // deactivation, because no later deactivation may come to end it.
    if (!active || !IsAlive()) routines.reset();
    return token;
}

// ---- Tree

Object* Object::Parent() const { return parent && !parent->rootOf ? parent : nullptr; }

void Object::SetParent(Object* newParent, Keep keep) {
    Object& target = newParent ? *newParent : *Engine::Scene::Active().root;
    if (&target == parent || !IsAlive()) return;
    // IsInside is also true for the object itself, so this refuses to make it its own parent as
    // well.
    if (target.IsInside(*this)) {
        Log::Error("\"{0}\" cannot move into \"{1}\", which is a part of it", Path(), target.Path());
        return;
    }
    // World values are read before Detach and set after Insert, because the setters convert
    // through the current parent. Scale 6 under an outer scale of 2 becomes 3; an outer scale of 0
    // leaves 6.
    if (keep == Keep::World) {
        Vector3 position = Position(), scale = Scale(), outer = target.Scale();
        Quaternion rotation = Rotation();
        auto divide = [](float a, float b) { return b == 0 ? a : a / b; };
        Detach();
        target.Insert(*this);
        SetLocalScale({divide(scale.x, outer.x), divide(scale.y, outer.y), divide(scale.z, outer.z)});
        SetRotation(rotation);
        SetPosition(position);
    } else {
        Detach();
        target.Insert(*this);
    }
    Refresh();
    // New children of a destroyed object are destroyed with it.
    if (target.gone)
        DestroyNow();
    else if (!target.IsAlive())
        DieAll();
}

void Object::Insert(Object& child) {
    child.parent = this;
    children.push_back(&child);
    child.ForgetWorldMatrix();
    ChildrenChanged();
}

void Object::Detach() {
    if (!parent) return;
    std::erase(parent->children, this);
    // The link is cleared before the callback, so OnChildrenChanged finds the removal complete on
    // both sides.
    std::exchange(parent, nullptr)->ChildrenChanged();
}

int Object::SiblingIndex() const {
    if (!parent) return 0;
    return static_cast<int>(std::find(parent->children.begin(), parent->children.end(), this) -
                            parent->children.begin());
}

void Object::SetSiblingIndex(int index) {
    if (!parent) return;
    auto& siblings = parent->children;
    int from = SiblingIndex(), to = std::clamp(index, 0, static_cast<int>(siblings.size()) - 1);
    if (from == to) return;
    auto at = siblings.begin();
    // Shifts only the siblings in between: in [A, B, C, D], moving 0 to 2 gives [B, C, A, D], and
    // moving 3 to 1 gives [A, D, B, C].
    if (from < to)
        std::rotate(at + from, at + from + 1, at + to + 1);
    else
        std::rotate(at + to, at + from, at + from + 1);
    parent->ChildrenChanged();
}

bool Object::IsInside(const Object& other) const {
    const Object* at = this;
    while (at && at != &other) at = at->parent;
    return at != nullptr;
}

Scene& Object::Scene() const {
    const Object* top = this;
    while (top->parent) top = top->parent;
    return top->rootOf ? *top->rootOf : Engine::Scene::Active();
}

void Object::KeepThroughLoads() { SetParent(Engine::Scene::Permanent().root, Keep::World); }

void Object::ChildrenChanged() {
    if (!hearsChildren) return;
    for (size_t i = 0; i < components.size(); ++i) {
        if (components[i]->awake) RunStep(*components[i], &Component::OnChildrenChanged, "OnChildrenChanged");
    }
}

Object* Object::Find(std::string_view path) const {
    const Object* at = this;
    while (at && !path.empty()) {
        std::string_view name = path.substr(0, path.find('/'));
        // For "a/b" this cuts "a/" and then "b"; the minimum covers the last name, which has no
        // slash behind it.
        path.remove_prefix(std::min(name.size() + 1, path.size()));
        const Object* next = nullptr;
        for (Object* child : at->children) {
            if (child->Name == name && child->IsAlive() == at->IsAlive()) {
                // The first match is final: if two children are called "a" and only the second has
                // a "b", "a/b" isn't found.
                next = child;
                break;
            }
        }
        at = next;
    }
    return const_cast<Object*>(at);
}

Object* Object::FindBelow(std::string_view name) const {
    for (Object* child : children) {
        if (child->IsAlive() != IsAlive()) continue;
        if (child->Name == name) return child;
        if (Object* found = child->FindBelow(name)) return found;
    }
    return nullptr;
}

std::string Object::Path() const { return Parent() ? Parent()->Path() + "/" + Name : Name; }

// ---- Components

Component& Object::Attach(const ComponentClass& type) {
    Component& component = *type.Create();
    component.owner = this;
    component.type = &type;
    components.push_back(&component);
    hearsChildren |= type.HearsChildren;
    hearsMoves |= type.HearsMoves;
    // The component is already in the list, so others that it adds here come after it. Waking is
    // left to the caller, since TreeCopy has to fill in the values first.
    component.OnAdded();
    return component;
}

Component& Object::Add(const ComponentClass& type) {
    Component& component = Attach(type);
    component.Wake();
    component.Refresh();
    return component;
}

void Object::Remove(Component& component) {
    if (!component.IsAlive() || component.owner != this) return;
    component.Die();
    component.SetEnabled(false);
    if (std::exchange(component.awake, false)) RunStep(component, &Component::OnDestroy, "OnDestroy");
    std::erase(components, &component);
    SceneFrame::Current().GoneComponents.push_back(&component);
}

// ---- Transform

void Object::SetLocalPosition(Vector3 position) {
    localPosition = position;
    Moved();
}

void Object::SetLocalRotation(Quaternion rotation) {
    localRotation = rotation;
    ForgetWorldMatrix();
}

void Object::SetLocalScale(Vector3 scale) {
    localScale = scale;
    ForgetWorldMatrix();
}

// Reached through SetLocalPosition. Rotation, scale and moves of a parent only outdate the matrix
// and don't call OnMoved.
void Object::Moved() {
    ForgetWorldMatrix();
    if (!hearsMoves) return;
    for (size_t i = 0; i < components.size(); ++i) components[i]->OnMoved();
}

// If this matrix is outdated, so are those of all children.
void Object::ForgetWorldMatrix() const {
    // Can stop here because WorldMatrix computes the parent's matrix along with its own: below an
    // outdated matrix there is no known one.
    if (!std::exchange(worldKnown, false)) return;
    for (Object* child : children) child->ForgetWorldMatrix();
}

const Matrix4& Object::WorldMatrix() const {
    if (!worldKnown) {
        Matrix4 local = Matrix4::Trs(localPosition, localRotation, localScale);
        world = parent ? parent->WorldMatrix() * local : local;
        worldKnown = true;
    }
    return world;
}

// Not taken from the matrix, which has no rotation if a scale is 0.
Quaternion Object::Rotation() const { return parent ? parent->Rotation() * localRotation : localRotation; }
Vector3 Object::Scale() const { return parent ? parent->Scale() * localScale : localScale; }

void Object::SetPosition(Vector3 position) {
    SetLocalPosition(parent ? Inverse(parent->WorldMatrix()).Point(position) : position);
}
void Object::SetRotation(Quaternion rotation) {
    SetLocalRotation(parent ? Inverse(parent->Rotation()) * rotation : rotation);
}

} // namespace Engine
