/*
 * Converts C++ objects to Json and back by walking their TypeInfo at run time. ToJson enters
 * Write, which picks a form by hook or shape and calls itself for members, items and pointed-to
 * objects, passing the depth along to stop circles. FromJson makes one Reader and calls Read,
 * which recurses the same way. A reading function that can't use a value stores the problem and
 * returns false; the nearest Part then reports it with the path, and its caller goes on with the
 * next member or element. Writing does the same through exceptions, which WritePart catches.
 */
#include "Engine/Data/JsonObjects.h"

#include "Engine/Base/Error.h"
#include "Engine/Base/Log.h"

#include <charconv>
#include <cxxabi.h>

namespace Engine {

namespace {

std::string ClassName(std::type_index id) {
    int status = 0;
    // __cxa_demangle returns a buffer from malloc, so std::free must release it. The result is
    // copied into the std::string before that happens.
    std::unique_ptr<char, decltype(&std::free)> name(abi::__cxa_demangle(id.name(), nullptr, nullptr, &status),
                                                     &std::free);
    return status == 0 ? name.get() : id.name();
}

// ---- Writing

// Thrown for objects that refer to each other in a circle.
struct TooDeep : Error {
    using Error::Error;
};

// A member that can't be written is logged and left out; the rest of the record is saved.
template<class F> void WritePart(const TypeInfo& owner, std::string_view name, F&& write) {
    // TooDeep is an Error too, so its handler must come first. If the second handler took it, a
    // circle would be cut at the innermost level and about 128 nested copies saved, instead of the
    // whole write failing.
    try {
        write();
    } catch (const TooDeep&) { throw; } catch (const Error& error) {
        Log::Error("{0}.{1} isn't saved: {2}", owner.Name, name, error.what());
    }
}

Json Write(const TypeInfo& type, const void* value, int depth);

// Map keys as JSON names: texts unchanged, enums by name, numbers as digits.
std::string KeyText(const TypeInfo& type, const void* key) {
    // Comes before the shapes, so a class with a text form of its own can be a key as well.
    if (type.ToText) return type.ToText(key);
    switch (type.Shape) {
    case Shape::Text: return std::string(type.GetText(key));
    case Shape::Enum: return EnumText(type, type.GetInt(key));
    case Shape::Bool: return type.GetInt(key) ? "true" : "false";
    case Shape::Int:
        // The cast matters for large unsigned keys: with all 64 bits set the name is
        // 18446744073709551615, not -1.
        return type.Unsigned ? std::to_string(static_cast<uint64_t>(type.GetInt(key)))
                             : std::to_string(type.GetInt(key));
    default: throw Error("{0} can't be the key of a map in JSON", type.Name);
    }
}

// Appends to what json already holds, so WriteShared can put "$type" in front.
void WriteMembers(const TypeInfo& type, const void* object, Json& json, int depth) {
    std::vector<JsonMember>& members = json.Members();
    members.reserve(members.size() + type.Fields.size());
    auto write = [&](std::string_view name, const TypeInfo& memberType, const void* member) {
        WritePart(type, name, [&] {
            Json value = Write(memberType, member, depth + 1);
            // Empty optionals and null pointers arrive here as null. Leaving them out means that a
            // reader keeps the default of the field.
            if (!value.IsNull()) members.push_back({std::string(name), std::move(value)});
        });
    };
    for (const FieldInfo& field : type.Fields) write(field.Name, field.Type(), field.In(object));
    if (type.VisitComputed) {
        // The callback captures nothing; the local lambda reaches it through the context pointer.
        // That pointer is valid just during this call, so it must not be stored.
        type.VisitComputed(object, &write,
                           [](void* context, std::string_view name, const TypeInfo& memberType, const void* value) {
                               (*static_cast<decltype(write)*>(context))(name, memberType, value);
                           });
    }
}

// Passes depth on unchanged, since a pointer adds no nesting to the JSON. Circles are still found,
// because the members and items on the way add one each.
Json WriteShared(const TypeInfo& type, const void* pointer, int depth) {
    const void* target = type.Target(pointer);
    if (!target) return {};
    const TypeInfo& declared = type.ElementType();
    std::type_index id = type.DynamicType ? type.DynamicType(target) : std::type_index(*declared.StaticType);
    // The declared class goes through Write, so its ToJson or ToText applies. A class found in
    // Implementations is written by its fields instead, and ReadShared reads it the same way.
    if (id == std::type_index(*declared.StaticType)) return Write(declared, target, depth);

    const Implementation* found = type.Implementations().Find(id);
    if (!found) throw Error("The class {0} isn't registered for {1}", ClassName(id), declared.Name);
    Json json = Json::Object({{"$type", found->Name}});
    // The fields belong to found->Type(), so they need the address of that object, which in C++
    // can differ from the address of its base.
    WriteMembers(found->Type(), found->Cast(target), json, depth);
    return json;
}

Json Write(const TypeInfo& type, const void* value, int depth) {
    // Depths 0 to 127 pass and 128 throws.
    if (depth >= Json::MaxDepth) throw TooDeep("Objects are nested too deeply, or hold each other");
    // The hooks win over the shape: ToJson first, then ToText. Read asks FromJson and FromText in
    // the same order, so a type needs matching pairs to survive a round trip.
    if (type.ToJson) {
        Json json;
        type.ToJson(value, json);
        return json;
    }
    if (type.ToText) return type.ToText(value);
    switch (type.Shape) {
    case Shape::Bool: return type.GetInt(value) != 0;
    case Shape::Int: return type.Unsigned ? Json(static_cast<uint64_t>(type.GetInt(value))) : Json(type.GetInt(value));
    case Shape::Float:
        // Json keeps float and double apart. Widened to double, 0.1f would be 0.10000000149011612.
        return type.Size == sizeof(float) ? Json(static_cast<float>(type.GetFloat(value))) : Json(type.GetFloat(value));
    case Shape::Text: return type.GetText(value);
    case Shape::Enum: return EnumText(type, type.GetInt(value));
    case Shape::Maybe: return type.Target(value) ? Write(type.ElementType(), type.Target(value), depth) : Json();
    case Shape::Shared: return WriteShared(type, value, depth);
    case Shape::Class: {
        Json json = Json::Object();
        WriteMembers(type, value, json, depth);
        return json;
    }
    case Shape::List: {
        Json json = Json::List();
        json.Items().reserve(type.Count(value));
        VisitItems(type, value, [&](const void*, const void* item) {
            // Null items are kept, unlike null members, so that the others hold their positions.
            // An item that throws is left out, and the later ones move up by one.
            WritePart(type, "item", [&] { json.Add(Write(type.ElementType(), item, depth + 1)); });
        });
        return json;
    }
    case Shape::Map: {
        Json json = Json::Object();
        json.Members().reserve(type.Count(value));
        VisitItems(type, value, [&](const void* key, const void* item) {
            // Outside WritePart, so a key without a text form fails the whole map, not just one
            // entry.
            std::string name = KeyText(type.KeyType(), key);
            WritePart(type, name, [&] {
                json.Members().push_back({name, Write(type.ElementType(), item, depth + 1)});
            });
        });
        return json;
    }
    case Shape::Opaque: break;
    }
    throw Error("{0} has no field list", type.Name);
}

// ---- Reading

// Functions return true if they took the value. A value that doesn't fit is left as it was and reported once, at the
// innermost member or element that can be skipped.
class Reader {
public:
    explicit Reader(const JsonOptions& options) : options(options), path(options.Name) {}

