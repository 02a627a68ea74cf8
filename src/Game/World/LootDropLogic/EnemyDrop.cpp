// Rewards for killed enemies: experience at once, gold as coins, and drops from the loot tables.

#include "Engine/Base/Log.h"
#include "Foundation/EntityCore/GlobalRandom.h"
#include "Foundation/REDIzar/LogicEffectSystems/Effects.h"
#include "Foundation/REDIzar/StatSystems/Stats.h"
#include "Foundation/ToolsCollection/TransactionManager.h"
#include "Game/Data/Blueprints/MiscParam.h"
#include "Game/Data/Blueprints/Units.h"
#include "Game/Data/Constants/Assets.h"
#include "Game/Data/Constants/Locations.h"
#include "Game/Rules/QuestModule/Signals.h"
#include "Game/Rules/Services/DropTableService.h"
#include "Game/Rules/Sound/GameSoundServices.h"
#include "Game/Rules/UserData/UserCommonManager.h"
#include "Game/Rules/UserData/UserDataManager.h"
#include "Game/World/GameMode/GameMode.h"
#include "Game/World/LootDropLogic/LootDropLogic.h"
#include "Game/World/POISpawnerSystem/Components.h"

namespace Game {

namespace {

namespace Kind = StaticValue::AssetDefaultType;

// Turns each dead enemy that has an owner into rewards. Experience is paid directly; gold and
// table drops are gathered in `pending` and then created as `DropTag` entities, from which
// `DropSystem` makes the visible loot.
class EnemyDropSystem final : public System {
public:
    static constexpr auto Order = In<WayfarSimulationGroup>;

    EnemyDropSystem(SignalBus& signals, TransactionManager& transactions, DropTableService& tables,
                    const EnemyBlueprint& enemies, UserDataManager& user, const MiscParam& params,
                    GameSoundServices& sounds, UserCommonManager& deeds)
        : signals(signals), transactions(transactions), tables(tables), enemies(enemies), user(user), params(params),
          sounds(sounds), deeds(deeds) {}

    void OnUpdate() override {
        const Entity hero = world.SingleOrNone<Present<CharacterTag>>();
        // Experience and luck come from the hero's stats, so nothing is handed out or counted
        // without him.
        if (!hero) return;
        // Enemies without a spawner drop nothing; otherwise summoned enemies could be farmed.
        ForEach<With<DeathTag>>([&](const PoiOwnerComponent& owner, const EnemyTag& enemy, const WorldTransform& place,
                                    const StatHashMap& stats) {
            const std::string id = enemy.Id.ToString();
            // Quests and kill counts are served before the check for barren travel, so a kill
            // counts even where enemies drop nothing.
            signals.Fire(TrackingQuestSignal{StaticValue::RequirementQuestStaticValue::KillEnemy, {id}, 1});
            deeds.AddKillCount(id);
            // While drops are disabled, gold and experience are skipped and the table roll is
            // narrowed to hearts by `IsHeal`.
            const bool isBarren = world.GetSingle<TravelStateData>().DisableEnemyDrop;
            const StatHashMap& own = world.Get<StatHashMap>(hero);
            // Neither the guest of a floor that is won nor a one-time boss returns.
            const auto* home = world.Find<EntitySpawnerComponent>(owner.Owner);
            // Passed on as `IsOneTime`, which makes `DropSystem` record the item in the inventory
            // as soon as it is dropped. `home` is null if the owner has no
            // `EntitySpawnerComponent`.
            const bool fallsOnce = GameModeManager::CurrentGameMode == EGameMode::Tower || (home && home->IsFtue);
            if (!isBarren) {
                // An enemy without the stat `GoldDropRate` drops no gold. The others compare a
                // random number with it, so a rate of 0.3 means roughly three kills in ten.
                if (stats.Find("GoldDropRate") && GlobalRandom::NextFloat() <= stats.Current("GoldDropRate"))
                    QueueCurrency(StaticValue::CurrencyType::Gold, stats.Current("GoldDrop"), place.Value.T,
                                  enemy.Level, Rarity::None);
                // `ExpGain` is a bonus on top of one: 0.2 with an `ExpDrop` of 50 gives 1.2 * 50 =
                // 60.
                GrantExperience((own.Current("ExpGain") + 1) * stats.Current("ExpDrop"));
            }
            for (const RarityDrop& drop :
                 tables.RollEnemyDrop(user.PlayerLevelValue(), enemy.Level, PlaceId(owner.Owner), id,
                                      own.Current("Luck"), isBarren ? IsHeal : nullptr)) {
                const Asset& asset = *drop.Asset;
                if (asset.AssetType == Kind::Currency) {
                    QueueCurrency(asset.AssetId, asset.Amount, place.Value.T, enemy.Level, drop.Rarity);
                } else {
                    // Other kinds keep 0. `DropPayloadService` reads a level below 1 as "use the
                    // enemy's level".
                    const int initial = asset.AssetType == Kind::Item ? RollItemInitialLevel(id, enemy.Level) : 0;
                    pending.push_back({asset.AssetId, place.Value.T, enemy.Level, initial, asset.Amount, drop.Rarity,
                                       fallsOnce || drop.IsOneTime});
                }
            }
            // Played once for an enemy, however many drops it leaves.
            if (!pending.empty()) sounds.PlaySound(StaticValue::SoundString::DropItemAudio);
            // Dropped in this frame, so that no save contains the victory without its loot.
            for (const DropTag& drop : pending) world.Create(drop);
            // `pending` is shared by all enemies of the update. Without this, the next one would
            // drop the loot of the previous one again.
            pending.clear();
        });
    }

private:
    // Filter for `RollEnemyDrop`; a null filter is passed when drops are enabled.
    static bool IsHeal(const Asset& asset) { return asset.AssetType == Kind::Heal; }

