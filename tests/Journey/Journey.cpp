// Plays the game as a new player would: prints when each step was reached, beside the minute that is planned for it. Ends
// with code 1 when a step isn't reached.
//
//     Journey                   the first two chapters
//     Journey --long            all chapters, until the King is dead
//     Journey --long DIR        keeps screenshots in DIR, and the save before each chapter
//     Journey --long --careful  packs the backpack as well as possible
//     Journey --week DIR        seven days, half an hour each after the first
//     Journey DIR quarry        continues from the save before that chapter; --week DIR day4: from that day
//     Journey DIR packs         compares how careless and careful players pack before each chapter and day; ends with
//                               code 1 when care pays too little or too much
//     Journey DIR screens       takes screenshots of all screens; with a name, only of those with it in their names
//     Journey DIR finger king   random touches for ten minutes, with restarts and clock changes, from the save before that
//                               chapter, or as a new player
//     Journey DIR fight 4       films ten seconds of a fight with 4 enemies; of one kind: fight 2 Buoy
//     Journey DIR tower king    plays a game mode (mill, fall, tower, keys or expedition) from the save before that chapter
//     Journey DIR stage king 1 10   compares careless and careful players in stages 1 to 10 of the mill; floor: of the
//                               tower, map: of expeditions. --count: nobody dies, and the damage is counted
//     Journey DIR way king 0,0 -105,147   walks from one position of the region to another
//     Journey DIR harbour end 18   fights the Harbour Master at player level 18, dies, and comes back;
//                               main_18_stairs: plays through Ebbmarsh from that task on; bridge, hour: measures the cost
//                               of crossing it, and of an hour of fights there. --film films the boss
//     --vi                      in Vietnamese
//     --film                    a screenshot every two seconds; --film=10: ten a second
//     --screen=720,1280         screen size in pixels
//     --seed=7                  another seed for all random numbers

#include "Journey/Deeds.h"
#include "Journey/Finger.h"
#include "Journey/Growth.h"
#include "Journey/Harbour.h"
#include "Journey/PackTrial.h"
#include "Journey/Pupil.h"
#include "Journey/Screens.h"
#include "Journey/Trials.h"
#include "Journey/Week.h"

#include "Engine/Base/Clock.h"
#include "Engine/Base/Log.h"
#include "Engine/Data/Files.h"
#include "Engine/Entities/Transform.h"
#include "Engine/Render/Renderer.h"
#include "Engine/UI/Interface.h"
#include "Engine/UI/Testing.h"
#include "Foundation/EntityCore/GlobalRandom.h"
#include "Foundation/REDIzar/StatSystems/Stats.h"
#include "Foundation/ToolsCollection/Wallet.h"
#include "Game/Rules/QuestModule/Manager/QuestManager.h"
#include "Game/Rules/UserData/InventoryManager.h"
#include "Game/Rules/UserData/UserDataManager.h"
#include "Game/World/CommonSystems/Components.h"
#include "Game/World/CommonSystems/EnemyPrefabFactory.h"
#include "Game/World/TeleportFlow/TeleportManager.h"
#include "Kit/Utilities/Extensions.h"

#include <cstdio>
#include <filesystem>
#include <unistd.h>

namespace {

using namespace Game;
namespace fs = std::filesystem;

struct Folder { // goes after the game that writes into it
    fs::path path = fs::temp_directory_path() / Format("wayfar-journey-{0}", getpid());
    ~Folder() {
        std::error_code ignored;
        fs::remove_all(path, ignored);
    }
};

struct Journey {
    Folder data;
    Player player{data.path};
    Deeds deeds{player};
    Pupil pupil{player, deeds};
    std::string pictures;    // a folder, or none
    bool isInAHurry = false; // keeps no pictures: one takes as long as half a minute of play
    int step = 0;
    std::vector<std::pair<float, float>> pace{{0, 0}}; // minutes of his, and of a person