    bool Read(const Json& json, const TypeInfo& type, void* value) {
        // The hook comes before the test for null, so a type with FromJson decides itself what
        // null means.
        if (type.FromJson) return type.FromJson(value, json) || Expected(type.Name, json);
        if (json.IsNull()) {
            // Null counts as read even for a type without Reset, whose value then stays as it is.
            if (type.Reset) type.Reset(value);
            return true;
        }
        if (type.FromText) return (json.IsText() && type.FromText(value, json.AsText())) || Expected(type.Name, json);
        switch (type.Shape) {
        case Shape::Bool:
        case Shape::Int:
        case Shape::Float: return ReadNumber(json, type, value);
        case Shape::Enum: return ReadEnum(json, type, value);
        case Shape::Text: return ReadText(json, type, value);
        case Shape::Class: return json.IsObject() ? ReadMembers(json, type, value) : Expected("an object", json);
        case Shape::List: return json.IsList() ? ReadList(json, type, value) : Expected("a list", json);
        case Shape::Map: return json.IsObject() ? ReadMap(json, type, value) : Expected("an object", json);
        case Shape::Maybe:
            // Emplace supplies the object that Read fills. After a failure it is removed again, so
            // a half-read value doesn't pass for a present one.
            if (Read(json, type.ElementType(), type.Emplace(value))) return true;
            type.Reset(value);
            return false;
        case Shape::Shared: return ReadShared(json, type, value);
        case Shape::Opaque: break;
        }
        return Fail(Format("{0} has no field list", type.Name));
    }

