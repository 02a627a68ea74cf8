/*
 * Declares the card's model, view and presenter and the grid that joins them. The model carries
 * just an id; the presenter looks up everything else when it binds, so a card shows the state of
 * that moment and has to be bound again after a change.
 */
#pragma once
// Grid of hero cards: portrait in the colour of the rarity, and the shards for the next promotion. A tap opens the
// hero's details.
//
//     View->heroItemListAdapter->InitItemAdapter(rows);           // std::vector<HeroItemModel>

#include "Engine/UI/Button.h"
#include "Engine/UI/Image.h"
#include "Engine/UI/RectTransform.h"
#include "Engine/UI/Text.h"
#include "Game/Data/Blueprints/Units.h"
#include "Kit/UIModule/Effects/GrayScale.h"
#include "Kit/UIModule/Lists/ListAdapter.h"

namespace Foundation {
class WalletManager;
}
namespace Kit {
class ScreenManager;
}

namespace Game {

class AssetService;
class IconLoadService;
class HeroManager;
class UserDataManager;

// The id must exist in the character blueprint, but the user need not own the hero.
struct HeroItemModel {
    std::string HeroId;
};
class HeroItemView final : public TViewMono {
public:
    Ref<Image> heroImage, rarityBackground;
    Ref<Text> heroShard, heroLevel, heroName;
    Ref<Button> openHeroInventoryButton;
    // The progress bar gets its width as a share of the background's width, so the background sets
    // the full length.
    Ref<RectTransform> shardBarProgress, shardBarBackground;
    Ref<Object> selectedBackground, containerHeroIcon, inUseIcon;
    Ref<ImageChangeGrayScale> grayscaleEffect;
    REFLECT(HeroItemView, heroImage, rarityBackground, heroShard, heroLevel, heroName, openHeroInventoryButton,
            shardBarProgress, shardBarBackground, selectedBackground, containerHeroIcon, inUseIcon, grayscaleEffect)
};
// Reads through const references and changes no user data. The screen manager is the exception, as
// a tap opens a screen through it.
class HeroItemPresenter final : public BaseUIItemPresenter<HeroItemView, HeroItemModel> {
public:
    HeroItemPresenter(const CharacterBlueprint& characters, const CharacterLevelModifierBlueprint& levels,
                      const UserDataManager& user, const HeroManager& heroes, const WalletManager& wallet,
                      const AssetService& assets, const IconLoadService& icons, ScreenManager& screens)
        : characters(characters), levels(levels), user(user), heroes(heroes), wallet(wallet), assets(assets),
          icons(icons), screens(screens) {}
    void BindData(const HeroItemModel& model) override;

private:
    const CharacterBlueprint& characters;
    const CharacterLevelModifierBlueprint& levels;
    const UserDataManager& user;
    const HeroManager& heroes;
    const WalletManager& wallet;
    const AssetService& assets;
    const IconLoadService& icons;
    ScreenManager& screens;
};
class HeroItemListAdapter final : public BasicGridAdapter<HeroItemModel, HeroItemView, HeroItemPresenter> {};

} // namespace Game