    void Reached(const std::string& what, float minute, bool isWorthAPicture = true) {
        if (minute > pace.back().second) pace.emplace_back(player.Minutes(), minute);
        std::printf("%5.1f min  (%4.1f)  level %d  fell %d times  %s\n", player.Minutes(), minute,
                    player.Get<UserDataManager>().PlayerLevelValue(), deeds.Falls, what.c_str());
        std::fflush(stdout);
        if (!pictures.empty() && isWorthAPicture && !isInAHurry)
            player.Picture(Format("{0}/{1}.png", pictures, ++step));
    }
    void Paid(const std::string& quest, const std::string& what, float minute) {
        deeds.Claim();
        if (!player.Get<QuestManager>().IsQuestRewarded(quest)) throw Error("Nobody thanks him for {0}", quest);
        Reached(what, minute);
    }

    void ShowTallies() {
        deeds.Count();
        struct Row {
            float SecondsToKill, GoldAMinute;
        };
        constexpr Row meant[] = {{2.6f, 32}, {2, 42},    {2.2f, 47}, {2.7f, 52}, {2.7f, 64},
                                 {2.6f, 70}, {2.9f, 72}, {2.8f, 79}, {2.7f, 115}};
        std::printf("level  minutes  seconds to kill (meant)  gold a minute (meant)\n");
        for (const auto& [level, tally] : deeds.Tallies) {
            const Row row = meant[std::min<size_t>(level, std::size(meant)) - 1];
            std::printf("%5d %8.1f %16.1f (%.1f) %15.0f (%.0f)\n", level, tally.Minutes,
                        tally.Fighting / static_cast<float>(std::max(tally.Kills, 1)), row.SecondsToKill,
                        static_cast<float>(tally.Gold) / std::max(tally.Minutes, 0.1f), row.GoldAMinute);
        }
    }

    // ---- Tutorials

    void Story() {
        pupil.LiveThroughStory([&](const std::string& part) { Reached(part, 1.5f); });
    }
    // Does what the hand shows, until that tutorial has ended.
    void Learn(int tutorial, const std::string& what, float minute) {
        pupil.Follow(tutorial, [&](const std::string& shown) {
            std::printf("%21s%s\n", "shown: ", shown.c_str());
            if (!pictures.empty() && !isInAHurry) player.Picture(Format("{0}/{1}_{2}.png", pictures, tutorial, ++step));
        });
        Reached(what, minute);
    }

    // Films a fight of ten seconds, four pictures a second. The hero stands still, with enough health to survive.
    void FilmFight(int enemies, std::string_view only) {
        player.WalkTo({0, 0, -14});
        player.World().Edit<StatHashMap>(player.Hero()).Find(StatName::MaxHealth)->SetBaseValue(100 + 40 * enemies);
        player.World().Edit<StatHashMap>(player.Hero()).SetStatValue(StatName::Health, 100 + 40 * enemies);
        constexpr const char* kinds[] = {"Slime", "Wolf", "Slime", "Wolf", "Wisp"};
        auto& factory = player.Get<EnemyPrefabFactory>();
        for (int i = 0; i < enemies; ++i) {
            const float angle = static_cast<float>(i) * 2.4f, far = 4.5f + static_cast<float>(i % 3);
            const Vector3 place = player.Place() + Vector3{std::cos(angle), 0, std::sin(angle)} * far;
            const std::string kind(only.empty() ? kinds[i % std::size(kinds)] : only);
            const Entity enemy = factory.CreateEntity(
                player.World(), {player.Get<EnemyBlueprint>().GetDataById(kind), 1}, {"Film", place, kind, 2});
            player.World().Edit<LocalTransform>(enemy).Position = place;
        }
        Engine::Renderer camera(Engine::Interface::ScreenSize());
        for (int i = 0; i < 40; ++i) {
            player.Wait(0.25f);
            camera.SavePicture(Format("{0}/fight-{1}{2}-{3:00}.png", pictures, enemies, only, i));
        }
    }

    // Converts the automatic player's time into a person's, who also looks and reads.
    float ForAPerson(float minute) const {
        auto next = std::ranges::find_if(pace, [&](auto& step) { return step.first >= minute; });
        if (next == pace.begin()) return 0;
        if (next == pace.end()) return pace.back().second + minute - pace.back().first;
        const auto before = next - 1;
        const float part = (minute - before->first) / std::max(next->first - before->first, 0.01f);
        return before->second + part * (next->second - before->second);
    }

