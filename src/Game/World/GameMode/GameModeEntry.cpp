// Turns a screen's ChallengeGameModeSignal into the request that enters the mode's dungeon.

#include "Game/World/GameMode/GameMode.h"

namespace Game {

namespace {

class GameModeEntrySystem final : public System {
public:
    static constexpr auto Order = In<WayfarPresentGroup>;

    explicit GameModeEntrySystem(SignalBus& signals) : signals(signals) {}
    void OnCreate() override {
        challenge = signals.Subscribe<ChallengeGameModeSignal>([this](const ChallengeGameModeSignal& wish) {
            // Both ids are required, and a wish lacking either is dropped without a message. An
            // empty `RewardPoolId` is passed on.
            if (wish.DungeonSceneId.empty() || wish.DungeonRoomBlueprintId.empty()) return;
            // A screen can fire the signal at any moment, so the request entity is only recorded
            // here and comes into being when the EndSimulation buffer plays. The room id fills two
            // fields, `DungeonId` and `DungeonBlueprintMapping`.
            world.CommandsAt<EndSimulation>().Create(
                EnterDungeonRequest{.DungeonId = wish.DungeonRoomBlueprintId,
                                    .SceneId = wish.DungeonSceneId,
                                    .RewardPoolId = wish.RewardPoolId,
                                    .DungeonBlueprintMapping = wish.DungeonRoomBlueprintId,
                                    .CanRandom = wish.CanRandom,
                                    .FromEGameMode = wish.GameMode,
                                    .IsRoomSwap = wish.IsRoomSwap});
        });
    }

private:
    SignalBus& signals;
    Subscription challenge;
};

} // namespace

void RegisterGameModeEntry(SystemList& systems) { systems.Add<GameModeEntrySystem>(); }

} // namespace Game
