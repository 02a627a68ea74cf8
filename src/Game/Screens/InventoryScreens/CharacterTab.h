#pragma once
// The hero as he stands, and all his numbers as they are in the world at this moment.

#include "Engine/Animation/SkeletonView.h"
#include "Game/Screens/InventoryScreens/ItemWidgets.h"

namespace Game {

class UserDataManager;

class CharacterTabScreenView final : public TViewMono {
public:
    Ref<ItemStatAdapter> characterTabAdapter;
    Ref<SkeletonView> imgCharacter;
    Ref<Text> txtNameLevel;
    REFLECT(CharacterTabScreenView, characterTabAdapter, imgCharacter, txtNameLevel)
};

class CharacterTabScreenPresenter final : public BaseUIItemPresenter<CharacterTabScreenView> {
public:
    CharacterTabScreenPresenter(const UserDataManager& user, const StatBlueprint& stats, SignalBus& signals)
        : user(user), stats(stats), signals(signals) {}
    void BindData() override;

private:
    void ShowStats();

    const UserDataManager& user;
    const StatBlueprint& stats;
    SignalBus& signals;
};

} // namespace Game