    void ShowFinds() {
        std::printf("found, by the minutes of a person:");
        Rarity best = Rarity::Common;
        int shown = 0;
        for (const Deeds::Found& find : deeds.Finds) {
            const bool isBetter = find.Rarity > std::exchange(best, std::max(best, find.Rarity));
            std::printf("%s%5.1f %s%s", shown++ % 4 ? "   " : "\n   ", ForAPerson(find.Minute), find.What.c_str(),
                        isBetter ? Format(" (the first {0})", EnumText(find.Rarity)).c_str() : "");
        }
        std::printf("\n%zu things\n", deeds.Finds.size());
    }

    // ---- Screenshots

    void LookAround() {
        Reached("wakes by the fire", 3);
        player.Tap("BtnInventory");
        player.Wait(1);
        Reached("looks into the pack", 3.5f);
        player.Tap("ItemHolder");
        Reached("reads what his sword can do", 3.5f);
        player.Tap("btnBackToInventory");
        player.Tap("btnCharacterTab");
        player.Wait(0.5f);
        Reached("looks at himself", 3.5f);
        player.Tap("btnBack");
        player.Tap("OpenFullMapBtn");
        player.Wait(0.5f);
        Reached("looks at the map", 4);
        player.Tap("openWorldMapBtn");
        player.Wait(0.5f);
        Reached("sees how large the world is", 4);
        player.Tap("closeButton");
        player.Wait(0.5f);
        player.Tap("closeBtn");
        player.Wait(0.5f);
    }

    void FallAndRise() {
        player.Until(
            [&] { // his own breath may heal him in the same moment
                player.World().Edit<StatHashMap>(player.Hero()).SetStatValue(StatName::Health, 0);
                return player.World().IsOn<DeathTag>(player.Hero());
            },
            2);
        player.Wait(2);
        Reached("falls", 8);
        player.Tap("quickSurrender");
        player.Wait(2);
        if (!deeds.IsHome()) throw Error("He wakes elsewhere");
        Reached("wakes by the fire again", 8);
    }

    // ---- The road to the King

    void Waking() {
        LookAround();
        FirstThanks();
        FallAndRise();
    }

    void FirstThanks() {
        Learn(10, "holds the stick", 4);
        Learn(20, "meets somebody of straw", 4.5f);
        player.WalkTo({0, 0, -20});
        Reached("walks over the bridge", 5);
        deeds.HuntFor("main_1_slimes", "Slime", {{0, 0, -27}});
        Learn(30, "steps out of the red", 7);
        Paid("main_1", "has freed the buttercups", 7);
        Learn(40, "puts a second weapon beside the first", 8);
        player.Tap("btnBack");
        player.Tap("OpenFullMapBtn");
        player.Tap("TeleportPoint/btnPoint");
        player.Wait(0.8f); // the map glides there
        player.Tap("TeleportPoint/btnInteract");
        if (!player.Until([&] { return player.Sees("BtnInventory") && deeds.IsHome(); }, 8))
            throw Error("The lamp does not lead him home");
        player.Wait(1.5f);
        Reached("flies home", 8);
        deeds.HuntFor("main_2_wolves", "Wolf", {{15, 0, 26}});
        Paid("main_2", "has met the Grumblewolves", 11);
    }

    // Starts the production of stone, and lets eight hours pass offline.
    void SleepOverIt() {
        deeds.Employ("BuildingInteract_Mining", "stone", 10);
        Reached("gives the miner something to dig", 22);
        const int before = player.Get<WalletManager>().Get("stone")->Get();
        Clock::Advance(8 * 3600);
        player.Start();
        deeds.GoTo({-1.5f, 0, 12}, 0.5f);
        player.Tap("claimPanel/btn");
        player.Wait(0.5f);
        const int broken = player.Get<WalletManager>().Get("stone")->Get() - before;
        if (broken < 20) throw Error("They have broken {0} stone instead of 20", broken);
        Reached("takes what they have broken while he was away", 22);
    }

