/*
 * Copies an object and all it holds into raw memory blocks, and later turns these bytes into JSON.
 * The Writer follows a Plan, a list of steps computed once per type, while the Reader walks the
 * TypeInfo itself. The bytes don't describe themselves, so both must visit the same values in the
 * same order and with the same sizes; a change to one side needs the same change on the other.
 * Type pointers and some names are stored as raw addresses, so the blocks have a meaning only
 * inside the running process.
 */
#include "Kit/DataManager/RecordSnapshot.h"

#include "Engine/Base/Clock.h"
#include "Engine/Base/Error.h"
#include "Engine/Base/Log.h"
#include "Engine/Data/JsonObjects.h"

namespace Kit {

namespace {

// Prefix byte of a pointer's target, and of a value that can't be written.
enum class Mark : char { None, Declared, Derived, Unknown };

// Writer and Reader both ask this whether a value is stored as its raw bytes, so they can't
// disagree. Of the types with a text form only DateTime and TimeSpan qualify, and a ToJson
// converter rules out even a number.
bool IsPlain(const TypeInfo& type) {
    if (type.ToJson) return false;
    if (type.ToText) return type.Key == KeyOf<DateTime>() || type.Key == KeyOf<TimeSpan>();
    return type.Shape == Shape::Bool || type.Shape == Shape::Int || type.Shape == Shape::Float ||
           type.Shape == Shape::Enum;
}

// Copy plan of a class, computed once: adjacent members with plain values are merged into one block, and members of
// nested objects are in the same list.
struct Plan;
// One action of a plan. Offset counts from the start of the object that the plan describes, Size
// matters to Copy alone, and Element and Key are the plans for items or targets and for map keys.
struct Step {
    enum Kind : uint8_t { Copy, String, Text, Custom, List, Map, Target, Computed, Unknown } What;
    uint32_t Offset, Size = 0;
    const TypeInfo* Type = nullptr;
    const Plan *Element = nullptr, *Key = nullptr;
};
struct Plan {
    std::vector<Step> Steps;

    // Main thread only.
    static const Plan& Of(const TypeInfo& type) {
        // Plans are held by pointer and never removed, so the addresses kept in steps stay valid
        // while the map grows.
        static std::unordered_map<const TypeInfo*, std::unique_ptr<Plan>> plans;
        auto& plan = plans[&type];
        if (plan) return *plan;
        Plan& made = *(plan = std::make_unique<Plan>()); // before Add: a class may contain itself
        made.Add(type, 0);
        return made;
    }

private:
    void Add(const TypeInfo& type, uint32_t offset) {
        if (IsPlain(type)) {
            // Two 4-byte numbers at offsets 0 and 4 become one copy of 8 bytes. A bool at 0 and a
            // number at 4 stay two steps, because the Reader takes values without the padding
            // between them.
            bool joins =
                !Steps.empty() && Steps.back().What == Step::Copy && Steps.back().Offset + Steps.back().Size == offset;
            if (!joins) Steps.push_back({Step::Copy, offset});
            Steps.back().Size += type.Size;
        } else if (type.ToJson || type.ToText) {
            Steps.push_back({Step::Custom, offset, 0, &type});
        } else if (type.Shape == Shape::Text) {
            Steps.push_back({type.Key == KeyOf<std::string>() ? Step::String : Step::Text, offset, 0, &type});
        } else if (type.Shape == Shape::Class) {
            // Offsets add up: a member at 8 in an object at 16 becomes a step at 24.
            for (const FieldInfo& field : type.Fields) Add(field.Type(), offset + field.Offset);
            // After the fields, which is where ReadMembers expects computed members.
            if (type.VisitComputed) Steps.push_back({Step::Computed, offset, 0, &type});
        } else if (type.Shape == Shape::List) {
            // If a class holds a list of itself, the element's plan is still being filled here.
            // Only its address is taken, so that does no harm.
            Steps.push_back({Step::List, offset, 0, &type, &Of(type.ElementType())});
        } else if (type.Shape == Shape::Map) {
            Steps.push_back({Step::Map, offset, 0, &type, &Of(type.ElementType()), &Of(type.KeyType())});
        } else if (type.Shape == Shape::Maybe || type.Shape == Shape::Shared) {
            Steps.push_back({Step::Target, offset, 0, &type, &Of(type.ElementType())});
        } else {
            Steps.push_back({Step::Unknown, offset, 0, &type});
        }
    }
};

class Writer {
public:
    explicit Writer(std::vector<RecordSnapshot::Block>& blocks) : blocks(blocks) {}
    ~Writer() { CloseBlock(); }

