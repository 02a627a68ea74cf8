/*
 * Keeps one list of entries, each with a name and a function that opens a screen, and runs it in
 * three ways: with a callback for each language and size, plainly once, and in a hurry with
 * requests that overlap. All three first fill the purse, the storage and the staff, so that the
 * screens have something to show. Between entries they go back to the main screen, which must be
 * in front again before the next one opens. The entries change the game's data as they open, so
 * later ones see what earlier ones did.
 */
#include "Journey/Screens.h"

#include "Engine/UI/Interface.h"
#include "Engine/UI/Testing.h"
#include "Foundation/ToolsCollection/Wallet.h"
#include "Game/Data/Blueprints/Quests.h"
#include "Game/Play/Defender/DefenderPopups.h"
#include "Game/Play/Defender/DefenderScreen.h"
#include "Game/Play/Expedition/ExpeditionScreen.h"
#include "Game/Play/Main/MainScreen.h"
#include "Game/Play/Main/WayfarLoadingScreen.h"
#include "Game/Play/Map/RegionMapScreen.h"
#include "Game/Play/Map/WorldMapScreen.h"
#include "Game/Play/Revive/Revive.h"
#include "Game/Play/Tower/TowerScreen.h"
#include "Game/Play/Trials/GameModeList.h"
#include "Game/Rules/QuestModule/Manager/QuestManager.h"
#include "Game/Rules/Settings/SettingPopup.h"
#include "Game/Rules/UserData/InventoryManager.h"
#include "Game/Rules/UserData/ItemService.h"
#include "Game/Rules/UserData/UserDataManager.h"
#include "Game/Screens/ClaimReward/ResultPopups.h"
#include "Game/Screens/CombatScreens/CombatBossScreen.h"
#include "Game/Screens/Dialog/DialogPopup.h"
#include "Game/Screens/InventoryScreens/InventoryScreen.h"
#include "Game/Screens/InventoryScreens/ItemDetail.h"
#include "Game/Screens/InventoryScreens/ItemUpgradePreview.h"
#include "Game/Screens/InventoryScreens/ModifierPopups.h"
#include "Game/Screens/PlayerLevel/PlayerLevelUpPopup.h"
#include "Game/Screens/PlayerProfile/CodePopups.h"
#include "Game/Screens/PlayerProfile/CommunityPopup.h"
#include "Game/Screens/PlayerProfile/LevelBonusPopup.h"
#include "Game/Screens/PlayerProfile/PlayerProfileScreen.h"
#include "Game/Screens/PlayerProfile/RatingManager.h"
#include "Game/Screens/QuestScreens/NewQuestPopup.h"
#include "Game/Screens/QuestScreens/QuestRewardPopup.h"
#include "Game/Screens/SwapItem/AssetPopups.h"
#include "Game/Screens/SwapItem/SwapItem.h"
#include "Game/Screens/TownScreens/WorkerPanels.h"
#include "Journey/GameScreens.h"
#include "Kit/Localization/LocalizationService.h"
#include "Kit/UIModule/LoadingScreen.h"
#include "Kit/UIModule/NotificationPopup.h"
#include "Kit/UIModule/ScreenManager.h"

using namespace Game;
using namespace Engine::Testing;

