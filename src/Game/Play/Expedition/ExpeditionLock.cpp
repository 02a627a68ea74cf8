// Fence that blocks the way until the player has unlocked the game modes. Walking into it shows a speech bubble that says
// so.
//
//     fence position=9.4,0,-16  LockExpeditionAuthoring

#include "Engine/Navigation/Ground.h"
#include "Foundation/EntityCore/ViewAssets.h"
#include "Game/Data/Constants/LocalizeKeys.h"
#include "Game/Play/Expedition/ExpeditionEntry.h"
#include "Game/Rules/UserData/UnlockManager.h"
#include "Game/World/CommonSystems/Components.h"
#include "Game/World/CommonSystems/HeroTrigger.h"
#include "Game/World/POIModule/PoiViews.h"
#include "Game/World/WorldController/Groups.h"

namespace Game {

namespace {

struct LockExpeditionAuthoring : Component {
    // Width along x and depth along z, since the converter below uses Size.y for z.
    Vector2 Size{3, 0.5f};
    REFLECT(LockExpeditionAuthoring, Size)
};

class LockExpeditionTriggerSystem final : public System {
public:
    static constexpr auto Order = In<InPauseAndInGameFixedUpdateWayfarStateGroup>;

    LockExpeditionTriggerSystem(const UnlockManager& unlocks, const MiscParam& params)
        : unlocks(unlocks), params(params) {}
    void OnCreate() override { Require<LockExpeditionComponent>(); }

    void OnUpdate() override {
        const bool isOpen = unlocks.IsFeatureUnlocked(params.GameModeFeatureId);
        ForEach<With<LockExpeditionComponent>, Present<OnStatefulTriggerTag>>(
            [&](Entity fence, const Buffer<StatefulTriggerEvent>& events) {
                // Destruction is recorded for the end of the simulation because the loop is still
                // iterating over the fences; returning here also skips the bubble.
                if (isOpen) return Commands<EndSimulation>().Destroy(fence);
                if (HeroEnters(world, fence, events)) TryShowChatBox(fence);
            });
    }

private:
    void TryShowChatBox(Entity fence) {
        constexpr double chatCooldown = 3; // seconds
        auto* bubble = FindView<UIChatBoxDecor>(world, fence);
        // The cooldown is shared by all fences and starts only when a bubble is really shown.
        // After one at 10 s, an entry at 12 s is ignored and one at 13 s shows the bubble again.
        if (!bubble || Time().Elapsed - lastChatTime < chatCooldown) return;
        lastChatTime = Time().Elapsed;
        bubble->Show({Texts::ToastMesExpeditionLocked}, 2, 0.5f, false, false);
    }

    const UnlockManager& unlocks;
    const MiscParam& params;
    // Minus infinity makes the first elapsed difference infinite, so the first bubble is not held
    // back.
    double lastChatTime = -std::numeric_limits<double>::infinity();
};

} // namespace

void RegisterExpeditionLock(SystemList& systems) {
    systems.Add<LockExpeditionTriggerSystem>();
    AddConverter<LockExpeditionAuthoring>([](const LockExpeditionAuthoring& fence, Conversion& to) {
        // Half sizes, as the corners lie around the fence's origin: 3 by 0.5 gives 1.5 and 0.25.
        const float x = fence.Size.x / 2, z = fence.Size.y / 2;
        to.Add(LockExpeditionComponent{}, AddressablePathComponent{"LockExpedition"},
               GroundPiece{{}, {{{-x, 0, -z}, {x, 0, -z}, {x, 0, z}, {-x, 0, z}}}});
        // The trigger is 1.5 deeper than the ground piece, 2 instead of 0.5 by default, so the
        // hero enters it before reaching the piece.
        AddHeroTrigger(to.Into, to.Self, PhysicsCollider::Box({}, {fence.Size.x, 4, fence.Size.y + 1.5f}));
    });
}

} // namespace Game
