// Heroes with the game's tables: starting items, bonuses, stats and power.
#include "Game/Rules/UserData/Player.h"

#include "Engine/Base/Log.h"
#include "Foundation/EntityCore/GameState.h"
#include "Foundation/REDIzar/CasterSystems/Components.h"
#include "Game/Rules/QuestModule/Signals.h"
#include "Game/Rules/UserData/HeroManager.h"

#include <gtest/gtest.h>

namespace Game {
namespace {

struct HeroTest : testing::Test, Player {
    void Earn(const std::string& currency, int amount) { services.Resolve<WalletManager>().Add(currency, amount); }
    // Builds a percent bonus that follows a stat. The id joins stat and target, so bonuses for
    // different targets stay apart: "Range" for "W_Bow" becomes "RangeW_Bow".
    BonusStatRecord Dynamic(std::string stat, float value, Blueprints::TargetType target, std::string targetId = "") {
        BonusStatRecord bonus;
        bonus.Id = stat + targetId;
        bonus.TargetType = target;
        bonus.TargetId = targetId;
        bonus.IsDynamicBonus = bonus.IsDynamicPercent = true;
        bonus.DynamicStatId = stat;
        bonus.DynamicValue = value;
        return bonus;
    }
};

} // namespace

TEST_F(HeroTest, AFirstStartOwnsAHeroWithHisSwordInTheBackpack) {
    std::vector<std::string> deeds;
    // Has to listen before Load, because the starting item is handed out and announced during it.
    auto heard = services.Signals().Subscribe<TrackingQuestSignal>([&](const TrackingQuestSignal& deed) {
        if (deed.RequirementType == "own_item") deeds.push_back(deed.RequirementIds.at(0));
    });
    Load();
    ASSERT_NE(user().GetSelectedCharacter(), nullptr);
    EXPECT_EQ(user().GetSelectedCharacterId(), "Arthur");
    EXPECT_EQ(user().UnlockedCharacterCount(), 1);
    PresetItems& preset = user().GetCurrentPreset();
    ASSERT_EQ(preset.size(), 1u);
    auto sword = inventory().GetSpecificItem(preset.begin()->first);
    EXPECT_EQ(sword->BlueprintId, "W_Sword");
    EXPECT_EQ(sword->FromSource, "StartItem");
    EXPECT_TRUE(sword->IsEquipped);
    EXPECT_EQ(sword->Id.size(), 25u);
    // Comparing the whole list also shows that the sword is announced once and not again when it
    // is put into the backpack.
    EXPECT_EQ(deeds, std::vector<std::string>{"W_Sword"});
    EXPECT_FALSE(user().CanRemove(sword->Id));
    EXPECT_EQ(preset.begin()->second.OverLayItemSlots->GetList.size(), 2u);

    user().Data->CharactersData.emplace("Gone", std::make_shared<Character>("Gone", 4)); // no longer in any table
    user().Data->SelectedCharacterId = "Gone";
    // Runs the check of loaded data again. A selected hero without a table entry must give way to
    // one that exists.
    user().OnDataInitialized();
    EXPECT_EQ(user().GetSelectedCharacterId(), "Arthur");
}

TEST_F(HeroTest, WhatLiesInTheBackpackChangesHisNumbersAtOnce) {
    Load();
    // The stats are read from the hero's and the items' entities, which exist only once the world
    // is entered.
    EnterWorld();
    // The keys of a preset are item ids, so the only entry names the sword.
    const std::string sword = user().GetCurrentPreset().begin()->first;
    const float health = Stat("MaxHealth"), speed = Stat("AttackSpeed"), damage = StatOf(sword, "Damage");
    EXPECT_GT(damage, 0);

    auto hat = Place("hat", "E_SlashHat", 0); // has the sword's trait: together they form a synergy
    EXPECT_FLOAT_EQ(Stat("MaxHealth"), health + hat->GetCurrentStatsDict()["MaxHealth"]);
    EXPECT_GT(Stat("AttackSpeed"), speed);
    const float healthWithHat = Stat("MaxHealth"), speedWithHat = Stat("AttackSpeed");
    // Each calculation has to start from the base values. If it built on the previous result, the
    // bonuses would pile up with every call.
    for (int i = 0; i < 3; ++i) user().RecalculateHeroAndWeaponStat();
    user().UpdateSynergy();
    EXPECT_EQ(Stat("MaxHealth"), healthWithHat) << "working it out again adds nothing";
    EXPECT_EQ(Stat("AttackSpeed"), speedWithHat);

    TakeOut("hat");
    // Compared for exact equality, so removing the hat must not leave even a rounding remainder
    // behind.
    EXPECT_EQ(Stat("MaxHealth"), health);
    EXPECT_EQ(Stat("AttackSpeed"), speed);
    TakeOut(sword);
    // Only the entity goes; the sword itself is still in storage, where this line looks it up.
    EXPECT_FALSE(world.Exists(inventory().GetSpecificItem(sword)->ItemEntity));
}

TEST_F(HeroTest, WhatLiesInAPackAndTheLastWeaponStay) {
    Load();
    EnterWorld();
    const std::string sword = user().GetCurrentPreset().begin()->first;
    for (const char* id : {"axe", "other"})
        inventory().AddItemToStorage(id, "W_Axe", 1, 1, Rarity::Common, "test", true, false);
    auto& presets = user().GetAllPresets();
    // The axe lies in a preset that is not the current one, which is enough to protect it from
    // removal.
    presets.push_back({"another day", {{"axe", {"axe", "W_Axe"}}}});
    EXPECT_FALSE(user().CanRemove("axe"));
    EXPECT_TRUE(user().CanRemove("other"));

    presets.pop_back();
    // Now none of the three weapons lies in a backpack, and still one of them must be held back
    // from the spare ones.
    inventory().ChangeItemEquipState(sword, false);
    user().RemoveItemFromBackpack(sword);
    EXPECT_EQ(user().GetSpareItems().size(), 2u) << "he keeps one of three";

    // A preset entry without a stored item. Synergies and stats must pass over it and still give
    // the hero his health.
    user().GetCurrentPreset()["gone"] = {"gone", "W_Axe"};
    user().UpdateSynergy();
    user().RecalculateHeroAndWeaponStat();
    EXPECT_GT(Stat("MaxHealth"), 0);
}

// Lost things strike harder for each 100 health that he has without their set, those of the road for free cells.
TEST_F(HeroTest, SetsFollowWhatTheyCount) {
    Load();
    EnterWorld();
    for (const char* kind : {"E_Coin", "E_Button", "E_Thimble", "E_SlashHat", "E_Candle"}) Place(kind, kind, 9);
    user().GetSelectedCharacter()->Modifiers = {Dynamic("MaxHealth", 1, Blueprints::TargetType::Character)};
    EnterWorld(); // the next day
    // Recounts the synergies and expects no change, which proves that the preceding step had
    // already brought them up to date. A stale count would show here as a jump in damage.
    auto expectCounted = [&] {
        const float damage = Stat("Damage");
        user().UpdateSynergy(); // an item is moved
        EXPECT_FLOAT_EQ(Stat("Damage"), damage);
    };
    expectCounted();
    for (const char* price : {"gold", "arthur_heroshard"}) Earn(price, 100'000);
    // Each of the eleven rounds changes one thing at a time: the hero's level, an item's level and
    // the number of cells. The check follows each change, so a failure points to its cause.
    for (int level = 2; level <= 12; ++level) {
        SCOPED_TRACE(level);
        services.Resolve<HeroManager>().UpgradeCharacter("Arthur").Result();
        expectCounted();
        for (int times = 0; times < 4; ++times) user().UpgradeItem("E_Button");
        expectCounted();
        // Takes the slots 32 to 42, a different one in each round, so there is one more free cell
        // every time.
        user().UnlockCurrentBackpackSlot(30 + level);
        expectCounted();
    }
}

TEST_F(HeroTest, GearNeverTouchesTheHealthThatIsLeft) {
    Load();
    EnterWorld();
    Character& hero = *user().GetSelectedCharacter();
    // Written straight into the entity as if he had been wounded; recalculating the gear must not
    // heal him.
    world.Edit<StatHashMap>(hero.CharacterEntity).SetStatValue("Health", 7);
    BonusStatRecord shield = Dynamic("Shield", 5, Blueprints::TargetType::Character);
    // Makes the bonus a flat amount instead of a percentage.
    shield.IsDynamicPercent = false;
    user().AppendBonusStat({shield}, true, true, true);
    // Read once the bonus is in force. Two more calculations must give the same shield and not add
    // it again.
    const float shielded = Stat("Shield");
    user().RecalculateHeroAndWeaponStat();
    user().RecalculateHeroAndWeaponStat();
    EXPECT_EQ(Stat("Shield"), shielded);
    EXPECT_EQ(Stat("Health"), 7);
}

TEST_F(HeroTest, BonusesReachWhomTheyAimAt) {
    Load();
    EnterWorld();
    const std::string sword = user().GetCurrentPreset().begin()->first;
    Place("bow", "W_Bow", 9);
    const float swordDamage = StatOf(sword, "Range"), bowDamage = StatOf("bow", "Range");
    using enum Blueprints::TargetType;
    // Weapon and WeaponGroup reach both weapons, WeaponId compares the blueprint, Self the item's
    // own id, and SubCategory the kind of weapon. An unknown category such as "Kitchen" reaches
    // none, and a bonus for the hero is not written to the weapons themselves.
    struct {
        Blueprints::TargetType Type;
        std::string Id;
        bool IsForSword, IsForBow;
    } cases[] = {{Character, "", false, false},         {Weapon, "", true, true},   {WeaponGroup, "Weapon", true, true},
                 {WeaponId, "W_Bow", false, true},      {Self, "bow", false, true}, {SubCategory, "Melee", true, false},
                 {SubCategory, "Kitchen", false, false}};
    for (auto& one : cases) {
        BonusList bonus{Dynamic("Range", 1, one.Type, one.Id)};
        user().AppendBonusStat(bonus, true, true, true);
        // The hero's range also applies to weapons, so only values that have more than doubled were affected.
        auto isMeant = [&](const std::string& id, float before) {
            // A bonus of 1 brings the item's own percentage to 2. Checking it beside the final
            // range tells a direct hit from the share that comes through the hero.
            return inventory().GetSpecificItem(id)->StatBonuses.at("Range").BonusPercent == 2 &&
                   StatOf(id, "Range") > before;
        };
        EXPECT_EQ(isMeant(sword, swordDamage), one.IsForSword) << one.Id;
        EXPECT_EQ(isMeant("bow", bowDamage), one.IsForBow) << one.Id;
        // Takes the bonus away so that each case starts from the same ranges; the next line proves
        // that nothing stayed behind.
        user().AppendBonusStat(bonus, false, true, true);
        EXPECT_EQ(StatOf(sword, "Range"), swordDamage);
    }
    BonusList strong{Dynamic("MaxHealth", 0.1f, Character)};
    const float health = Stat("MaxHealth");
    user().AppendBonusStat(strong, true, true, true);
    user().AppendBonusStat(strong, true, true, true);
    // Two equal bonuses count separately and multiply: 1.1 times 1.1 is 1.21, not 1.2. Removing
    // one must leave the other, which gives 1.1.
    EXPECT_NEAR(Stat("MaxHealth"), health * 1.21f, 0.01f);
    user().AppendBonusStat(strong, false, true, true);
    EXPECT_NEAR(Stat("MaxHealth"), health * 1.1f, 0.01f);
}

TEST_F(HeroTest, AbilitiesAreGrantedOnceAndTakenBack) {
    Load();
    EnterWorld();
    Entity hero = user().GetSelectedCharacter()->CharacterEntity;
    // Counts the open requests for an ability on the hero's entity, so that a doubled request is
    // noticed as well as an absent one.
    auto requested = [&](Name ability) {
        return std::ranges::count(world.Get<RequestAddOrUpgradeAbility>(hero), ability,
                                  &RequestAddOrUpgradeAbility::AbilityId);
    };
    EXPECT_EQ(requested("CommonDeathAbility"), 1);
    std::vector<AbilityIdToLevel> granted{{"Sparkle", 2, "hat"}};
    services.Signals().Fire(UpdatePlayerAbilitySignal{true, granted});
    // A recalculation must not ask a second time for what has already been requested.
    user().RecalculateHeroAndWeaponStat();
    EXPECT_EQ(requested("Sparkle"), 1);

    // Replaced before the caster has granted it, as at the start of the game.
    services.Signals().Fire(UpdatePlayerAbilitySignal{false, granted});
    // As the ability was not granted yet, the open request is simply withdrawn.
    EXPECT_EQ(requested("Sparkle"), 0);
    services.Signals().Fire(UpdatePlayerAbilitySignal{true, granted});

    world.Ensure<RequestAddOrUpgradeAbility>(hero).clear(); // as if the caster had granted them
    world.Ensure<AbilityContainerElement>(hero).push_back({"Sparkle", "hat", 2, {}});
    // Passes a new list with equal values, so the ability has to be found by its content and not
    // by identity.
    services.Signals().Fire(UpdatePlayerAbilitySignal{false, {{"Sparkle", 2, "hat"}}});
    EXPECT_TRUE(std::ranges::none_of(user().GetSelectedCharacter()->Abilities,
                                     [](auto& ability) { return ability.AbilityId == "Sparkle"; }));
    // The ability is granted by now, so a removal has to be requested. It names its source, so
    // that the same ability from another item can be told apart.
    ASSERT_EQ(world.Get<RequestRemoveAbility>(hero).size(), 1u);
    EXPECT_EQ(world.Get<RequestRemoveAbility>(hero)[0].SourceId, Name("hat"));

    // Given back before the caster has removed it.
    services.Signals().Fire(UpdatePlayerAbilitySignal{true, granted});
    // The pending removal must be cancelled, or it would take away the ability that was just given
    // back.
    EXPECT_TRUE(world.Get<RequestRemoveAbility>(hero).empty());
}

TEST_F(HeroTest, ExperienceLiftsThePlayerAsFarAsItReaches) {
    Load();
    std::vector<std::pair<int, int>> rises;
    auto heard = services.Signals().Subscribe<PlayerLevelUpSignal>(
        [&](const PlayerLevelUpSignal& rise) { rises.emplace_back(rise.LevelBefore, rise.LevelAfter); });
    // The experience for the whole of the first level. One point less must not raise the player,
    // and the next point must.
    const int first = ToInt(user().ConvertPercentToExpValue(1));
    user().ReceiveExp(first - 1);
    EXPECT_TRUE(rises.empty());
    EXPECT_NEAR(user().GetCurrentExpPercentValue(), 1 - 1.f / static_cast<float>(first), 0.001f);
    user().ReceiveExp(1);
    // Four times the need of level 2 in one go. The player passes several levels, but there is a
    // single signal from the old level to the last one reached.
    user().ReceiveExp(ToInt(user().ConvertPercentToExpValue(1)) * 4);
    ASSERT_EQ(rises.size(), 2u);
    EXPECT_EQ(rises[0], std::pair(1, 2));
    EXPECT_EQ(rises[1].first, 2);
    EXPECT_GT(rises[1].second, 3);
    EXPECT_EQ(user().PlayerPreviousLevel(), 2);

    // A loss greater than what is there stops at 0 and does not become negative.
    user().ReceiveExp(-1'000'000);
    EXPECT_EQ(user().GetCurrentExp(), 0);
    // Far beyond the table, where no next level exists to measure against, the share counts as
    // full.
    user().PlayerLevel() = 100'000;
    EXPECT_EQ(user().GetCurrentExpPercentValue(), 1) << "at the end of the table";
    // An initial level of 0 stands for the cap, while a given level such as 7 is kept.
    EXPECT_EQ(user().ResolveRewardInitialLevel(0), user().RewardInitialLevelCap());
    EXPECT_EQ(user().ResolveRewardInitialLevel(7), 7);
}

TEST_F(HeroTest, AHeroCostsShardsAndGrowsWithLevels) {
    Load();
    EnterWorld();
    auto& heroes = services.Resolve<HeroManager>();
    // Without the shards the call completes but changes nothing.
    heroes.UnlockCharacter("Luna").Result();
    EXPECT_FALSE(user().IsCharacterUnlocked("Luna")) << "not without shards";
    const std::string shard = user().GetCharacterRecord("Luna").UpgradeShardId;
    // The requirement for level 1 is the price of unlocking. Exactly that amount is earned, so the
    // balance must be 0 afterwards.
    const int price = heroes.GetRequirements("Luna", 1).at(0).RequirementValue;
    Earn(shard, price);
    heroes.UnlockCharacter("Luna").Result();
    ASSERT_TRUE(user().IsCharacterUnlocked("Luna"));
    EXPECT_EQ(services.Resolve<WalletManager>().Get(shard)->Get(), 0);
    EXPECT_EQ(user().GetCharacter("Luna")->Backpack.AllPresets.at(0).Name, "preset0");

    const float health = Stat("MaxHealth");
    // Copied into an int, because the value behind the call changes as the hero grows.
    const int power = user().GetCurrentHeroPower();
    auto total = heroes.GetTotalRequirements("Arthur", 10);
    ASSERT_TRUE(total.has_value());
    // Earns exactly the sum of all steps up to level 10, so that the upgrade after it has to fail
    // for lack of means.
    for (const RequirementsRecord& record : *total) Earn(record.RequirementId, record.RequirementValue);
    EXPECT_TRUE(heroes.CanUpgradeCharacterToLevel("Arthur", 10));
    while (user().GetCharacter("Arthur")->CurrentLevel < 10) heroes.UpgradeCharacter("Arthur").Result();
    EXPECT_GT(Stat("MaxHealth"), health);
    EXPECT_GT(user().GetCurrentHeroPower().Get(), power);
    EXPECT_EQ(user().GetHeroBonuses("Arthur").size(), 1u) << "the first ascension";
    heroes.UpgradeCharacter("Arthur").Result();
    EXPECT_EQ(user().GetCharacter("Arthur")->CurrentLevel, 10) << "nothing is left to pay with";

    EXPECT_TRUE(user().SelectCharacter("Luna"));
    // An unknown hero is refused, and Luna stays selected.
    EXPECT_FALSE(user().SelectCharacter("Nobody"));
    EXPECT_EQ(user().GetSelectedCharacterId(), "Luna");
}

// Abilities of hero and items take effect only while the world runs. After a revival in a dungeon it pauses.
TEST_F(HeroTest, HisPowerIsTheSameWhereverHeGetsUp) {
    Load();
    EnterWorld();
    const Entity state = CreateGameState(world, "InBattle");
    const int bare = user().GetCurrentHeroPower();
    std::vector<int> powers;
    // The same start is played twice, without a pause and with one of 100 frames, and the two
    // powers are compared.
    for (int standsStill : {0, 100}) {
        auto& health =
            *world.Edit<StatHashMap>(user().GetSelectedCharacter()->CharacterEntity).Find(StatName::MaxHealth);
        // The task runs alongside the frames below and waits for the abilities to take effect
        // before the power is settled.
        Task<> ready = user().InitializeBonuses();
        world.Edit<CurrentGameState>(state).Value = "Pause";
        for (int frame = 0; frame < standsStill; ++frame) loop.Update(0.01f);
        world.Edit<CurrentGameState>(state).Value = "InBattle";
        for (int frame = 0; frame < 8; ++frame) loop.Update(0.01f);
        // Takes the part of an ability that takes effect only after eight running frames. If the
        // paused frames counted as waiting time, the second round would settle its power too early
        // and miss this.
        health.AddBonusRunTimePercentValue(2);
        while (!ready.IsDone()) loop.Update(0.01f);
        powers.push_back(user().GetCurrentHeroPower());
        // Restores the health so that the second round starts from the same values.
        health.RemoveBonusRunTimePercentValue(2);
    }
    EXPECT_GT(powers[0], bare);
    EXPECT_EQ(powers[1], powers[0]);
}

TEST_F(HeroTest, BetterItemsMakeAStrongerHero) {
    Load();
    EnterWorld();
    const std::string sword = user().GetCurrentPreset().begin()->first;
    auto item = inventory().GetSpecificItem(sword);
    std::vector<std::string> changes;
    auto heard = services.Signals().Subscribe<InventoryManager::ItemChangeStateSignal>(
        [&](auto& change) { changes.push_back(change.State); });
    int power = user().GetCurrentHeroPower();
    // Calculates the power anew and stores it, so each call compares with the one before.
    auto grows = [&] {
        const auto before = std::exchange(power, user().CalculateCurrentHeroPower(false));
        return before < power;
    };
    user().UpgradeItem(sword);
    EXPECT_EQ(item->CurrentLevel, 2);
    EXPECT_TRUE(grows());
    // Two stars put the initial level at 6, which raises the power beyond what the level alone
    // gave.
    user().UpgradeItemStar(sword, 2, true, false);
    EXPECT_EQ(item->InitialLevel, 6);
    EXPECT_TRUE(grows());
    user().UpgradeItemRarity(sword, Rarity::Epic, true, false);
    EXPECT_TRUE(grows());
    EXPECT_EQ(item->Modifiers.size(), 2u);
    EXPECT_EQ(changes, (std::vector<std::string>{"LEVEL_UP", "STAR_UP", "RARITY_UP"}));

    std::string kept = item->Modifiers[0].Id;
    // The index 0 is locked, so that modifier must keep its id while the other may change.
    user().RerollItemModifiers(sword, {0}, false);
    EXPECT_EQ(item->Modifiers[0].Id, kept);
    // The replaced modifier's bonus has to be withdrawn; otherwise the count would grow with each
    // reroll.
    EXPECT_EQ(user().Data->Modifiers.size(), 2u) << "bonuses of before are out of force";
    user().UpgradeItemStar(sword, 1, true, false);
    user().UpgradeItemRarity(sword, Rarity::Common, true, false);
    user().UpgradeItem("nothing");
    // A lower star, a lower rarity and an unknown item are ignored without a signal, so the three
    // earlier changes remain the only ones.
    EXPECT_EQ(changes.size(), 3u);
}

// The result of an upgrade is shown before the hero's power is computed again.
TEST_F(HeroTest, AnUpgradedWeaponHasItsNewPowerAtOnce) {
    Load();
    EnterWorld();
    const auto sword = inventory().GetSpecificItem(user().GetCurrentPreset().begin()->first);
    // Gives the sword a first power to compare with. After this the test reads CurrentPower alone,
    // so the upgrades have to renew it themselves.
    user().CalculateCurrentHeroPower(false);
    float power = sword->CurrentPower;
    const auto grows = [&] { return std::exchange(power, sword->CurrentPower) < power; };
    user().UpgradeItemStar(sword->Id, 2, false, false);
    EXPECT_TRUE(grows());
    user().UpgradeItemRarity(sword->Id, Rarity::Epic, false, false);
    EXPECT_TRUE(grows());
}

TEST_F(HeroTest, ABetterItemInAnotherHerosBackpackLeavesTheSelectedHeroAlone) {
    Load();
    EnterWorld();
    const auto sword = Place("sword", "W_Sword", 9);
    // Takes the first modifier of the table, whichever it is, so that the upgrades below have a
    // bonus they could wrongly apply.
    sword->Modifiers = {{.Id = services.Resolve<ItemModifierBlueprint>().begin()->first, .Level = 1}};
    const Entity arthur = user().GetSelectedCharacter()->CharacterEntity;
    user().AddCharacter("Luna");
    user().SelectCharacter("Luna");
    // Without the entities of the other hero and his sword, the world is as it would be if the
    // game had started with Luna.
    world.Destroy(arthur);
    world.Destroy(sword->ItemEntity);
    EnterWorld();
    const size_t bonuses = user().Data->Modifiers.size();
    const int power = user().GetCurrentHeroPower();
    user().UpgradeItemStar("sword", 2, true, false);
    user().UpgradeItemRarity("sword", Rarity::Epic, true, false);
    user().UpgradeItem("sword");
    // The sword lies in a backpack that is not in use, so none of its bonuses may come into force
    // for Luna, nor may her power change.
    EXPECT_EQ(user().Data->Modifiers.size(), bonuses);
    EXPECT_EQ(user().GetCurrentHeroPower(), power);
    // The sword's own power can still be calculated although its entity was destroyed.
    EXPECT_GT(services.Resolve<ItemService>().CalculatePower(*sword), 1);
}

} // namespace Game
