/*
 * Turns values and whole entities into readable text by walking their type information at run
 * time. DescribeValue picks a form by the shape of the type and calls itself for fields, items,
 * keys and the targets of Maybe and Shared values. DescribeEntity writes a headline and then a
 * line for each component but the name, leaving buffers to DescribeElements and other plain data
 * to DescribeValue.
 */
#include "Engine/Entities/Describe.h"

namespace Engine {

std::string DescribeValue(const TypeInfo& type, const void* value) {
    // Tested before the shape, so a handle shows as its index alone, such as #12, without the
    // version.
    if (type.Key == KeyOf<Entity>()) return Format("#{0}", static_cast<const Entity*>(value)->Index);
    switch (type.Shape) {
    case Shape::Bool: return type.GetInt(value) ? "true" : "false";
    case Shape::Int: return std::to_string(type.GetInt(value));
    case Shape::Float: return Format("{0:0.###}", type.GetFloat(value));
    case Shape::Enum: return EnumText(type, type.GetInt(value));
    case Shape::Text: return Format("\"{0}\"", type.GetText(value));
    case Shape::Maybe:
    case Shape::Shared: {
        const void* target = type.Target(value);
        return target ? DescribeValue(type.ElementType(), target) : "none";
    }
    case Shape::Class: {
        std::string text = "{";
        for (const FieldInfo& field : type.Fields) {
            // The text has size 1 while it holds just the opening brace, so the first field gets
            // no comma before it.
            text += Format("{0}{1}: {2}", text.size() > 1 ? ", " : "", field.Name,
                           DescribeValue(field.Type(), field.In(value)));
        }
        return text + "}";
    }
    case Shape::List:
    case Shape::Map: {
        std::string text = "[";
        VisitItems(type, value, [&](const void* key, const void* item) {
            if (text.size() > 1) text += ", ";
            if (key) text += DescribeValue(type.KeyType(), key) + ": ";
            text += DescribeValue(type.ElementType(), item);
        });
        return text + "]";
    }
    case Shape::Opaque: break;
    }
    // Reached by Opaque, whose content can't be read through the type information: the name of the
    // type stands in for the value.
    return std::string(type.Name);
}

namespace {
std::string DescribeElements(const ComponentType& type, const void* buffer) {
    std::span<const std::byte> bytes = type.Elements(buffer);
    // The count follows from the byte length: 24 bytes with an ElementSize of 8 give " × 3".
    size_t size = type.ElementSize, count = bytes.size() / size;
    std::string text = Format(" × {0}", count);
    // Elements without a field list are counted but not written out.
    for (size_t i = 0; type.Fields && i < count; ++i) text += " " + DescribeValue(type.Fields(), &bytes[i * size]);
    return text;
}
} // namespace

std::string DescribeEntity(const World& world, Entity entity) {
    const EntityName* name = world.Find<EntityName>(entity);
    std::string text =
        Format("#{0} {1}{2}\n", entity.Index, name ? name->Value.View() : "", world.Exists(entity) ? "" : "(gone)");
    for (ComponentId id : world.Components(entity)) {
        const ComponentType& type = ComponentType::Of(id);
        // The name is already in the headline.
        if (id == ComponentIdOf<EntityName>()) continue;
        text.append("  ").append(type.Name);
        if (type.IsEnableable && !world.IsOn(entity, id)) text += " (off)";
        // Tags have size 0 and so no bytes to fetch; their line is the type name alone.
        const std::byte* value = type.Size ? world.RawValue(entity, id) : nullptr;
        if (value && type.IsBuffer) {
            text += DescribeElements(type, value);
        } else if (value && type.Fields && !type.IsObject) {
            text += " " + DescribeValue(type.Fields(), value);
        }
        text += '\n';
    }
    return text;
}

} // namespace Engine