    void Write(const Plan& plan, const void* object) {
        // Objects that point to each other would recurse for ever.
        if (++depth > Json::MaxDepth) throw Error("A record is nested too deeply, or holds itself");
        for (const Step& step : plan.Steps) {
            const void* value = static_cast<const char*>(object) + step.Offset;
            switch (step.What) {
            case Step::Copy: Put(value, step.Size); break;
            case Step::String: PutText(*static_cast<const std::string*>(value)); break;
            case Step::Text: PutText(step.Type->GetText(value)); break;
            case Step::Custom: WriteCustom(*step.Type, value); break;
            case Step::List:
                // The count goes first, since it is the only thing that tells the Reader where the
                // items end.
                PutSize(step.Type->Count(value));
                VisitItems(*step.Type, value, [&](const void*, const void* item) { Write(*step.Element, item); });
                break;
            case Step::Map:
                PutSize(step.Type->Count(value));
                VisitItems(*step.Type, value, [&](const void* key, const void* item) {
                    Write(*step.Key, key);
                    Write(*step.Element, item);
                });
                break;
            case Step::Target: WriteTarget(step, value); break;
            case Step::Computed: WriteComputed(*step.Type, value); break;
            // Writes no byte, and the default case in Reader::Read takes none, so the two stay in
            // step.
            case Step::Unknown: Log::Error("{0} has no field list and isn't saved", step.Type->Name); break;
            }
        }
        --depth;
    }

private:
    static constexpr size_t BlockSize = 1 << 16;

    void CloseBlock() {
        if (!blocks.empty()) blocks.back().Used = at - blocks.back().Bytes.get();
    }
    void AddBlock(size_t size) {
        CloseBlock();
        // A value larger than BlockSize gets a block of its own size. What was free in the
        // previous block stays unused, and Used tells the Reader to stop before it.
        size_t room = std::max(size, BlockSize);
        blocks.push_back({std::unique_ptr<char[]>(new char[room])});
        at = blocks.back().Bytes.get();
        end = at + room;
    }
    // One Put never spans two blocks.
    void Reserve(size_t size) {
        if (static_cast<size_t>(end - at) < size) [[unlikely]]
            AddBlock(size);
    }
    void Put(const void* data, size_t size) {
        Reserve(size);
        // Most blocks are one number, which the compiler copies inline.
        if (size == 4)
            std::memcpy(at, data, 4);
        else if (size == 8)
            std::memcpy(at, data, 8);
        else
            std::memcpy(at, data, size);
        at += size;
    }
    template<class T> void PutValue(T value) { Put(&value, sizeof value); }
    void PutSize(size_t size) { PutValue(static_cast<uint32_t>(size)); }
    void PutText(std::string_view text) {
        // Length and characters are reserved together, so PutSize can't start a new block and the
        // memcpy below is sure to fit. "abc" takes 4 + 3 bytes.
        Reserve(text.size() + sizeof(uint32_t));
        PutSize(text.size());
        std::memcpy(at, text.data(), text.size());
        at += text.size();
    }

    // The type's converters run at once, while the live value can be read; only their text is
    // stored. ToJson goes before ToText, as in Reader::Read.
    void WriteCustom(const TypeInfo& type, const void* value) {
        if (!type.ToJson) return PutText(type.ToText(value));
        Json json;
        type.ToJson(value, json);
        PutText(json.ToText());
    }

    // Writes a mark and then the target, if there is one. A target of another class than the
    // declared one also gets its registered name, which becomes "$type", and its type getter, from
    // which the Reader learns the fields.
    void WriteTarget(const Step& step, const void* holder) {
        const TypeInfo &type = *step.Type, &declared = type.ElementType();
        const void* target = type.Target(holder);
        if (!target) return PutValue(Mark::None);
        if (type.DynamicType) {
            std::type_index id = type.DynamicType(target);
            if (id != std::type_index(*declared.StaticType)) {
                const Implementation* found = type.Implementations().Find(id);
                if (!found) {
                    Log::Error("A class isn't registered for {0} and isn't saved", declared.Name);
                    return PutValue(Mark::Unknown);
                }
                PutValue(Mark::Derived);
                PutText(found->Name);
                PutValue(found->Type);
                // The offsets of this plan count from the start of the derived object, hence the
                // Cast.
                return Write(Plan::Of(found->Type()), found->Cast(target));
            }
        }
        PutValue(Mark::Declared);
        Write(*step.Element, target);
    }

    // The number of computed members isn't known beforehand, so each is preceded by true and the
    // list ends with false. The value is copied during the callback and may be temporary, but the
    // name is stored as a view: its characters must outlive the snapshot.
    void WriteComputed(const TypeInfo& type, const void* object) {
        type.VisitComputed(object, this,
                           [](void* context, std::string_view name, const TypeInfo& type, const void* value) {
                               auto& self = *static_cast<Writer*>(context);
                               self.PutValue(true);
                               self.PutValue(name);
                               self.PutValue(&type);
                               self.Write(Plan::Of(type), value);
                           });
        PutValue(false);
    }

