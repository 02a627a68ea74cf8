#include "Game/Screens/InventoryScreens/CharacterTab.h"

#include "Engine/Entities/Worlds.h"
#include "Foundation/REDIzar/StatSystems/Stats.h"
#include "Game/Data/Constants/LocalizeKeys.h"
#include "Game/Rules/UserData/UserDataManager.h"
#include "Game/Screens/InventoryModule/InventorySignals.h"
#include "Kit/Localization/TextLocalizer.h"

namespace Game {

void CharacterTabScreenPresenter::BindData() {
    const Character& hero = *user.GetSelectedCharacter();
    View->imgCharacter->Address = hero.Id;
    View->imgCharacter->SetData(Assets::Load<SkeletonData>(hero.Id).Wait());
    Localize(View->txtNameLevel, DefaultTable, StaticValue::Localize::NameLevelFormat,
             LocalizationHelper::GetLocalizedStringWithFallback(DefaultTable, hero.StaticData->Name, hero.Id),
             hero.CurrentLevel);
    subscriptions += signals.Subscribe<RefreshCharacterTabSignal>([this] { ShowStats(); });
    ShowStats();
}

void CharacterTabScreenPresenter::ShowStats() {
    const World* world = DefaultWorld();
    const auto* numbers = world ? world->Find<StatHashMap>(user.GetSelectedCharacter()->CharacterEntity) : nullptr;
    std::vector<StatsItemModel> rows;
    for (const auto& [id, record] : stats) {
        const StatDataElement* stat = numbers ? numbers->Find(Name(id)) : nullptr;
        if (!stat || record.IsHidden || stat->CurrentValue() == 0) continue;
        StatsItemModel row{.Priority = record.Priority,
                           .StatName = id,
                           .IsPercentage = record.IsPercentageStatCharacter,
                           .StatBonus = stat->CurrentValue() - stat->BaseValue};
        row.StatValue->Set(stat->BaseValue);
        rows.push_back(std::move(row));
    }
    std::ranges::stable_sort(rows, std::greater(), &StatsItemModel::Priority);
    View->characterTabAdapter->InitItemAdapter(std::move(rows));
}

} // namespace Game
