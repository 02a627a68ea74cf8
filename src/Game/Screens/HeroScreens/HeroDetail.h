#pragma once
// A hero by his fire, with what he has packed. In the pack a button leads to all the others; there one may leaf through
// them, and take another one along.

#include "Engine/Animation/SkeletonView.h"
#include "Engine/Async/Cancel.h"
#include "Engine/Async/Task.h"
#include "Engine/Inject/SignalBus.h"
#include "Engine/UI/Button.h"
#include "Engine/UI/RectTransform.h"
#include "Engine/UI/Text.h"
#include "Game/Data/Blueprints/MiscParam.h"
#include "Game/Data/Blueprints/Units.h"
#include "Kit/UIModule/ItemPresenter.h"

namespace Game {

class GameplayDataController;
class InventoryManager;
class UserCommonManager;
class UserDataManager;
class WayfarWorldController;

// Makes the cells in use as large as fits, and moves them into the middle.
class BackPackHeroScaler final : public Component {
public:
    float scaleFactor = 1, widthScaleFactor = 1, heightScaleFactor = 1;
    float cellSize = 116, widthCenterCell = 5, heightCenterCell = 4.5f; // the middle of the whole grid, from 1 on
    REFLECT(BackPackHeroScaler, scaleFactor, widthScaleFactor, heightScaleFactor, cellSize, widthCenterCell,
            heightCenterCell)

    void SetScale(int width, int height); // in cells
    void SetPosition(float widthCell, float heightCell);
};

// One sign for each rarity, by its name in small letters.
class HeroRarityView final : public Component {
public:
    REFLECT(HeroRarityView)
    void SetRarity(Rarity rarity) const;
};

struct HeroDetailModel {
    std::string HeroId;
    bool IsOpenFromInventory = false;
    std::function<void(const std::string& heroId)> Refresh; // shows the whole panel anew
};
class HeroDetailTab final : public TViewMono {
public:
    Ref<Object> backPackHolder;
    Ref<SkeletonView> imgCharacter;
    Ref<Button> switchToThisHeroButton, allHeroesButton, nextHeroButton, previousHeroButton;
    Ref<Text> heroName, heroLevel;
    Ref<BackPackHeroScaler> backPackHeroScaler;
    Ref<HeroRarityView> heroRarityView;
    REFLECT(HeroDetailTab, backPackHolder, imgCharacter, switchToThisHeroButton, allHeroesButton, nextHeroButton,
            previousHeroButton, heroName, heroLevel, backPackHeroScaler, heroRarityView)
};
class HeroDetailPresenter final : public BaseUIItemPresenter<HeroDetailTab, HeroDetailModel> {
public:
    HeroDetailPresenter(const CharacterBlueprint& characters, const MiscParam& params, UserDataManager& user,
                        const InventoryManager& inventory, const UserCommonManager& common, SignalBus& signals,
                        WayfarWorldController* worlds, GameplayDataController* play)
        : characters(characters), params(params), user(user), inventory(inventory), common(common), signals(signals),
          worlds(worlds), play(play) {}
    void BindData(const HeroDetailModel& model) override;
    void Dispose() override;
    void Cheer() const; // he has been promoted

private:
    void ShowPack(const std::string& heroId) const;
    Task<> SwitchTo(HeroDetailModel model);

    const CharacterBlueprint& characters;
    const MiscParam& params;
    UserDataManager& user;
    const InventoryManager& inventory;
    const UserCommonManager& common;
    SignalBus& signals;
    WayfarWorldController* worlds; // none in a test
    GameplayDataController* play;
    CancelSource shown;
};

} // namespace Game
