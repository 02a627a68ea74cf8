#pragma once
// Scene graph node with components: screens, buttons, figures, cameras. A child moves, hides and is destroyed with its
// parent.
//
//     Object& panel = Object::Create("Panel", &canvas);
//     auto& button = panel.Add<Button>();
//     Text* label = panel.Find("btnBuy/label")->Get<Text>();
//     Object& copy = panel.Copy(&list);
//     panel.Destroy();                        // at the end of this frame; a Ref to it becomes null at once
//
// Objects are owned by their parents, the topmost by their scene. A destroyed object keeps its memory until the end of
// the frame, so a button may destroy its own screen while it is pressed.

#include "Engine/Async/Cancel.h"
#include "Engine/Base/Math.h"
#include "Engine/Scene/Component.h"

namespace Engine {

class Scene;
enum class Keep { Local, World }; // what stays the same under a new parent: the local or the world transform

class Object final : public Living {
public:
    // Without a parent it belongs to the root of the active scene.
    static Object& Create(std::string_view name, Object* parent = nullptr);
    // Copies the whole tree with the REFLECT fields of its components; references within the tree point into the copy.
    // If it is active, it is awake when this returns.
    Object& Copy(Object* parent = nullptr) const;
    void Destroy();
    void DestroyNow(); // OnDisable and OnDestroy run within the call
    void DestroyChildren() const;

    std::string Name;

    void SetActive(bool active);
    bool IsSetActive() const { return switchedOn; }
    bool IsActive() const { return active; } // including all parents

    // ---- Tree

    Object* Parent() const;                                        // null at the root of a scene
    std::span<Object* const> Children() const { return children; } // destroyed ones stay until the end of the frame
    Object* Child(size_t index) const { return index < children.size() ? children[index] : nullptr; }
    void SetParent(Object* parent, Keep keep = Keep::Local); // null: the root of the active scene
    int SiblingIndex() const;
    void SetSiblingIndex(int index); // the first child is drawn behind the others
    void SetAsFirst() { SetSiblingIndex(0); }
    void SetAsLast() { SetSiblingIndex(INT32_MAX); }
    bool IsInside(const Object& other) const; // true for the object itself
    Engine::Scene& Scene() const;
    void KeepThroughLoads(); // moves to the root of the scene that is never unloaded

    // By path "a/b/c", also through inactive children.
    Object* Find(std::string_view path) const;
    // The first descendant of that name.
    Object* FindBelow(std::string_view name) const;
    std::string Path() const; // from the root of its scene, for messages

    // ---- Components

    // T may also be a base class or an interface. Searches are depth-first, parents before children.
    template<class T> T& Add() { return static_cast<T&>(Add(ClassOf<T>())); }
    Component& Add(const ComponentClass& type);
    template<class T> T& Require() { // returns the existing one, or adds it
        T* found = Get<T>();
        return found ? *found : Add<T>();
    }
    void Remove(Component& component);
    std::span<Component* const> Components() const { return components; }

    template<class T> T* Get() const {
        for (Component* component : components) {
            if (T* found = As<T>(component)) return found;
        }
        return nullptr;
    }
    // Both searches start with the object itself.
    template<class T> T* GetInChildren(bool withInactive = false) const {
        T* found = nullptr;
        VisitBelow(withInactive, [&](Component* component) { return (found = As<T>(component)) != nullptr; });
        return found;
    }
    template<class T> T* GetInParents(bool withInactive = false) const {
        for (const Object* at = this; at; at = at->Parent()) {
            if (!at->active && !withInactive) continue;
            if (T* found = at->Get<T>()) return found;
        }
        return nullptr;
    }
    template<class T> std::vector<T*> GetAllInChildren(bool withInactive = false) const {
        std::vector<T*> all;
        VisitBelow(withInactive, [&](Component* component) {
            if (T* found = As<T>(component)) all.push_back(found);
            return false;
        });
        return all;
    }

    // ---- Transform

    Vector3 LocalPosition() const { return localPosition; }
    Quaternion LocalRotation() const { return localRotation; }
    Vector3 LocalEuler() const { return localRotation.ToEuler(); } // degrees from 0 to 360
    Vector3 LocalScale() const { return localScale; }
    void SetLocalPosition(Vector3 position);
    void SetLocalRotation(Quaternion rotation);
    void SetLocalEuler(Vector3 degrees) { SetLocalRotation(Quaternion::Euler(degrees)); }
    void SetLocalScale(Vector3 scale);

    Vector3 Position() const { return WorldMatrix().T; }
    Quaternion Rotation() const;
    Vector3 Euler() const { return Rotation().ToEuler(); }
    Vector3 Scale() const; // product of all parents' scales and its own
    void SetPosition(Vector3 position);
    void SetRotation(Quaternion rotation);
    void SetEuler(Vector3 degrees) { SetRotation(Quaternion::Euler(degrees)); }
    const Matrix4& WorldMatrix() const;

    // Token that cancels waits of tasks when this object is deactivated or destroyed:
    //     co_await Delay(0.2f, Owner().WhileActive());
    CancelToken WhileActive();

private:
    friend class Engine::Scene;
    friend class TreeCopy;
    friend class SleepingTree;
    friend struct SceneFrame;
    explicit Object(std::string_view name) : Name(name) {}
    ~Object() override;

    template<class T> static T* As(Component* component) {
        if constexpr (std::is_base_of_v<Component, T>) {
            if (typeid(*component) == typeid(T)) return static_cast<T*>(component);
            if constexpr (std::is_final_v<T>) return nullptr;
        }
        return dynamic_cast<T*>(component);
    }
    // Stops when f returns true.
    template<class F> bool VisitBelow(bool withInactive, F&& f) const {
        if (!active && !withInactive) return false;
        for (Component* component : components) {
            if (f(component)) return true;
        }
        for (Object* child : children) {
            if (child->IsAlive() == IsAlive() && child->VisitBelow(withInactive, f)) return true;
        }
        return false;
    }

    Component& Attach(const ComponentClass& type); // without OnAdded and Awake
    void Insert(Object& child);
    void Detach();
    void Refresh(); // after this object or a parent was activated or deactivated
    void MarkActive(bool on);
    void WakeAll();
    void EnableAll();
    void DieAll();
    void RunOnDestroy();
    void ChildrenChanged();
    void Moved();
    void ForgetWorldMatrix() const;

    Object* parent = nullptr; // the scene's hidden root for topmost objects
    Engine::Scene* rootOf = nullptr;
    std::vector<Object*> children;
    std::vector<Component*> components;
    std::unique_ptr<CancelSource> routines;

    Vector3 localPosition;
    Quaternion localRotation;
    Vector3 localScale{1, 1, 1};
    mutable Matrix4 world;
    mutable bool worldKnown = false;

    bool switchedOn = true, active = false, gone = false;
    bool hearsChildren = false, hearsMoves = false; // a component overrides OnChildrenChanged, or OnMoved
};

} // namespace Engine
