#pragma once
// Internal to this module. Parser for template and scene files: builds inactive objects.

#include "Engine/Scene/Object.h"
#include "Engine/Scene/TreeText.h"

namespace Engine {

class TreeReader {
public:
    // Root objects of the text become children of `holder`, which belongs to no scene.
    TreeReader(Object& holder, Mistakes& mistakes) : mistakes(mistakes) { levels.push_back({0, &holder, 0}); }
    void Read(const std::vector<TreeLine>& lines);

private:
    static constexpr size_t MaxDepth = 100;
    struct Level {
        size_t Depth;
        Engine::Object* Object;
        size_t Copied;                   // number of first children that came with another template or a component
        std::vector<Component*> Named{}; // components the file has named so far
    };
    // A value with references, set after all objects were created.
    struct LateValue {
        Engine::Component* Component;
        const FieldInfo* Field;
        TreeWord Word;
        int Line;
    };

    void ReadObject(const TreeLine& line);
    Object* CopyTemplate(const TreeLine& line, std::string_view address, Object& parent);
    void ReadComponents(Object& object, const TreeLine& line, size_t firstWord, std::vector<Component*>& named);
    template<class F> void Try(const TreeWord& word, int line, F&& set);
    void SetObjectValue(Object& object, const TreeWord& word, int line);
    void SetValue(Component& component, const TreeWord& word, int line);
    void SetField(Component& component, const FieldInfo& field, const TreeWord& word, int line);
    bool FindReference(Component& from, const RefType& type, void* ref, std::string_view name) const;

    Mistakes& mistakes;
    std::vector<Level> levels; // from `holder` to the latest object
    std::vector<LateValue> late;
};

} // namespace Engine