namespace {

// The hero must already own a W_Sword: GiveHimThings adds none, and front() needs a list that
// isn't empty.
std::shared_ptr<Item> Sword(Player& player) {
    return player.Get<InventoryManager>().GetItemFromId("W_Sword", true).front();
}
// Goes through the six kinds in turn and starts again after the last: 5 leaves out W_Hammer, and 7
// would end with a second gold. Each reward is an Asset of its own, so a screen that changes one
// doesn't touch the others.
AssetList Rewards(int count) {
    const Asset kinds[] = {{"gold", 12500, "Currency"}, {"W_Bow", 1, "Item"},           {"stone", 40, "Currency"},
                           {"gem", 25, "Currency"},     {"slash_shard", 3, "Currency"}, {"W_Hammer", 1, "Item"}};
    AssetList rewards;
    for (int i = 0; i < count; ++i) rewards.push_back(std::make_shared<Asset>(kinds[i % std::size(kinds)]));
    return rewards;
}
template<class Model> Model Won(int count) { return Model(Rewards(count)); }
// Fills the result of a won floor so that the way to a next floor is offered; both flags are set
// together.
template<class Model> Model NextFloor() {
    Model model(Rewards(5));
    model.PackageId = "tower_key";
    model.HasNextFloor = model.NextFloorWithoutKey = true;
    return model;
}
std::vector<std::shared_ptr<Item>> StorageOf(Player& player) {
    return player.Get<InventoryManager>().GetAllAvailableItems();
}

// Needs a started game, since it works on the services of the running program. It adds to what is
// there, so a second call doubles the sums and brings six more workers.
void GiveHimThings(Player& player) {
    auto& wallet = player.Get<WalletManager>();
    for (const char* currency : {"gold", "gem", "stone", "iron_ore", "slash_shard", "item_upgrade_mat", "star_fragment",
                                 "evolution_fragment", "arthur_heroshard"})
        wallet.Add(currency, 12345);
    for (int i = 0; i < 6; ++i) player.Get<WorkerManager>().AddRandomWorker();
    auto& inventory = player.Get<InventoryManager>();
    int number = 0;
    for (const char* thing : {"W_Bow", "W_Dagger", "W_Axe", "W_Hammer", "W_Staff", "W_Totem"}) {
        // Counted up before use, so W_Bow is thing1 with the values 2 and 5 and rarity 2, and
        // W_Totem is thing6 with 7 and 25 and rarity 1. The rarities run 2, 3, 1 and repeat, so
        // the storage shows a mixture.
        ++number;
        inventory.AddItemToStorage(Format("thing{0}", number), thing, 1 + number, 1 + number * 4,
                                   static_cast<Rarity>(number % 3 + 1), "test", true, true);
    }
}

// The list is built without a Player. Entries with fixed data get their model at once; those that
// need the hero's items get a function, which can run only when the screen is opened with a
// player. An entry wrapped in Then has an empty name inside, because only the outer name reaches
// the list. Keep the outer names distinct, as LookAtAllScreens builds the names for its callback
// from them.
std::vector<GameScreen> ScreensOfPlay() {
    return {
        {"MainScreen", [](Player&) {}, true},
        Opens<LoadingScreenPresenter>("Loading"),
        Opens<WayfarLoadingScreenPresenter>("LoadingWorld"),
        Opens<InventoryScreenPresenter>("Pack", InventoryScreenModel{0}),
        Then(Opens<InventoryScreenPresenter>("", InventoryScreenModel{0}), "PackBuy", "btnUnlockSlot"),
        Opens<InventoryScreenPresenter>("PackHero", InventoryScreenModel{1}),
        Then(Opens<InventoryScreenPresenter>("", InventoryScreenModel{1}), "PackGifts", "passiveSkillTab"),
        Opens<HeroDetailScreenPresenter>("Hero", HeroModel{"Arthur"}),
        Opens<HeroDetailScreenPresenter>("HeroLocked", HeroModel{"Luna"}),
        Opens<HeroStatPresenter>("HeroNumbers", HeroStatModel{"Arthur"}),
        Opens<InventoryScreenPresenter>("PackStorage", InventoryScreenModel{2}),
        Shows<InventoryItemDetailPresenter>("Item",
                                            [](auto& player) { return InventoryItemDetailModel{Sword(player)}; }),
        Shows<InventoryItemDetailPresenter>("ItemWithExtras",
                                            [](auto& player) {
                                                // Takes the last item in storage and leaves the
                                                // sword alone, which other entries show unchanged.
                                                // The upgrade and the roll are real changes to the
                                                // hero's data, so entries that take the last item
                                                // after this one may find them.
                                                const auto item = StorageOf(player).back();
                                                // `player` has a deduced type here, so `template` is
                                                // needed; without it the compiler would read the <
                                                // after Get as a comparison.
                                                player.template Get<UserDataManager>().UpgradeItemRarity(
                                                    item->Id, Rarity::Epic, false, false);
                                                player.template Get<ItemService>().ModifierRoll(*item, {}, true);
                                                return InventoryItemDetailModel{item};
                                            }),
        Shows<ShowItemDetailViewPresenter>(
            "ItemShown", [](auto& player) { return InventoryItemDetailModel{StorageOf(player).back()}; }),
        Shows<ItemUpgradePreviewPopupPresenter>("ItemStars",
                                                [](auto& player) {
                                                    // The empty braces choose the default mode; the next
                                                    // entry opens the same popup with the mode for
                                                    // rarity.
                                                    return ItemUpgradePreviewPopupModel{{}, Sword(player)->Id};
                                                }),
        Shows<ItemUpgradePreviewPopupPresenter>(
            "ItemRarity",
            [](auto& player) {
                return ItemUpgradePreviewPopupModel{ItemUpgradePreviewMode::Rarity, Sword(player)->Id};
            }),
        Shows<RerollPopupPresenter>("ItemReroll",
                                    [](auto& player) {
                                        return RerollPopupModel{StorageOf(player).back(), {}};
                                    }),
        Shows<StatsModifyListPopupPresenter>("ItemExtras",
                                             [](auto& player) { return StatsModifyListModel{Sword(player)}; }),
        Opens<RegionMapScreenPresenter>("Map", RegionMapScreenModel{}),
        Opens<WorldMapScreenPresenter>("WorldMap", WorldMapScreenModel{}),
        Opens<QuestRewardPopupPresenter>("Quests"),
        Opens<NewQuestPopupPresenter>(
            "NewQuest",
            AskNewQuestItemModel{"quest_side_oven", "dialog_side_oven", "gold", "120", "GameIcons[gold]", {}, {}}),
        Opens<PlayerLevelUpPopupPresenter>("LevelUp", PlayerLevelUpPopupModel{6}),
        Opens<LevelBonusPopupPresenter>("LevelBonus"),
        Opens<RevivePopupPresenter>("Revive",
                                    RevivePopupModel{[](bool) {}, {{"W_Bow", 1, "Item"}, {"gold", 1250, "Currency"}}}),
        Opens<ProvidePopupPresenter>("Provide",
                                     ProvidePopupModel{{{"gold", 120, "Currency"}, {"stone", 20, "Currency"}}}),
        Opens<ShowPossibleDropPopupPresenter>("PossibleDrop", ShowPossibleDropPopupModel{Rewards(6)}),
        Shows<SwapItemScreenPresenter>("Swap", [](auto& player) { return SwapItemScreenModel{StorageOf(player)}; }),
        Opens<SettingPopupPresenter>("Settings"),
        Then(Opens<SettingPopupPresenter>(""), "SettingsLanguages", "btnShowDropDown"),
        Opens<PlayerProfileScreenPresenter>("Profile"),
        Then(Opens<PlayerProfileScreenPresenter>(""), "ProfileSettings", "btnSettingTab"),
        Opens<CommunityPopupPresenter>("Community"),
        Opens<RatingPopupPresenter>("Rating"),
        Opens<RedemCodePopupPresenter>("Code"),
        Opens<InviteFriendPopupPresenter>("InviteFriend"),
        Opens<DialogPopupPresenter>("Dialog", DialogPopupModel{"dialog_side_oven", "Bram"}),
        Opens<ClaimRewardPopupPresenter>("ClaimReward", Won<ClaimRewardPopupModel>(6)),
        Opens<PreviewRewardPopupPresenter>("PreviewReward", Won<ClaimRewardPopupModel>(6)),
        Opens<ConfirmExitDungeonPresenter>("ConfirmExit", Won<ClaimRewardPopupModel>(3)),
        Opens<DungeonResultPopupPresenter>("DungeonResult", Won<DungeonResultPopupModel>(6)),
        Opens<TowerResultPopupPresenter>("TowerResult", NextFloor<TowerResultPopupModel>()),
        Opens<DefenderResultPopupPresenter>("MillResult", NextFloor<DefenderResultPopupModel>()),
        Opens<MineClaimRewardPopupPresenter>("MineReward", Won<MineClaimRewardPopupModel>(4)),
        Opens<AssetInfoPopupPresenter>(
            "AssetInfo", AssetInfoPopupModel{"stone", "Currency", "stone_description", {}, "stone", "Currency"}),
        Opens<NotificationPopupPresenter>(
            "Notice", NotificationPopupModel{"Wayfar", "A longer text that somebody has to read before he can go on.",
                                             NotificationType::Option}),
        Opens<GameModeScreenPresenter>("Trials"),
        Opens<DefenderScreenPresenter>("Mill"),
        Opens<DefenderPausePopupPresenter>("MillPause", DefenderPausePopupModel{}),
        Opens<TowerScreenPresenter>("Tower"),
        Opens<ExpeditionScreenPresenter>("Expedition"),
        Opens<CombatBossScreenPresenter>("Boss", CombatBossScreenModel{}),
    };
}

// Built at the first call and kept until the program ends. That works for several players one
// after another, because no entry holds a Player: each gets it as an argument when it opens.
const std::vector<GameScreen>& AllScreens() {
    static const std::vector<GameScreen> screens = [] {
        std::vector<GameScreen> all = ScreensOfPlay();
        // The order is play, town, shop. Both functions return a fresh vector, so its entries can
        // be moved out instead of copied.
        for (auto* more : {ScreensOfTown, ScreensOfShop}) std::ranges::move(more(), std::back_inserter(all));
        return all;
    }();
    return screens;
}

} // namespace