    void TownWakes() {
        Learn(50, "builds as he is shown", 13);
        Paid("main_3", "has a roof for the fire", 13);
        Learn(60, "turns what does not fit", 14);
        player.Tap("btnBack");
        deeds.HuntFor("main_4_wolves", "Wolf", {{15, 0, 26}});
        deeds.Claim();
        deeds.EarnGold(50, {15, 0, 26});
        deeds.Improve(1);
        Paid("main_4", "makes his sword better", 15);
        if (!player.Until([&] { return pupil.Arrow().has_value(); }, 10))
            throw Error("Nobody shows him the way to Pip");
        deeds.Play("main_5_miner", {-28, 0, 56});
        Learn(70, "has freed a lost miner", 19);
        deeds.Claim();
        deeds.EarnGold(125, {1, 0, 60});
        deeds.FlyHome();
        deeds.Build("Mining_Building", {-1.5f, 0, 12}, 22);
        deeds.Claim();
        Learn(80, "gives Pip work", 21);
        player.Tap("exitButton");
        SleepOverIt();
        Paid("main_5", "has a mine", 22);
        deeds.EarnGold(100, {15, 0, 26});
        player.Tap("BtnInventory");
        player.Tap("btnUnlockSlot");
        player.Tap("Map_5_5_50/btnUnlock");
        player.Tap("Map_5_4_49/btnUnlock");
        player.Tap("btnConfirm");
        player.Wait(1);
        Reached("has more room in his pack", 23);
        player.Tap("btnBack");
        deeds.Claim();
        deeds.EarnGold(80, {-22, 0, 9});
        deeds.Light({-45, 0, 7});
        Reached("lights the way to the Crooked Orchard", 24);
        Paid("main_6", "has light and room", 24);
        deeds.EarnGold(150, {-66, 0, 25});
        deeds.MakeReady(0);
    }

    void TheOak() {
        const int before = deeds.Gold();
        bool wasCalledAway = false;
        deeds.Delve({16, 0, 95.5f}, [&](const std::string& room) {
            Reached(room + " of the Hollow Oak", 30);
            if (room != "Trunk" || std::exchange(wasCalledAway, true)) return;
            player.Start(); // he closes the game inside, and comes back another time
            if (!deeds.IsHome() || deeds.Gold() <= before) throw Error("What he has found inside is lost");
            Clock::Advance(300);
        });
        Paid("main_7", "has spoken with Auntie Hum", 34);
    }

    void TheQuarry() {
        deeds.EarnGold(160, {-66, 0, 25});
        deeds.Light({-46, 0, 76.5f});
        Reached("lights the way to the Old Quarry", 35);
        deeds.MakeReady(0);
        Reached("has packed what he has found", 36);
        deeds.Play("main_8_stone", {-63, 0, 52}, 1);
        Reached("has broken the first stone", 37);
        deeds.Play("main_8_stone", {-107, 0, 53});
        Reached("has stone enough", 39);
        deeds.HuntFor("main_8_anvil", "SergeantAnvil", {{-107, 0, 104}});
        Paid("main_8", "has beaten Sergeant Anvil", 41);
    }

    void TeaAndIron() {
        deeds.Dig("iron_ore", 4, {-52, 0, 107});
        deeds.Claim();
        Reached("has iron for two kits", 42);
        deeds.EarnGold(200, {-66, 0, 72});
        deeds.FlyHome();
        deeds.Build("Smelting_Building", {1.5f, 0, 12}, 42);
        deeds.Claim(); // Bram comes to work
        deeds.Employ("BuildingInteract_Smelting", "item_upgrade_mat", 2);
        deeds.EarnGold(250, {15, 0, 26});
        player.Wait(300);
        deeds.GoTo({1.5f, 0, 12}, 0.5f); // the kits fly to him
        player.Wait(1);
        deeds.Improve(3);
        Paid("main_9", "drinks tea with Bram", 44);
        WarmTheOven();
    }

    void WarmTheOven() {
        const int before = deeds.Has("item_upgrade_mat");
        deeds.GoTo({1.3f, 0, 12.2f}, 0.6f);
        for (const char* step :
             {"Bram/board/sign", "btnAccept", "DialogPopupView/panel/btnClose", "submitBtn", "Bram/board/sign"}) {
            player.Tap(step);
            player.Wait(1);
        }
        deeds.Claim();
        if (deeds.Has("item_upgrade_mat") != before + 2) throw Error("Bram thanks for nothing");
        Reached("has done Bram a favour", 45);
    }