    // Logs or throws the failure; the member or element it happened in is skipped.
    void Report() {
        // Gives, for example: hero.json.Level: expected a number, found "abc".
        std::string message = Format("{0}{1}{2}", path, path.empty() ? "" : ": ", problem);
        if (options.Strict) throw Error(message);
        Log::Warning("Skipped {0}", message);
        // Only added to, never set to zero, so one counter can sum up several calls.
        if (options.Skipped) ++*options.Skipped;
    }

private:
    // Holds one problem at a time; Report must run before the next Fail replaces it.
    bool Fail(std::string text) {
        problem = std::move(text);
        return false;
    }
    bool Expected(std::string_view what, const Json& found) {
        std::string text = found.IsObject() || found.IsList() ? std::string(found.KindName()) : found.ToText();
        // A text of 61 bytes or more keeps its first 57 and gets three dots, 60 in all.
        if (text.size() > 60) text.replace(57, std::string::npos, "...");
        return Fail(Format("expected {0}, found {1}", what, text));
    }

    // Reads one member or element; false if it must be skipped.
    bool Part(std::string_view before, std::string_view name, std::string_view after, const Json& json,
              const TypeInfo& type, void* value) {
        size_t length = path.size();
        // Without a name for the file, the path starts as "Level" rather than ".Level"; a bracket
        // is kept in any case.
        if (!path.empty() || before != ".") path += before;
        path.append(name).append(after);
        bool done = Read(json, type, value);
        if (!done) Report();
        // Cuts the path back for the next sibling: "hero.Skills[2]" becomes "hero.Skills" again.
        // In strict mode Report throws before this, which does no harm as the Reader is then given
        // up.
        path.resize(length);
        return done;
    }

    bool ReadNumber(const Json& json, const TypeInfo& type, void* value) {
        if (json.IsBool() && type.Shape == Shape::Bool) {
            type.SetInt(value, json.AsBool());
        } else if (json.IsNumber()) {
            // Unsigned values of 8 bytes need AsUnsigned, because AsInt saturates at
            // 9223372036854775807 and would lose the upper half of their range.
            if (type.Shape == Shape::Float)
                type.SetFloat(value, json.AsFloat());
            else if (type.Unsigned && type.Size == 8)
                type.SetInt(value, static_cast<int64_t>(json.AsUnsigned()));
            else
                type.SetInt(value, json.AsInt());
        } else if (!json.IsText() || !ReadNumberText(json.AsText(), type, value)) {
            return Expected(type.Shape == Shape::Bool ? "true or false" : "a number", json);
        }
        return true;
    }

    // Accepts numbers as texts: map keys are always texts, infinity has no other form, and older files have numbers in
    // quotes.
    static bool ReadNumberText(std::string_view text, const TypeInfo& type, void* value) {
        // The argument `number` serves to choose the type to parse. The text must be used up
        // completely: "12abc" stops after 12 and is refused, as is a number out of range, or "-1"
        // for an unsigned type.
        auto parse = [&](auto number, auto set) {
            auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
            bool whole = error == std::errc() && end == text.data() + text.size();
            if (whole) set(value, number);
            return whole;
        };
        if (type.Shape == Shape::Bool) {
            type.SetInt(value, text == "true");
            return text == "true" || text == "false";
        }
        if (type.Shape == Shape::Float) return parse(0.0, type.SetFloat);
        return type.Unsigned ? parse(uint64_t(), type.SetInt) : parse(int64_t(), type.SetInt);
    }

    bool ReadEnum(const Json& json, const TypeInfo& type, void* value) {
        // Whole numbers are taken without a check against the names of the enum; numbers held as
        // float or double are refused.
        std::optional<int64_t> number = json.IsWhole()  ? json.AsInt()
                                        : json.IsText() ? EnumValue(type, json.AsText())
                                                        : std::nullopt;
        if (!number) return Expected(type.Name, json);
        type.SetInt(value, *number);
        return true;
    }

    bool ReadText(const Json& json, const TypeInfo& type, void* value) {
        if (json.IsObject() || json.IsList()) return Expected("a text", json);
        // Numbers and bools become their JSON form, so 3 is read as "3".
        type.SetText(value, json.IsText() ? json.AsText() : json.ToText());
        return true;
    }

    bool ReadMembers(const Json& json, const TypeInfo& type, void* object) {
        size_t next = 0; // members usually come in the order of the fields
        for (const JsonMember& member : json.Members()) {
            // Tries the expected field first and searches only on a miss. With the fields Id,
            // Level, Skills and a file without Level, Skills is searched for once, and `next`
            // moves on behind it.
            const FieldInfo* field = next < type.Fields.size() && type.Fields[next].Name == member.Name
                                         ? &type.Fields[next]
                                         : type.FindField(member.Name, options.IgnoreCase);
            if (!field) {
                // "$type" is no field; ReadShared has already dealt with it.
                if (options.RefuseUnknown && member.Name != "$type") {
                    Fail(Format("there is no member \"{0}\"", member.Name));
                    Report();
                }
                continue;
            }
            next = field - type.Fields.data() + 1;
            // The result isn't needed: a failure is already reported, and the object still counts
            // as read. Fields that the JSON doesn't name aren't touched.
            Part(".", member.Name, "", member.Value, field->Type(), field->In(object));
        }
        // Runs after the last member, even if some were skipped, so the hook must cope with fields
        // that still have their defaults.
        if (type.OnRead) type.OnRead(object);
        return true;
    }

