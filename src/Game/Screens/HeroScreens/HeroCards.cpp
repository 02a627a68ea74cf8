/*
 * Draws one hero card from the hero's blueprint record and the user's own copy of the hero, which
 * may be missing. The record gives name, portrait and rarity; the user's data gives level, shards
 * and the marks for the hero in play. A tap hands the id to the detail screen.
 */
#include "Game/Screens/HeroScreens/HeroCards.h"

#include "Game/Data/Constants/LocalizeKeys.h"
#include "Game/Rules/Services/AssetKinds.h"
#include "Game/Rules/Services/AssetService.h"
#include "Game/Rules/Services/CurrenciesHelper.h"
#include "Game/Rules/Services/IconLoadService.h"
#include "Game/Rules/UserData/HeroManager.h"
#include "Game/Rules/UserData/UserDataManager.h"
#include "Game/Screens/HeroScreens/HeroPanel.h"
#include "Kit/Localization/TextLocalizer.h"
#include "Kit/UIModule/ScreenManager.h"

namespace Game {

void HeroItemPresenter::BindData(const HeroItemModel& model) {
    const CharacterRecord& record = characters.GetDataById(model.HeroId);
    // Null for a hero the user doesn't have: the card turns grey, shows level 0 and asks for the
    // shards of level 1.
    const Character* hero = user.GetCharacter(model.HeroId);
    const bool isPlayed = hero && hero == user.GetSelectedCharacter();
    View->Owner().Name = model.HeroId;
    View->selectedBackground->SetActive(isPlayed);
    View->inUseIcon->SetActive(isPlayed);
    View->rarityBackground->Color = assets.GetAssetRarityColor(record.HeroRarity);
    View->grayscaleEffect->SetGrayScale(!hero);
    View->heroImage->Sprite = record.Avatar;
    View->heroImage->Owner().SetLocalScale({record.HeroAvatarScale, record.HeroAvatarScale, 1});
    // A card that is bound again may still hold the previous hero's icon.
    IconLoadService::ClearContainer(View->containerHeroIcon);
    icons.LoadPrefabInto(record.UpgradeShardId, PaymentTypes::Currency, *View->containerHeroIcon);
    View->heroLevel->Value = std::to_string(hero ? hero->CurrentLevel : 0);
    Localize(View->heroName, DefaultTable, record.Name);

    const bool isFullyGrown = heroes.IsReachedMaxLevel(model.HeroId);
    const int shards = AmountOwned(wallet, record.UpgradeShardId),
              wanted = levels.GetNextHeroShardRequire(record.LevelModType, hero ? hero->CurrentLevel + 1 : 1);
    if (isFullyGrown)
        Localize(View->heroShard, DefaultTable, Texts::MaxLevel);
    else
        SetLocalizedText(View->heroShard, Format("{0}/{1}", CurrenciesHelper::NumberFormat(shards), wanted));
    // 30 of 40 shards fill 0.75 of the bar and 50 of 40 fill all of it. A requirement of 0 or less
    // also counts as full, so nothing is divided by zero.
    const float share =
        isFullyGrown || wanted <= 0 ? 1 : std::min(static_cast<float>(shards) / static_cast<float>(wanted), 1.f);
    View->shardBarProgress->SetWidth(View->shardBarBackground->Width() * share);
    subscriptions += View->openHeroInventoryButton->OnClick.Subscribe(
        [this, id = model.HeroId] { screens.OpenScreen<HeroDetailScreenPresenter>(HeroModel{id}).Forget(); });
}

} // namespace Game