    void LampsInTheMarsh() {
        deeds.EarnGold(500, {-66, 0, 72});
        deeds.MakeReady(250);
        deeds.Light({45.6f, 0, 83.6f});
        Reached("lights the way to the Lantern Marsh", 46);
        deeds.HuntFor("main_10_wisps", "Wisp", {{61.5f, 0, 85}, {89, 0, 55}, {89, 0, 81}, {72, 0, 100}});
        Reached("has blown out ten wisps", 48);
        deeds.Play("main_10_plates", {108, 0, 72});
        Paid("main_10", "has lit the four stones", 50);
    }

    // The salvage building, after the first boss: star and rarity upgrade.
    void SecondChances() {
        deeds.EarnGold(550, {0, 0, 160});
        deeds.FlyHome();
        deeds.Build("Salvage_Building", {-1.5f, 0, 7}, 32);
        const bool hasStar = deeds.GiveAStar();
        Reached(hasStar ? "makes two things into one with a star more" : "has nothing that a star could come of", 65);
        deeds.TakeApart();
        Reached("has an old thing taken apart", 65);
        Reached(deeds.TryARarity() ? "drinks tea with a thing in the steam" : "has nothing for the pot", 65);
    }

    void PracticeForKings() {
        deeds.EarnGold(800, {89, 0, 81});
        deeds.MakeReady(400);
        deeds.Light({2, 0, 125});
        Reached("lights the way to the Long Hedge", 52);
        if (!deeds.IsDone("main_11_hero")) deeds.Promote(2);
        deeds.HuntFor("main_11_gnomes", "Gnome", {{0, 0, 160}});
        Paid("main_11", "has the better of the gnomes", 55);
    }

    void TheGarden() {
        deeds.EarnGold(900, {0, 0, 160});
        deeds.MakeReady(500);
        deeds.Light({2.6f, 0, 205});
        Reached("lights the way to the King's Garden", 57);
        deeds.GoTo({0, 0, 222}, 2);
        player.WalkTo({0, 0, 233.5f}, 0.5f, 20);
        if (!player.Until([&] { return player.Sees("CombatBossScreenView"); }, 20)) throw Error("He never comes free");
        Reached("meets the King", 58);
        deeds.HuntFor("main_12_king", "BrambleKing", {{0, 0, 233.5f}});
        player.Wait(2);
        Paid("main_12", "has trimmed the King", 60);
        SecondChances();
    }
};

} // namespace

