// Target filter for dropped items.

#include "Engine/Entities/Transform.h"
#include "Foundation/REDIzar/TargetDetectionSystems/Targets.h"
#include "Game/World/CommonSystems/Combat.h"
#include "Game/World/LootDropLogic/LootDropLogic.h"

namespace Game {

namespace {

// Marks a search that should find loot. `Option` is the form used in ability tables: its
// conversion puts the tag on the entity, and `FilterIncludeDropItemTagSystem` then fills that
// entity's candidates.
struct FilterDropItemTag {
    struct Option : IFilterTargetConverter {
        void Convert(CommandBuffer& commands, Entity entity) const override {
            commands.Add(entity, FilterDropItemTag{});
            commands.Add(entity, OverrideFindAllTargetTag{});
        }
        REFLECT(Option)
    };
};
// These cells are accepted but have no effect: drops get their team from their table.
struct DoCollectItemTagDropComponent {
    bool IsAddToInventory = false;
    REFLECT(DoCollectItemTagDropComponent, IsAddToInventory)
};

// Replaces the candidates of marked searches with the loot in the world. It checks neither
// distance nor kind, so coins and hearts are included too.
struct FilterIncludeDropItemTagSystem final : System {
    static constexpr auto Order = In<FindTargetGroup>;

    void OnUpdate() override {
        ForEach<With<FilterDropItemTag, FindTargetTagComponent>>([&](Buffer<TargetableElement>& candidates) {
            // Candidates of an earlier search would otherwise remain. If no loot is lying around,
            // the buffer stays empty.
            candidates.clear();
            ForEach<With<ItemDroppedComponent, WorldTransform>, Without<UntargetableTag>>(
                [&](Entity drop) { candidates.push_back({drop}); });
        });
    }
};

} // namespace

void RegisterFindDrops(SystemList& systems) {
    systems.Add<FilterIncludeDropItemTagSystem>();
    // The texts are the words by which tables name these types, so changing one breaks the cells
    // that use it.
    CombatWords()
        .Add<ActionWord<DoCollectItemTagDropComponent>>("DoCollectItemTagDropComponent+_")
        .Add<FilterDropItemTag::Option>("FilterDropItemTag+Option");
}

} // namespace Game