    bool ReadList(const Json& json, const TypeInfo& type, void* list) {
        const TypeInfo& element = type.ElementType();
        // Tested before Clear, so the list keeps its content if its elements can't be created.
        if (!element.Construct) return Fail(Format("{0} has no default value", element.Name));
        size_t index = 0;
        if (!type.Insert || !type.Clear) { // an array of fixed size
            // Fills the elements in place. For an array of 4 and a JSON list of 2, the last two
            // stay as they are; surplus JSON items are ignored.
            VisitItems(type, list, [&](const void*, void* item) {
                if (index < json.Size()) Part("[", std::to_string(index), "]", json[index], element, item);
                ++index;
            });
            return true;
        }
        type.Clear(list);
        for (const Json& item : json.Items()) {
            // A new value for each item, so nothing is carried over from the one before, and a
            // failed item never gets into the list. The index counts JSON items, also skipped
            // ones, so messages point to the position in the file.
            AnyValue value(element);
            if (Part("[", std::to_string(index++), "]", item, element, value.Get()))
                type.Insert(list, nullptr, value.Get());
        }
        return true;
    }

    bool ReadMap(const Json& json, const TypeInfo& type, void* map) {
        const TypeInfo &keyType = type.KeyType(), &element = type.ElementType();
        if (!element.Construct) return Fail(Format("{0} has no default value", element.Name));
        type.Clear(map);
        for (const JsonMember& member : json.Members()) {
            if (member.Name == "$type") continue;
            if (member.Value.IsNull() && element.Shape == Shape::Shared) continue; // users expect no null pointers
            AnyValue key(keyType), value(element);
            // The name becomes a JSON text here, so keys take the same way through Read as values:
            // "7" for an int key ends in ReadNumberText. The entry is inserted only after both
            // parts were read.
            if (!Part("[", member.Name, "]", member.Name, keyType, key.Get())) continue;
            if (!Part("[", member.Name, "]", member.Value, element, value.Get())) continue;
            type.Insert(map, key.Get(), value.Get());
        }
        return true;
    }

    bool ReadShared(const Json& json, const TypeInfo& type, void* pointer) {
        const TypeInfo& declared = type.ElementType();
        // Gives an empty text if json is no object or has no "$type"; the declared class is then
        // meant.
        const std::string& name = json["$type"].AsText();
        if (type.Implementations && !name.empty()) {
            if (const Implementation* found = type.Implementations().Find(name)) {
                return ReadMembers(json, found->Type(), found->Emplace(pointer));
            }
            // Cuts a qualified name down to the class: "Game.Data.Hero, Game" becomes "Hero". A
            // name without comma or dot stays whole, as npos + 1 is 0.
            std::string_view own = std::string_view(name).substr(0, name.find(','));
            own = own.substr(own.find_last_of('.') + 1); // "$type" may also name the declared class itself
            if (own != declared.Name) return Fail(Format("there is no {0} called \"{1}\"", declared.Name, name));
        }
        // A declared class without Emplace can't be created here, so the JSON has to name one of
        // its implementations.
        if (!type.Emplace) return Fail(Format("the \"$type\" of the {0} is missing", declared.Name));
        // An object created by the constructor is filled in place.
        void* target = type.Target(pointer);
        // An object of another class can't be filled as the declared one, so it is replaced.
        bool fresh = !target || (type.DynamicType && type.DynamicType(target) != std::type_index(*declared.StaticType));
        if (Read(json, declared, fresh ? type.Emplace(pointer) : target)) return true;
        // Drops just the object made here; one that was already there stays.
        if (fresh) type.Reset(pointer);
        return false;
    }

    // A reference, so the options must outlive the Reader.
    const JsonOptions& options;
    std::string path, problem;
};

} // namespace

// No WritePart surrounds the outermost value, so its errors, and TooDeep from any level, reach the
// caller.
Json ToJson(const TypeInfo& type, const void* object) { return Write(type, object, 0); }

bool FromJson(const Json& json, const TypeInfo& type, void* object, const JsonOptions& options) {
    Reader reader(options);
    bool done = reader.Read(json, type, object);
    // The outermost value has no Part around it, so its failure is reported here. A result of true
    // doesn't mean that everything was read: members skipped further down show up only in the log
    // and in options.Skipped.
    if (!done) reader.Report();
    return done;
}

} // namespace Engine
