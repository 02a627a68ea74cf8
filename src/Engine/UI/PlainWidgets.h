#pragma once
// The widgets that a view class declares, made and bound, but not yet in their places. Only the plain layout includes
// it.

#include "Engine/Scene/Object.h"

namespace Engine {

// One declared field with the object made for it.
struct Widget {
    Object* Made;
    std::string Name;  // readable: "Enemy count"
    std::string Words; // the same in small letters, to look for meanings
    std::string Field; // "txtenemycount"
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
    std::vector<const ComponentClass*> ownEffects; // that fields name on the view's own object
};

} // namespace Engine
