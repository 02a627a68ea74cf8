/*
 * Lets a Ref notice that its target is gone, and registers Ref types for code that knows a field
 * only by its TypeInfo. An object takes a mark from the free list when the first Ref asks for one.
 * Die makes the mark's number odd, and the destructor raises it to the next even number before the
 * mark is reused.
 */
#include "Engine/Scene/Ref.h"

namespace Engine {

namespace {
std::unordered_map<TypeKey, RefType>& RefTypes() {
    static auto& types = *new std::unordered_map<TypeKey, RefType>;
    return types;
}
} // namespace

// Marks are never freed, so every Ref can check its own at any time. They are reused with a higher number.
static std::vector<void*>& FreeMarks() {
    static auto& marks = *new std::vector<void*>;
    return marks;
}

Living::Mark& Living::GetMark() const {
    if (!mark) {
        if (FreeMarks().empty()) {
            constexpr size_t count = 256;
            static auto& blocks = *new std::vector<std::unique_ptr<Mark[]>>;
            Mark* block = blocks.emplace_back(new Mark[count]).get();
            for (size_t i = 0; i < count; ++i) FreeMarks().push_back(&block[i]);
        }
        mark = static_cast<Mark*>(FreeMarks().back());
        FreeMarks().pop_back();
        // A first Ref made after Die must read as null too.
        if (!alive) mark->Number |= 1;
    }
    return *mark;
}

void Living::Die() const {
    alive = false;
    if (mark) mark->Number |= 1;
}

Living::~Living() {
    if (!mark) return;
    // Both 4 and, after Die, 5 become 6, so a Ref that holds 4 doesn't match the mark's next
    // owner.
    mark->Number = (mark->Number | 1) + 1;
    FreeMarks().push_back(mark);
}

const RefType* FindRefType(const TypeInfo& type) {
    auto found = RefTypes().find(type.Key);
    return found == RefTypes().end() ? nullptr : &found->second;
}

bool HoldsRefs(const TypeInfo& type) {
    static std::unordered_map<TypeKey, bool> known;
    // Entered as false first, which ends the recursion for a type that contains itself.
    auto [place, isNew] = known.emplace(type.Key, false);
    if (!isNew) return place->second;
    bool holds = FindRefType(type) != nullptr;
    for (const FieldInfo& field : type.Fields) holds |= HoldsRefs(field.Type());
    if (type.ElementType) holds |= HoldsRefs(type.ElementType());
    // Looked up again, since the nested calls may rehash the map and invalidate `place`.
    return known[type.Key] = holds;
}

void Detail::AddRefType(TypeKey key, const RefType& type) { RefTypes().emplace(key, type); }

} // namespace Engine
