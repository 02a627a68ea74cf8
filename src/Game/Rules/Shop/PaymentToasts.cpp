/*
 * Chooses the toast for a cost that couldn't be paid. TellMissing sorts by payment type: a
 * currency or an item is named, while other kinds of payment get a general text. The toast gets a
 * shop button only if CanOpenShop finds no obstacle and the shop sells the missing asset.
 */
#include "Game/Rules/Shop/PaymentToasts.h"

#include "Engine/Entities/Worlds.h"
#include "Game/Data/Constants/LocalizeKeys.h"
#include "Game/Rules/Services/AssetService.h"
#include "Game/Rules/Shop/ShopManager.h"
#include "Game/Rules/Sound/GameSoundServices.h"
#include "Game/Rules/Toasts/ToastMessageService.h"
#include "Game/Rules/UserData/UnlockManager.h"
#include "Game/Rules/UserData/UserDataManager.h"
#include "Kit/UIModule/OpensScreen.h"
#include "Kit/UIModule/ScreenManager.h"

namespace Game {

namespace {
constexpr std::string_view ShopScreen = "ShopScreenPresenter";
}

void PaymentToasts::TellMissing(const CostRecord& cost) {
    PlayEffect("error");
    if (cost.PaymentType == PaymentTypes::Ads)
        return toasts.ShowText(Texts::ToastMesPackageUnavailable); // none is loaded
    if (cost.PaymentType != PaymentTypes::Currency && cost.PaymentType != PaymentTypes::Item)
        return toasts.ShowText(Texts::ToastMesNotEnoughResource);
    const std::string name = assets.GetLocalizedName(cost.CostAssetId, cost.PaymentType);
    if (!CanOpenShop() || !shop->IsForSale(cost.CostAssetId))
        return toasts.ShowText(Texts::ToastMesInsufficientAsset, name);
    // Captures the screen manager itself and no local, since the button is tapped after this
    // method has returned.
    auto openShop = [&screens = screens] { OpenScreenByName(screens, ShopScreen); };
    toasts.ShowWithButton(Texts::ToastMesInsufficientAsset, {name}, openShop);
}

void PaymentToasts::ShowText(const std::string& key, const std::string& argument) { toasts.ShowText(key, argument); }

// Not during a run or a boss fight, and not while the hero waits to be revived.
bool PaymentToasts::CanOpenShop() const {
    const auto& active = screens.ActiveScreens();
    if (active.empty() || !active.front()->ScreenId().ends_with("/MainScreenView")) return false;
    const bool isOpen = std::ranges::any_of(active, [](auto& screen) { return screen->Class().Name == ShopScreen; });
    if (isOpen || !unlocks->IsFeatureUnlocked("shop")) return false;
    const World* world = DefaultWorld();
    const Character* hero = user->GetSelectedCharacter();
    // Without a world, a hero or stats nobody can be waiting for a revival, so the shop may open.
    // With stats, a health of 0 forbids it.
    const auto* stats = world && hero ? world->Find<StatHashMap>(hero->CharacterEntity) : nullptr;
    return !stats || stats->Current(StatName::Health) > 0;
}

} // namespace Game
