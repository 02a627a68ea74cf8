#pragma once
// Internal to the plain layout: creates and binds the widgets that a view class declares, without arranging them.

#include "Engine/Scene/Object.h"

namespace Engine {

// A declared field and the object created for it.
struct Widget {
    Object* Made;
    std::string Name;  // readable name: "Enemy count"
    std::string Words; // the same in lower case, for searching
    std::string Field; // the field's name in lower case: "txtenemycount"
    bool Used = false;
};

bool HasAny(std::string_view text, std::initializer_list<std::string_view> words);

class PlainWidgets {
public:
    PlainWidgets(Object& root, const ComponentClass& type) : root(root), type(type) {}
    std::vector<Widget> Make();

private:
    void MakeWidget(const FieldInfo& field, const RefType& ref, void* value);
    void MakeList(const FieldInfo& field, const RefType& element);
    Object* MakeOne(Object& parent, std::string_view name, const ComponentClass& widget);
    Object& MakeView(Object& parent, std::string_view name, const ComponentClass& view);
    void MakeButtonOfParts(Object& button, const ComponentClass& type);
    void Note(Object& made, const FieldInfo& field);
    void JoinButtonParts();

    Object& root;
    const ComponentClass& type;
    std::vector<Widget> widgets;
    std::vector<const ComponentClass*> ownEffects; // components of the view's own root that fields refer to
};

} // namespace Engine