// Opens each screen anew for each language, and then changes only the size while it stays open.
// Functions that prepare data therefore run once per language: with three languages,
// ItemWithExtras rolls its extras three times.
void LookAtAllScreens(Player& player, const std::function<void(const std::string&, Object&)>& look,
                      std::string_view which) {
    player.Start();
    GiveHimThings(player);
    auto& screens = player.Get<ScreenManager>();
    auto& localization = player.Get<LocalizationService>();
    for (const GameScreen& screen : AllScreens()) {
        // Any part of a name is enough: "Pack" also finds PackBuy, PackHero and PackStorage. An
        // empty `which` is found at position 0 of each name, so nothing is skipped.
        if (screen.Name.find(which) == screen.Name.npos) continue;
        for (const LanguageInfo& language : localization.GetAvailableLanguages()) {
            localization.SetLocaleAsync(language); // before it opens: some go back to their first page
            screen.Open(player);
            player.Wait(0.7f);
            const auto front = screens.CurrentActiveScreen.Get();
            // The entry MainScreen opens nothing and passes here because the main screen itself is
            // in front. For others this notices only an empty front, not a wrong screen.
            if (!front) throw Error("{0} does not open", screen.Name);
            for (const Vector2 size : {Vector2{720, 1280}, {1080, 2340}, {1536, 2048}}) {
                // The view gets 0.05 s, three frames at 60 per second, to arrange itself before it
                // is looked at. The size stays set, so the next opening begins at 1536 by 2048,
                // and so does whatever follows the last screen.
                Interface::SetScreen(size);
                player.Wait(0.05f);
                // Only the width goes into the name, as in Pack-vi-1080. A further size needs a
                // width of its own, or two pictures would share one name.
                look(Format("{0}-{1}-{2}", screen.Name, language.LanguageCode, size.x), front->CurrentView()->Owner());
            }
            screens.CloseAllScreen<MainScreenPresenter>();
            player.Wait(0.5f);
        }
    }
    // Ends in the first language of the list, whichever was set before the call.
    localization.SetLocaleAsync(localization.GetAvailableLanguages().front());
}

