#include "Kit/DataManager/ProfileMetadata.h"

namespace Kit {

void UseCamelCase(TypeInfo& type) {
    static std::vector<std::unique_ptr<std::string>> names; // never freed: the type refers to them
    for (FieldInfo& field : type.Fields) {
        auto& name = names.emplace_back(std::make_unique<std::string>(field.Name));
        name->front() = static_cast<char>(std::tolower(name->front()));
        field.Name = *name;
    }
}

} // namespace Kit
