/*
 * Shows a hero's name, level, figure and a chosen list of stats. The rows combine the blueprint
 * record of a stat with its live value on the hero entity, and a signal rebuilds them while the
 * tab is open. Dispose takes the figure down again and hides the stat list.
 */
#include "Game/Screens/InventoryScreens/CharacterTab.h"

#include "Engine/Entities/Worlds.h"
#include "Foundation/REDIzar/StatSystems/Stats.h"
#include "Game/Data/Constants/LocalizeKeys.h"
#include "Game/Screens/InventoryModule/InventorySignals.h"
#include "Game/World/CommonSystems/Components.h"
#include "Kit/Localization/TextLocalizer.h"

namespace Game {

void CharacterTabScreenPresenter::BindData(const CharacterTabScreenModel& model) {
    Localize(View->txtNameLevel, DefaultTable, Texts::NameLevelFormat, model.CharacterName, model.CharacterLevel);
    if (!model.CharacterModelAddress.empty()) figure = Instantiate(model.CharacterModelAddress, View->imgCharacter);
    View->characterTabAdapter->Owner().SetActive(true);
    // The handler keeps a copy of the names, as the model is only passed by reference.
    subscriptions += signals.Subscribe<RefreshCharacterTabSignal>([this, names = model.Stats] { ShowStats(names); });
    ShowStats(model.Stats);
}

void CharacterTabScreenPresenter::Dispose() {
    BaseUIItemPresenter::Dispose();
    if (figure) figure->Destroy();
    figure = {};
    if (View) View->characterTabAdapter->Owner().SetActive(false);
}

void CharacterTabScreenPresenter::ShowStats(const std::vector<Name>& names) const {
    World* world = DefaultWorld();
    // Null when there is no world or no such hero entity; the list is then filled with no rows.
    const auto* now = world ? world->Find<StatHashMap>(world->SingleOrNone<Present<CharacterTag>>()) : nullptr;
    std::vector<StatsItemModel> rows;
    for (Name name : names) {
        const StatRecord* record = stats.TryGetValue(name.ToString());
        const auto* stat = record && now ? now->Find(name) : nullptr;
        // A name without a record or without a live value is left out.
        if (!stat) continue;
        StatsItemModel row{
            .StatName = name, .IsPercentage = record->IsPercentageStatCharacter, .StatBonus = stat->BonusValue()};
        row.StatValue->Set(stat->BaseValue);
        rows.push_back(std::move(row));
    }
    View->characterTabAdapter->InitItemAdapter(std::move(rows));
}

} // namespace Game
