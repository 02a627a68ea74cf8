/*
 * Answers whether a requirement is met by handing the record to the validator registered for its
 * `RequirementType`. `Initialize` fills the map; until then, or for an unknown type, `Find` gives
 * null and the check fails.
 */
#include "Foundation/ToolsCollection/Requirements.h"

#include "Foundation/ToolsCollection/Registry.h"

namespace Foundation {

std::string IRequirementValidator::Describe(const RequirementsRecord& record) const {
    return Format("Requires {0} {1}", record.RequirementValue, record.RequirementId);
}

void RequirementService::Initialize() {
    // The map shares ownership of the validators, so the plain pointers from `Find` hold until it
    // is refilled.
    validators = MapByKey(container.ResolveAll<IRequirementValidator>(), &IRequirementValidator::Type);
}

const IRequirementValidator* RequirementService::Find(const RequirementsRecord& record) const {
    auto found = validators.find(record.RequirementType);
    return found == validators.end() ? nullptr : found->second.get();
}

bool RequirementService::ValidateRequirement(const RequirementsRecord& record) const {
    auto* validator = Find(record);
    return validator && validator->IsMet(record);
}

std::optional<RequirementInfo> RequirementService::GenerateRequirementInfo(const RequirementsRecord& record) const {
    auto* validator = Find(record);
    // Empty, so that a screen can tell an unknown type from unfinished progress.
    if (!validator) return {};
    return RequirementInfo{validator->IsMet(record), validator->Describe(record), validator->CurrentValue(record),
                           record};
}

} // namespace Foundation
