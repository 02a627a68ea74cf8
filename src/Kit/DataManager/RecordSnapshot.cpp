#include "Kit/DataManager/RecordSnapshot.h"

#include "Engine/Base/Clock.h"
#include "Engine/Base/Error.h"
#include "Engine/Base/Log.h"
#include "Engine/Data/JsonObjects.h"

namespace Kit {

namespace {

// What stands before a pointer's target, and before a value that cannot be written.
enum class Mark : char { None, Declared, Derived, Unknown };

bool IsPlain(const TypeInfo& type) {
    if (type.ToJson) return false;
    if (type.ToText) return type.Key == KeyOf<DateTime>() || type.Key == KeyOf<TimeSpan>();
    return type.Shape == Shape::Bool || type.Shape == Shape::Int || type.Shape == Shape::Float ||
           type.Shape == Shape::Enum;
}

class Writer {
public:
    explicit Writer(std::vector<char>& bytes) : bytes(bytes) {}

    void Write(const TypeInfo& type, const void* value) {
        if (IsPlain(type)) return Put(value, type.Size);
        if (type.ToJson) {
            Json json;
            type.ToJson(value, json);
            return PutText(json.ToText());
        }
        if (type.ToText) return PutText(type.ToText(value));
        switch (type.Shape) {
        case Shape::Text: return PutText(type.GetText(value));
        case Shape::Maybe:
        case Shape::Shared: return WriteTarget(type, value);
        case Shape::Class: return WriteMembers(type, value);
        case Shape::List:
            PutSize(type.Count(value));
            return VisitItems(type, value, [this, &element = type.ElementType()](const void*, const void* item) {
                Write(element, item);
            });
        case Shape::Map:
            PutSize(type.Count(value));
            return VisitItems(
                type, value,
                [this, &keys = type.KeyType(), &element = type.ElementType()](const void* key, const void* item) {
                    Write(keys, key);
                    Write(element, item);
                });
        default: Log::Error("{0} has no field list and isn't saved", type.Name);
        }
    }

private:
    void Put(const void* data, size_t size) {
        size_t at = bytes.size();
        bytes.resize(at + size);
        std::memcpy(bytes.data() + at, data, size);
    }
    template<class T> void PutValue(T value) { Put(&value, sizeof value); }
    void PutSize(size_t size) { PutValue(static_cast<uint32_t>(size)); }
    void PutText(std::string_view text) {
        PutSize(text.size());
        Put(text.data(), text.size());
    }

    void WriteTarget(const TypeInfo& type, const void* holder) {
        const void* target = type.Target(holder);
        if (!target) return PutValue(Mark::None);
        const TypeInfo& declared = type.ElementType();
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
                return WriteMembers(found->Type(), found->Cast(target));
            }
        }
        PutValue(Mark::Declared);
        Write(declared, target);
    }

    void WriteMembers(const TypeInfo& type, const void* object) {
        // Objects that hold each other would be written for ever.
        if (++depth > Json::MaxDepth) throw Error("{0} is nested too deeply, or holds itself", type.Name);
        for (const FieldInfo& field : type.Fields) Write(field.Type(), field.In(object));
        if (type.VisitComputed) {
            type.VisitComputed(object, this,
                               [](void* context, std::string_view name, const TypeInfo& type, const void* value) {
                                   auto& self = *static_cast<Writer*>(context);
                                   self.PutValue(true);
                                   self.PutValue(name);
                                   self.PutValue(&type);
                                   self.Write(type, value);
                               });
            PutValue(false);
        }
        --depth;
    }

    std::vector<char>& bytes;
    int depth = 0;
};

// Goes through the same types in the same order.
class Reader {
public:
    explicit Reader(const std::vector<char>& bytes) : at(bytes.data()) {}

    // None for what could not be written.
    std::optional<Json> Read(const TypeInfo& type) {
        if (IsPlain(type)) {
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
                if (auto item = Read(type.ElementType())) json.Add(std::move(*item));
            }
            return json;
        }
        case Shape::Map: {
            Json json = Json::Object();
            for (auto left = TakeValue<uint32_t>(); left > 0; --left) {
                auto key = Read(type.KeyType());
                auto item = Read(type.ElementType());
                if (key && item) {
                    json.Members().push_back({key->IsText() ? key->AsText() : key->ToText(), std::move(*item)});
                }
            }
            return json;
        }
        default: return std::nullopt;
        }
    }

private:
    const char* Take(size_t size) { return std::exchange(at, at + size); }
    template<class T> T TakeValue() {
        T value;
        std::memcpy(&value, Take(sizeof value), sizeof value);
        return value;
    }
    std::string_view TakeText() {
        auto size = TakeValue<uint32_t>();
        return {Take(size), size};
    }

    std::optional<Json> ReadTarget(const TypeInfo& type) {
        switch (TakeValue<Mark>()) {
        case Mark::None: return Json();
        case Mark::Declared: return Read(type.ElementType());
        case Mark::Derived: {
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
            if (value && !value->IsNull()) json.Members().push_back({std::string(name), std::move(*value)});
        };
        json.Members().reserve(json.Size() + type.Fields.size());
        for (const FieldInfo& field : type.Fields) add(field.Name, Read(field.Type()));
        if (!type.VisitComputed) return;
        while (TakeValue<bool>()) {
            auto name = TakeValue<std::string_view>();
            add(name, Read(*TakeValue<const TypeInfo*>()));
        }
    }

    const char* at;
};

} // namespace

RecordSnapshot::RecordSnapshot(const TypeInfo& type, const void* record) : type(&type) {
    Writer(bytes).Write(type, record);
}

std::string RecordSnapshot::ToJsonText() const { return Reader(bytes).Read(*type).value_or(Json()).ToText(); }

} // namespace Kit
