#pragma once
// A hero in short: who he is, his figure, and some of his numbers as they are now.

#include "Game/Screens/InventoryScreens/ItemWidgets.h"

namespace Game {

struct CharacterTabScreenModel {
    int CharacterLevel = 1;
    std::string CharacterName, CharacterModelAddress; // without an address there is no figure
    std::vector<Name> Stats;                          // what is told of him
};
class CharacterTabScreenView final : public TViewMono {
public:
    Ref<ItemStatAdapter> characterTabAdapter;
    Ref<Object> imgCharacter; // the figure's place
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
