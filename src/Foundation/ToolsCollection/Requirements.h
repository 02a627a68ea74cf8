#pragma once
// Requirements for building, upgrading and entering. Checking one takes nothing;
// `PayOnRequirement` takes a required currency.
//
//     if (!requirements.ValidateRequirements(building.Requirements)) ShowWhatIsMissing();
//
// `RequirementType` of a record selects the validator. To add a new kind of requirement, write a validator:
//
//     class TowerFloorRequirementValidator : public IRequirementValidator {
//     public:
//         TowerFloorRequirementValidator(TowerManager& tower) : tower(tower) {}
//         std::string_view Type() const override { return "tower_floor"; }
//         int CurrentValue(const RequirementsRecord&) const override { return tower.Floor(); }
//     private:
//         TowerManager& tower;
//     };
//     container.BindInterfacesAndSelf<TowerFloorRequirementValidator, IRequirementValidator>();

#include "Engine/Inject/Container.h"
#include "Foundation/ToolsCollection/Transactions.h"

namespace Foundation {

// Progress of a requirement, for screens.
struct RequirementInfo {
    bool IsMet = false;
    std::string RequirementsDescription; // plain text, not localised
    int CurrentValue = 0;
    RequirementsRecord Record;
};

class IRequirementValidator {
public:
    virtual ~IRequirementValidator() = default;
    virtual std::string_view Type() const = 0;
    virtual int CurrentValue(const RequirementsRecord& record) const = 0;
    virtual bool IsMet(const RequirementsRecord& record) const {
        return CurrentValue(record) >= record.RequirementValue;
    }
    virtual std::string Describe(const RequirementsRecord& record) const;
};

class RequirementService : public IInitializable {
public:
    explicit RequirementService(Container& container) : container(container) {}
    void Initialize() override;

    // A requirement without a validator is not met, and has no info.
    bool ValidateRequirement(const RequirementsRecord& record) const;
    std::optional<RequirementInfo> GenerateRequirementInfo(const RequirementsRecord& record) const;

    // For lists of RequirementsRecord or of derived records.
    template<class Records> bool ValidateRequirements(const Records& records) const {
        return std::all_of(records.begin(), records.end(), [&](auto& record) { return ValidateRequirement(record); });
    }
    template<class Records>
    std::vector<std::optional<RequirementInfo>> GenerateRequirementInfos(const Records& records) const {
        std::vector<std::optional<RequirementInfo>> infos;
        for (const auto& record : records) infos.push_back(GenerateRequirementInfo(record));
        return infos;
    }

private:
    const IRequirementValidator* Find(const RequirementsRecord& record) const;

    Container& container;
    std::unordered_map<std::string, std::shared_ptr<IRequirementValidator>> validators;
};

} // namespace Foundation
