/*
 * Lists the screens that deal with passes, letters, chests and offers. Most get a fixed model,
 * while chests and offers look up their package or offer in the running game when they open. What
 * was drawn from a chest is made up here, so no gems are spent and the same items appear each
 * time.
 */
#include "Journey/GameScreens.h"

#include "Game/Screens/BattlePassScreens/BattlePassMileStoneScreen.h"
#include "Game/Screens/BattlePassScreens/BattlePassPurchasePopup.h"
#include "Game/Screens/DailyAndBattlePass/DailyAndBattlePassScreen.h"
#include "Game/Screens/EventPassScreens/NewbieEventPopup.h"
#include "Game/Screens/MailBoxScreens/MailBoxScreen.h"
#include "Game/Screens/ShopScreens/GachaRateInfoPopup.h"
#include "Game/Screens/ShopScreens/GachaReveal.h"
#include "Game/Screens/ShopScreens/OfferPopups.h"
#include "Game/Screens/ShopScreens/ShopScreen.h"

using namespace Game;

namespace {

// Looked up at each opening, because the list is built before there is a game to ask.
ShopManager::Package Chest(Player& player) {
    return player.Get<ShopManager>().QueryExchangePackage("gacha_weapon_ten");
}
// Items and rarities advance together in steps of five: number 0 is a W_Bow of rarity 1, number 6
// a W_Dagger of rarity 2. Ten therefore show each pair twice, and one shows only the bow.
TransactionResult Drawn(int count) {
    const char* things[] = {"W_Bow", "W_Dagger", "W_Axe", "W_Hammer", "W_Staff"};
    AssetList drawn;
    for (int i = 0; i < count; ++i) {
        auto item = std::make_shared<ItemAsset>(things[i % 5], 1.f, "Item");
        item->Rarity = static_cast<Rarity>(i % 5 + 1);
        drawn.push_back(item);
    }
    return {"test", drawn};
}
template<class P> GameScreen Offers(std::string id) {
    // `id` is captured by value, because the function is called long after Offers has returned.
    // The name gets a prefix, as in Offer_offer_luna.
    return {"Offer_" + id, [id](Player& player) {
                auto& offers = player.Get<InterstitialManager>();
                const Offer offer = offers.Data->InterstitialOffers[id];
                // The prefab comes from the offer and not from the presenter, so HeroPackPresenter
                // can serve three offers that look different. Nobody waits for the opening here;
                // the caller has to give it time.
                player.Get<ScreenManager>()
                    .OpenScreen<P>(ShopSpecialOfferModel{offer}, offer->StaticData->PrefabAddressablePath)
                    .Forget();
            }};
}

} // namespace

std::vector<GameScreen> ScreensOfShop() {
    return {
        Opens<DailyAndBattlePassScreenPresenter>("Daily"),
        Opens<BattlePassMileStoneScreenPresenter>("Season"),
        Opens<BattlePassPurchasePopupPresenter>("SeasonPass"),
        Opens<ElitePassPresenter>("ElitePass", ElitePassModel{}),
        Opens<NewbieEventPresenter>("FirstWeek", NewbieEventModel{"first_week"}),
        Opens<MailBoxScreenPresenter>("Letters", MailBoxScreenModel{}),
        Shows<MailDetailPresenter>("Letter",
                                   [](auto&) {
                                       // A letter written on the spot, with one payout of 20 gems,
                                       // so the popup doesn't depend on what lies in the mailbox.
                                       // The empty braces leave their fields at the default.
                                       return MailDetailModel{{"x",
                                                               {},
                                                               "Welcome, traveller",
                                                               "The box by the gate is yours.",
                                                               {},
                                                               {},
                                                               {PayoutRecord("gem", 20, "Currency")}}};
                                   }),
        {"DailyRefill", [](Player& player) { OpenQuestRefill(player.Get<ScreenManager>(), {}); }},
        Opens<ShopScreenPresenter>("Shop"),
        Shows<GachaRateInfoPopupPresenter>("Chances",
                                           [](auto& player) { return GachaRateInfoPopupModel{Chest(player)}; }),
        Shows<ChestGachaScreenPresenter>("Chest",
                                         [](auto& player) {
                                             // Ten items, to match the package of ten that is
                                             // shown with them.
                                             return ChestGachaScreenModel{Drawn(10), OrbType::Weapon, Chest(player)};
                                         }),
        Shows<GachaResultPresenter>("Drawn",
                                    [](auto& player) {
                                        return GachaResutlModel{Drawn(10), Chest(player)};
                                    }),
        Shows<GachaResultPresenter>("DrawnOne",
                                    [](auto& player) {
                                        // A single item with the same package of ten; only the
                                        // number of results differs from the entry before.
                                        return GachaResutlModel{Drawn(1), Chest(player)};
                                    }),
        Offers<ShopNewbiePresenter>("offer_newbie"),
        Offers<StarterPackPresenter>("offer_traveller"),
        Offers<HeroPackPresenter>("offer_ironclad"),
        Offers<HeroPackPresenter>("offer_luna"),
        Offers<HeroPackPresenter>("offer_malphas"),
        Offers<CommonOfferPresenter>("offer_leftovers"),
    };
}