int main(int count, char** arguments) {
    struct Chapter {
        std::string_view name;
        void (Journey::*play)();
    };
    constexpr Chapter chapters[] = {{"story", &Journey::Story},           {"waking", &Journey::Waking},
                                    {"town", &Journey::TownWakes},        {"oak", &Journey::TheOak},
                                    {"quarry", &Journey::TheQuarry},      {"tea", &Journey::TeaAndIron},
                                    {"marsh", &Journey::LampsInTheMarsh}, {"hedge", &Journey::PracticeForKings},
                                    {"king", &Journey::TheGarden}};

    std::vector<std::string_view> words(arguments + 1, arguments + count);
    const bool isWeek = std::erase(words, "--week") > 0;
    const bool isLong = std::erase(words, "--long") > 0 || isWeek;
    const bool isCareful = std::erase(words, "--careful") > 0;
    const bool isVietnamese = std::erase(words, "--vi") > 0;
    const bool isCounting = std::erase(words, "--count") > 0;
    Vector2 screen;
    std::erase_if(words, [&](std::string_view word) {
        return std::sscanf(std::string(word).c_str(), "--screen=%f,%f", &screen.x, &screen.y) == 2;
    });
    int seed = 1;
    std::erase_if(words, [&](std::string_view word) { return std::sscanf(word.data(), "--seed=%d", &seed) == 1; });
    GlobalRandom::Seed(static_cast<uint32_t>(seed));
    bool isFilmed = std::erase(words, "--film") > 0;
    float picturesASecond = 0.5f;
    isFilmed |= std::erase_if(words, [&](std::string_view word) {
                    return std::sscanf(word.data(), "--film=%f", &picturesASecond) == 1;
                }) > 0;
    words.resize(5);
    const auto [folder, first, which] = std::tuple(words[0], words[1], words[2]);
    Journey journey;
    journey.pictures = folder;
    if (!folder.empty()) fs::create_directories(folder);
    journey.deeds.IsCareful = isCareful;
    if (isVietnamese) journey.player.Language = "vi";
    if (screen.x > 0) Interface::SetScreen(screen);
    if (isFilmed && first != "harbour") {
        journey.player.EachFrame = [&journey, picturesASecond, next = 0]() mutable {
            if (journey.player.Minutes() * 60 * picturesASecond < static_cast<float>(next)) return;
            journey.player.Picture(Format("{0}/film-{1:0000}.png", journey.pictures, next++));
        };
    }
    try {
        if (first == "screens") { // Journey FOLDER screens [Hero], or [-vi-720], or [Hero-vi-720]
            const auto look = [&](const std::string& name, Object&) {
                if (name.find(which) != name.npos)
                    journey.player.Picture(Format("{0}/{1}.png", journey.pictures, name));
            };
            LookAtAllScreens(journey.player, look, which.substr(0, which.find('-')));
            return 0;
        }
        if (first == "finger") {
            const fs::path kept = fs::path(journey.pictures) / "before" / which;
            if (!which.empty() && fs::exists(kept)) fs::copy(kept, journey.data.path, fs::copy_options::recursive);
            journey.player.Start();
            Finger(journey.player, journey.deeds, static_cast<unsigned>(seed)).Play(600);
            return 0;
        }
        if (first == "fight") {
            journey.player.Start();
            journey.FilmFight(std::stoi(std::string(which)), words[3]);
            return 0;
        }
        if (first == "way") {
            fs::copy(fs::path(journey.pictures) / "before" / which, journey.data.path, fs::copy_options::recursive);
            journey.player.Start();
            auto place = [](std::string_view text) {
                Vector3 at;
                if (std::sscanf(std::string(text).c_str(), "%f,%f", &at.x, &at.z) != 2)
                    throw Error("Where is {0}?", text);
                return at;
            };
            journey.player.Get<TeleportManager>().Teleport(place(words[3]), {});
            journey.player.Wait(6);
            journey.Reached("is there", 0);
            journey.deeds.GoTo(place(words[4]));
            journey.Reached("has arrived", 0);
            return 0;
        }
        if (first == "mill" || first == "tower" || first == "keys" || first == "expedition" || first == "fall") {
            fs::copy(fs::path(journey.pictures) / "before" / which, journey.data.path, fs::copy_options::recursive);
            journey.player.Start();
            Trials trials(journey.player, journey.deeds, [&](const std::string& step) { journey.Reached(step, 0); });
            if (first == "mill") trials.DefendMill();
            if (first == "fall") trials.LoseMill();
            if (first == "tower") trials.ClimbTower();
            if (first == "keys") trials.PayForTower();
            if (first == "expedition") trials.GoOnExpedition();
            return Log::ErrorCount() ? 1 : 0;
        }
        if (first == "stage" || first == "floor" || first == "map") {
            fs::copy(fs::path(journey.pictures) / "before" / which, journey.data.path, fs::copy_options::recursive);
            journey.player.Start();
            Trials trials(journey.player, journey.deeds, [&](const std::string& step) { journey.Reached(step, 0); });
            trials.IsCounting = isCounting;
            const int from = std::atoi(std::string(words[3]).c_str()), to = std::atoi(std::string(words[4]).c_str());
            for (int number = from; number <= std::max(from, to); ++number) trials.Compare(first, number);
            return 0;
        }
        if (first == "harbour") {
            journey.player.FramesPerSecond = 30;
            Ledger ledger(journey.player);
            Harbour harbour(journey.player, journey.deeds, ledger,
                            [&](const std::string& step) { journey.Reached(step, 0); });
            if (isFilmed) harbour.Film = journey.pictures;
            if (which == "bridge" || which == "hour") journey.pictures.clear(); // they cost more than what is measured
            const std::pair<std::string_view, void (Harbour::*)()> ways[] = {
                {"end", &Harbour::MeetMaster}, {"bridge", &Harbour::CrossBridge}, {"hour", &Harbour::SpendHour}};
            auto way = std::ranges::find(ways, which, &std::pair<std::string_view, void (Harbour::*)()>::first);
            const bool isQuest = way == std::end(ways);
            harbour.Come(isQuest          ? std::string(which)
                         : which == "end" ? "main_24_master"
                                          : "main_13_quay",
                         std::max(std::atoi(std::string(words[3]).c_str()), 12), isCareful);
            isQuest ? harbour.FollowQuests() : (harbour.*way->second)();
            return Log::ErrorCount() ? 1 : 0;
        }
        if (first == "packs") {
            PackTrial trial(journey.player);
            std::multimap<std::string, fs::path> kept; // by the time at which he came there
            for (const fs::path& one : fs::directory_iterator(fs::path(journey.pictures) / "before")) {
                if (fs::exists(one / "SaveData") && (which.empty() || which == one.filename()))
                    kept.emplace(ReadFile((one / "clock").string()), one);
            }
            for (auto& [time, stood] : kept) {
                journey.player.Close();
                fs::remove_all(journey.data.path);
                fs::copy(stood, journey.data.path, fs::copy_options::recursive);
                Clock::Set(*DateTime::Parse(time));
                journey.player.Start();
                journey.player.Wait(4); // an offer may greet him
                journey.deeds.Settle();
                trial.Ask(stood.filename());
            }
            return trial.Judge() ? 0 : 1;
        }
        if (isWeek) {
            journey.player.FramesPerSecond = 30;
            // Sessions begin in the morning: free keys return at midnight, and a session around it would change the results.
            Clock::Set(Clock::UtcNow().Date() + TimeSpan::Hours(8));
        }
        journey.isInAHurry = isWeek;
        journey.player.IsShownTheWay = true;
        bool plays = first.empty();
        auto begins = [&](std::string_view chapter) { // after a break; false: that was another time
            const fs::path kept = fs::path(journey.pictures) / "before" / chapter;
            if (chapter == first) {
                plays = true;
                fs::copy(kept, journey.data.path, fs::copy_options::recursive);
                Clock::Set(*DateTime::Parse(ReadFile((kept / "clock").string())));
            }
            if (!plays) return false;
            journey.player.Close();
            if (!journey.pictures.empty() && chapter != first) {
                fs::remove_all(kept);
                fs::create_directories(journey.data.path);
                fs::create_directories(kept);
                fs::copy(journey.data.path, kept, fs::copy_options::recursive);
                WriteFileWhole((kept / "clock").string(), Clock::UtcNow().ToIso());
            }
            journey.player.Start();
            return true;
        };
        Ledger ledger(journey.player);
        for (const Chapter& chapter : chapters) {
            if (first.empty() && !isLong && chapter.name == "quarry") break;
            if (begins(chapter.name)) (journey.*chapter.play)();
        }
        if (plays) {
            journey.ShowTallies();
            journey.ShowFinds();
        }
        if (isWeek) {
            journey.isInAHurry = false;
            Week week(journey.player, journey.deeds, ledger,
                      [&](const std::string& step, bool isEvening) { journey.Reached(step, 0, isEvening); });
            if (plays) week.GoToBed(1);
            for (int day = 2; day <= 7; ++day) {
                if (plays) Clock::Advance(23.5f * 3600);
                if (begins(Format("day{0}", day))) week.Play(day);
            }
            std::printf("\n%s%s", week.Report.c_str(), ledger.Jumps.c_str());
            if (!week.IsWell || !ledger.Jumps.empty()) return 1;
        }
        if (!plays) throw Error("There is no chapter {0}", first);
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s (--seed=%d)\n", error.what(), seed);
        if (!journey.pictures.empty()) journey.player.Picture(journey.pictures + "/end.png");
        return 1;
    }
    return Log::ErrorCount() ? 1 : 0;
}
