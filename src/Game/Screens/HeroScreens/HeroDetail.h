#pragma once
// Upper part of the hero panel: his figure and his backpack, with buttons to browse heroes and to select one.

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

// Scales and centres the miniature backpack so that its unlocked cells fill the space.
class BackPackHeroScaler final : public Component {
public:
    float scaleFactor = 1, widthScaleFactor = 1, heightScaleFactor = 1;
    float cellSize = 116, widthCenterCell = 5, heightCenterCell = 4.5f; // the grid's centre, counted from 1
    REFLECT(BackPackHeroScaler, scaleFactor, widthScaleFactor, heightScaleFactor, cellSize, widthCenterCell,
            heightCenterCell)

    void SetScale(int width, int height); // in cells
    void SetPosition(float widthCell, float heightCell);
};

// Activates the child that is named after the rarity, in lower case.
class HeroRarityView final : public Component {
public:
    REFLECT(HeroRarityView)
    void SetRarity(Rarity rarity) const;
};

struct HeroDetailModel {
    std::string HeroId;
    bool IsOpenFromInventory = false;
    std::function<void(const std::string& heroId)> Refresh; // shows the whole panel for another hero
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
    void Cheer() const; // animation after a promotion

private:
    void ShowPack(const std::string& heroId) const;
    Task<> SwitchTo(HeroDetailModel model);

    const CharacterBlueprint& characters;
    const MiscParam& params;
    UserDataManager& user;
    const InventoryManager& inventory;
    const UserCommonManager& common;
    SignalBus& signals;
    WayfarWorldController* worlds; // null in tests
    GameplayDataController* play;
    CancelSource shown;
};

} // namespace Game