    // Splits the amount into coins of equal value; the last one holds the rest.
    void QueueCurrency(const std::string& id, float amount, Vector3 place, int level, Rarity rarity) {
        // Without a positive multiplier the whole amount becomes a single coin. It is copied
        // before the loop starts to reduce `amount`.
        const float coin = params.CoinMultiplier > 0 ? static_cast<float>(params.CoinMultiplier) : amount;
        // With coins of 10, an amount of 25 gives 10, 10 and 5. Zero or less gives no coin.
        for (; amount > 0; amount -= coin) pending.push_back({id, place, level, 0, std::min(amount, coin), rarity});
    }

    void GrantExperience(float amount) {
        // The fraction is cut off, so 7.9 pays 7, and anything below 1 pays nothing.
        const int whole = static_cast<int>(amount);
        if (whole <= 0) return;
        transactions
            .ReceivePayout(std::make_shared<Asset>(Kind::Exp, static_cast<float>(whole), Kind::Exp),
                           GameModeManager::IsOpenWorld(world) ? StaticValue::Location::Wayfar
                                                               : StaticValue::Location::Dungeon)
            .Forget();
    }

    int RollItemInitialLevel(const std::string& enemyId, int level) const {
        auto* record = enemies.TryGetValue(enemyId);
        // Without a record or a range, the item simply has the enemy's level.
        if (!record || record->RangeDropStarLevel <= 0) return level;
        // The roll reaches down from the enemy's level but not below 1. Level 10 with a range of 3
        // passes the bounds 7 and 11; level 2 with the same range starts at 1.
        const int roll = GlobalRandom::NextInt(std::max(1, level - record->RangeDropStarLevel), level + 1);
        // The cap applies after the roll, so with a cap of 8 the higher rolls all become 8. A cap
        // of 0 means none.
        return record->MaxDropStarLevel > 0 ? std::min(roll, record->MaxDropStarLevel) : roll;
    }

    // Returns an empty text if the entity is not a spawner.
    std::string PlaceId(Entity place) const {
        // A wave spawner takes precedence if the entity has both components.
        if (auto* waves = world.Find<WaveSpawnerComponent>(place)) return waves->CommonSpawnerData.Id.ToString();
        if (auto* spawner = world.Find<EntitySpawnerComponent>(place)) return spawner->CommonSpawnerData.Id.ToString();
        return {};
    }

    SignalBus& signals;
    TransactionManager& transactions;
    DropTableService& tables;
    const EnemyBlueprint& enemies;
    UserDataManager& user;
    const MiscParam& params;
    GameSoundServices& sounds;
    UserCommonManager& deeds;
    // Empty between two enemies; a member so that its memory is reused.
    std::vector<DropTag> pending;
};

} // namespace

void RegisterEnemyDrop(SystemList& systems) { systems.Add<EnemyDropSystem>(); }

} // namespace Game
