#pragma once
// Turns the lines of a template or a scene into objects that sleep. Only this module includes it.

#include "Engine/Scene/Object.h"
#include "Engine/Scene/TreeText.h"

namespace Engine {

class TreeReader {
public:
    // What stands at the left edge of the text becomes a child of `holder`, which belongs to no scene.
    TreeReader(Object& holder, Mistakes& mistakes) : mistakes(mistakes) { levels.push_back({0, &holder, 0}); }
    void Read(const std::vector<TreeLine>& lines);

private:
    static constexpr size_t MaxDepth = 100;
    struct Level {
        size_t Depth;
        Engine::Object* Object;
        size_t Copied; // how many of its first children came with another template or with a component
        std::vector<Component*> Named{}; // by the file, so far
    };
    // A value with references, set when all objects are there.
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
    std::vector<Level> levels; // from the holder to the last object
    std::vector<LateValue> late;
};

// The objects of a scene's file. Whatever is wrong with it is logged in one line.
void ReadSceneFile(Object& holder, const std::string& file);

} // namespace Engine