// Doesn't start the game: the caller must have done so. It doesn't check that anything opened
// either; an Error can come only from the steps themselves.
void OpenAllScreens(Player& player) {
    GiveHimThings(player);
    for (const GameScreen& screen : AllScreens()) {
        screen.Open(player);
        player.Wait(0.7f);
        player.Get<ScreenManager>().CloseAllScreen<MainScreenPresenter>();
        player.Wait(0.5f);
    }
}

// Tries the moments at which opening and closing can cross: two requests without a frame between
// them, a close shortly after, a new request while that close may still be running, and a step
// back at once. Afterwards the hero must be able to play on.
void RushThroughAllScreens(Player& player) {
    player.Start();
    GiveHimThings(player);
    auto& screens = player.Get<ScreenManager>();
    // How long the screen has to open before it is closed again. The frames are turned into
    // seconds at 60 per second, so 5 means about 0.083 s; at another FramesPerSecond the number of
    // frames differs.
    for (const int frames : {0, 1, 5}) {
        for (const GameScreen& screen : AllScreens()) {
            if (screen.IsPage) continue;
            screen.Open(player);
            screen.Open(player);
            player.Wait(static_cast<float>(frames) / 60);
            screens.CloseAllScreen<MainScreenPresenter>();
            player.Wait(static_cast<float>(frames) / 60);
            screen.Open(player);
            // Follows the request without a frame between, and nobody waits for its result. The
            // half second lets both come to an end, and the second CloseAllScreen removes a screen
            // that arrived only after the step back.
            screens.CloseCurrentScreen().Forget();
            player.Wait(0.5f);
            screens.CloseAllScreen<MainScreenPresenter>();
            player.Wait(0.5f);
            // The button of the main screen stands for all of it: if something still covers or
            // blocks the screen, it isn't seen, and the Error names the entry and the pause.
            if (!player.Sees("MainScreenView/BtnInventory"))
                throw Error("After {0}, closed {1} frames later, he cannot play on", screen.Name, frames);
        }
    }
}
