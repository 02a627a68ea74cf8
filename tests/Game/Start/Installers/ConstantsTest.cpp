// Constants that refer to data, and signals that need a subscriber.

#include "Foundation/ToolsCollection/Wallet.h"
#include "Game/Data/Blueprints/Drops.h"
#include "Game/Data/Blueprints/ItemProgress.h"
#include "Game/Data/Constants/Assets.h"
#include "Game/Data/Constants/LocalizeKeys.h"
#include "Game/Rules/Services/DropTableService.h"
#include "Game/Rules/Services/Signals.h"
#include "Game/Start/Installers/TableCheck.h"
#include "Kit/DataManager/Blueprints.h"

#include <gtest/gtest.h>

namespace Game {
namespace {

// Checks constants in the code against the built-in tables, and the reach of signals between two
// buses. Loaded is a blueprint reader that parses its own table on construction, which lets a test
// look up ids without a container of services. If there is no such table it reads an empty text,
// and the lookups then fail.
template<class Reader> struct Loaded : Reader {
    Loaded() { this->DeserializeFromCsv(ReadBuiltInBlueprint(this->Table).value_or("")); }
};

TEST(Constants, StandInTheTables) {
    using namespace StaticValue;
    Loaded<ResourceBlueprint> resources;
    for (auto id : {CurrencyType::Gold, CurrencyType::Gem, CurrencyType::UpgradeMaterial, CurrencyType::BpPoint,
                    CurrencyType::ElitePassExp, CurrencyType::PremiumChestKey})
        EXPECT_TRUE(resources.ContainsKey(id)) << id;
    Loaded<ItemDropRateTableBlueprint> drops;
    for (auto id : {DropRateTableId::DefaultTableId, DropRateTableId::LuckTableId, DropRateTableId::LevelGapTableId,
                    DropRateTableId::ExpeditionTicketTableId})
        EXPECT_TRUE(drops.ContainsKey(id)) << id;
    Loaded<RerollModifierCostBlueprint> rerolls;
    EXPECT_TRUE(rerolls.ContainsKey(RerollType::Normal) && rerolls.ContainsKey(RerollType::Premium));
    Container empty;
    const std::string texts = ReadTableTexts(empty).at("Texts");
    // A key has to be the whole first field of a row, between a line break and a comma. A longer
    // key that merely begins or ends with it doesn't count, nor does a mention within a text.
    for (auto key : {Localize::ToastMesInventoryFull, Localize::Upgrade, Localize::NewbieEventDayFormat,
                     Localize::AbilityTypeActive})
        EXPECT_NE(texts.find(Format("\n{0},", key)), texts.npos) << key;
}

TEST(Signals, OfTheWorldTravelOnlyInIt) {
    // The world's bus gets the project's as its parent, and each declares its own signals.
    SignalBus project, world(&project);
    DeclareGameSignals(project);
    DeclareWorldSignals(world);
    // The project does not know signals that only the world has declared, so firing one there
    // throws.
    EXPECT_THROW(project.Fire(CharacterTriggerWithObjectSignal{}), Error);
    int heard = 0;
    Subscription listening = world.Subscribe<CharacterTriggerWithObjectSignal>([&] { ++heard; });
    world.Fire(CharacterTriggerWithObjectSignal{});
    EXPECT_EQ(heard, 1);
    world.Fire(PlayerLevelUpSignal{1, 2}); // the project's are heard here too
}

} // namespace
} // namespace Game