    std::vector<RecordSnapshot::Block>& blocks;
    char *at = nullptr, *end = nullptr;
    int depth = 0;
};

// Reads the block in the order in which it was written.
class Reader {
public:
    explicit Reader(const std::vector<RecordSnapshot::Block>& blocks) : next(blocks.data()) {}

    // None for a value that can't be written.
    std::optional<Json> Read(const TypeInfo& type) {
        if (IsPlain(type)) {
            // Values lie unaligned in the block, so each is copied out before use. A plain type
            // must fit into these 16 bytes.
            alignas(16) char value[16];
            std::memcpy(value, Take(type.Size), type.Size);
            return ToJson(type, value);
        }
        if (type.ToJson) return Json::Parse(TakeText());
        if (type.ToText) return Json(TakeText());
        switch (type.Shape) {
        case Shape::Text: return Json(TakeText());
        case Shape::Maybe:
        case Shape::Shared: return ReadTarget(type);
        case Shape::Class: {
            Json json = Json::Object();
            ReadMembers(type, json);
            return json;
        }
        case Shape::List: {
            Json json = Json::List();
            for (auto left = TakeValue<uint32_t>(); left > 0; --left) {
                // An item that can't be written is left out, and those after it move up.
                if (auto item = Read(type.ElementType())) json.Add(std::move(*item));
            }
            return json;
        }
        case Shape::Map: {
            Json json = Json::Object();
            for (auto left = TakeValue<uint32_t>(); left > 0; --left) {
                // Key and item are both read before either is tested: their bytes must be consumed
                // even if the pair is dropped.
                auto key = Read(type.KeyType());
                auto item = Read(type.ElementType());
                if (key && item) {
                    // Member names are text in JSON, so the number 7 as a key becomes "7".
                    json.Members().push_back({key->IsText() ? key->AsText() : key->ToText(), std::move(*item)});
                }
            }
            return json;
        }
        default: return std::nullopt;
        }
    }

private:
    const char* Take(size_t size) {
        // Moves on only when the block is used up and bytes are wanted. An empty text at the very
        // end must not reach for a block that doesn't exist.
        if (at == end && size > 0) {
            at = next->Bytes.get();
            end = at + next++->Used;
        }
        return std::exchange(at, at + size);
    }
    template<class T> T TakeValue() {
        T value;
        std::memcpy(&value, Take(sizeof value), sizeof value);
        return value;
    }
    std::string_view TakeText() {
        auto size = TakeValue<uint32_t>();
        return {Take(size), size};
    }

    // A null pointer gives a JSON null, which keeps its place in a list. An unregistered class
    // gives no value at all and disappears from the list.
    std::optional<Json> ReadTarget(const TypeInfo& type) {
        switch (TakeValue<Mark>()) {
        case Mark::None: return Json();
        case Mark::Declared: return Read(type.ElementType());
        case Mark::Derived: {
            // The name was written before the type getter, so it must be taken in a statement of
            // its own.
            Json json = Json::Object({{"$type", TakeText()}});
            ReadMembers(TakeValue<TypeGetter>()(), json);
            return json;
        }
        case Mark::Unknown: break;
        }
        return std::nullopt;
    }

    void ReadMembers(const TypeInfo& type, Json& json) {
        auto add = [&](std::string_view name, std::optional<Json> value) {
            // Null members are omitted from the object, just like those that can't be written.
            if (value && !value->IsNull()) json.Members().push_back({std::string(name), std::move(*value)});
        };
        json.Members().reserve(json.Size() + type.Fields.size());
        for (const FieldInfo& field : type.Fields) add(field.Name, Read(field.Type()));
        if (!type.VisitComputed) return;
        while (TakeValue<bool>()) {
            // Name, type and value are taken in the order in which WriteComputed put them.
            auto name = TakeValue<std::string_view>();
            add(name, Read(*TakeValue<const TypeInfo*>()));
        }
    }

    const RecordSnapshot::Block* next;
    const char *at = nullptr, *end = nullptr;
};

} // namespace

RecordSnapshot::RecordSnapshot(const TypeInfo& type, const void* record) : type(&type) {
    // The temporary Writer is destroyed at the end of this statement, which sets Used of the last
    // block. Until then the blocks can't be read.
    Writer(blocks).Write(Plan::Of(type), record);
}

// Each call reads from the start and changes nothing, so it can be repeated. A type that can't be
// written gives a JSON null.
std::string RecordSnapshot::ToJsonText() const { return Reader(blocks).Read(*type).value_or(Json()).ToText(); }

} // namespace Kit
