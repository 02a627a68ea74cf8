/*
 * Stages a fight that goes on by itself: at a fixed interval the hero gets the next weapon of a
 * list and a new group of enemies around him. Update drives it from frame to frame. It waits for a
 * world and a hero, teleports him once, and then calls Arm and Fill whenever the countdown in left
 * has run out. RegisterArena has to be called before the component can be used by its name.
 */
#include "Debug/Arena/Arena.h"

#include "Engine/Base/Log.h"
#include "Engine/Entities/Worlds.h"
#include "Engine/Scene/Object.h"
#include "Engine/Scene/Scene.h"
#include "Game/Data/Blueprints/Items.h"
#include "Game/Data/Blueprints/MiscParam.h"
#include "Game/Rules/Services/AssetService.h"
#include "Game/Rules/UserData/ItemService.h"
#include "Game/Rules/UserData/UserCommonManager.h"
#include "Game/Rules/UserData/UserDataManager.h"
#include "Game/World/CommonSystems/Components.h"
#include "Game/World/CommonSystems/EnemyPrefabFactory.h"
#include "Game/World/TeleportFlow/TeleportManager.h"
#include "Kit/Utilities/InjectionUtils.h"

namespace Debug {

namespace {

class Arena : public Component {
public:
    // Arm fills an empty list on its first round, and from then on it stays filled.
    std::vector<std::string> weapons;           // empty: all of the table "Weapon"
    std::vector<std::string> enemies{"ShyCap"}; // in addition to the training dummy
    int count = 4, level = 1;
    float seconds = 8;       // per weapon
    Vector3 place{0, 0, 30}; // in region 1, outside the town, where weapons are hidden
    REFLECT(Arena, weapons, enemies, count, level, seconds, place)

    void Start() override { Owner().KeepThroughLoads(); }

    void Update() override {
        World* world = DefaultWorld();
        if (!world) return SkipStory();
        const Entity hero = world->SingleOrNone<With<CharacterTag>>();
        if (!hero || !world->Has<WorldTransform>(hero)) return;
        // The countdown runs only while there is a hero with a position, so time spent loading
        // doesn't use it up.
        if ((left -= Scene::Delta()) > 0) return;
        Container& services = InjectionUtils::GetCurrentContainer();
        // exchange returns the old value, so this block runs a single time.
        if (!std::exchange(hasLeftTown, true)) {
            // The long wait holds back the rounds during the teleport. OnComplete sets it to 0,
            // and the next Update starts the first round.
            left = 600; // until he has arrived
            return services.Resolve<TeleportManager>().Teleport(place, {.OnComplete = [this] { left = 0; }});
        }
        // Set before the attempt, so that a round that throws is followed by the next one after
        // the usual time and not in the next frame. If Arm throws, Fill is left out for that
        // round.
        left = seconds;
        try {
            Arm(services, *world, hero);
            Fill(services, *world, world->Get<WorldTransform>(hero).Position());
        } catch (const std::exception& error) { Log::Error("Arena: {0}", error.what()); }
    }

private:
    // A new player would see the opening story first.
    static void SkipStory() {
        auto& common = InjectionUtils::GetCurrentContainer().Resolve<UserCommonManager>();
        // Data can still be null while the game starts; a later Update then tries again.
        if (common.Data) common.SetCompleteMainStoryFTUE();
    }

    void Arm(Container& services, World& world, Entity hero) {
        if (weapons.empty()) {
            for (auto& [id, record] : services.Resolve<WeaponBlueprint>()) weapons.push_back(id);
        }
        // Removes every weapon in the world, so that only the one under test does damage.
        world.ForEach<With<WeaponInfo>>([&](Entity weapon) { world.Destroy(weapon); });
        // Starts over after the last weapon: three weapons come as 0, 1, 2, 0. The counter moves
        // on before the weapon is created, so one that fails isn't tried again at once.
        const std::string& id = weapons[next++ % weapons.size()];
        auto item = services.Resolve<AssetService>().GetItemModel(id, Rarity::Common, 1, 1);
        services.Resolve<ItemService>().GenerateStat(*item, false);
        services.Resolve<IWeaponFactory>().CreateEntity(world, item, hero);
        Log::Info("Arena: {0}", id);
    }

    // Here place is the hero's current position, which hides the field of the same name. The group
    // follows him if he has moved.
    void Fill(Container& services, World& world, Vector3 place) {
        for (Entity enemy : pack) world.Destroy(enemy);
        pack.clear();
        auto add = [&](const std::string& id, Vector3 at) {
            const EnemyRecord& record = services.Resolve<EnemyBlueprint>().GetDataById(id);
            Entity enemy =
                services.Resolve<EnemyPrefabFactory>().CreateEntity(world, {record, level}, {"Arena", at, id, 5});
            world.Edit<LocalTransform>(enemy).Position = at;
            world.Switch<UntargetableTag>(enemy, false);
            pack.push_back(enemy);
        };
        // The dummy stands 2.5 to the side and comes in each round, even if count is 0 or the list
        // of enemies is empty.
        add(services.Resolve<MiscParam>().DummyEnemyId, place + Vector3{2.5f, 0, 0});
        for (int i = 0; i < count && !enemies.empty(); ++i) {
            // Steps of 2.4 radians, about 137 degrees, spread any number of enemies around the
            // circle of radius 4 without an early repeat. Four of them stand at 0, 2.4, 4.8 and
            // 7.2, the last being about 0.92 after a full turn.
            const float angle = 2.4f * static_cast<float>(i);
            add(enemies[i % enemies.size()], place + Vector3{std::cos(angle), 0, std::sin(angle)} * 4);
        }
    }

    // Only what Fill has created, so that clearing a round leaves the other enemies of the world
    // alone.
    std::vector<Entity> pack;
    size_t next = 0;
    float left = 1; // the hero's own weapons are created first
    bool hasLeftTown = false;
};

} // namespace

void RegisterArena() { RegisterComponents<Arena>(); }

} // namespace Debug
