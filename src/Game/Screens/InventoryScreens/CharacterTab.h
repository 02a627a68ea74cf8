#pragma once
// Short view of a hero: name, figure, selected stats.

#include "Game/Screens/InventoryScreens/ItemWidgets.h"

namespace Game {

struct CharacterTabScreenModel {
    int CharacterLevel = 1;
    std::string CharacterName, CharacterModelAddress; // without an address no figure is shown
    std::vector<Name> Stats;                          // the stats to show
};
class CharacterTabScreenView final : public TViewMono {
public:
    Ref<ItemStatAdapter> characterTabAdapter;
    Ref<Object> imgCharacter; // parent of the figure
    Ref<Text> txtNameLevel;
    REFLECT(CharacterTabScreenView, characterTabAdapter, imgCharacter, txtNameLevel)
};
class CharacterTabScreenPresenter final : public BaseUIItemPresenter<CharacterTabScreenView, CharacterTabScreenModel> {
public:
    CharacterTabScreenPresenter(const StatBlueprint& stats, SignalBus& signals) : stats(stats), signals(signals) {}
    void BindData(const CharacterTabScreenModel& model) override;
    void Dispose() override;

private:
    void ShowStats(const std::vector<Name>& names) const;

    const StatBlueprint& stats;
    SignalBus& signals;
    Ref<Object> figure;
};

} // namespace Game
