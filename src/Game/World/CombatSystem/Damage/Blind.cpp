// Blind effect: a mask on the player's screen, particles at the hero's eyes. No effect on stats.

#include "Engine/Scene/Template.h"
#include "Foundation/EntityCore/ViewLink.h"
#include "Game/World/CombatSystem/Damage/Systems.h"
#include "Game/World/View/BlindMask.h"
#include "Game/World/View/VisualController.h"
#include "Kit/UIModule/RootUICanvas.h"
#include "Kit/UIModule/ScreenManager.h"

namespace Game {

namespace {

// Raises and lifts the blind mask on screen, together with a condition on the target's view.
// Within one update new effects raise the mask first, then the end of their activation or a
// RemoveBlindComponent lifts it, and last the death of a character clears it. The mask, the view
// and the activation are kept between updates, so the system tracks one blinding at a time.
struct BlindComponent {};
struct RemoveBlindComponent {};

class BlindSystem final : public System {
public:
    static constexpr auto Order = In<AbilityLogicEffectGroup>;

    // The ScreenManager must outlive the system, which keeps only a reference.
    explicit BlindSystem(const ScreenManager& screens) : screens(screens) {}

    void OnUpdate() override {
        // once per effect, or lasting ones would restart it each frame
        ForEach<With<BlindComponent>, Changed<BlindComponent>>(
            [&](Entity effect, const AffectedTargetComponent& target) {
                if (!blindMask) blindMask = Make();
                blindMask->Owner().SetActive(true);
                blindMask->Blind();
                const auto* state = world.Find<ActivatedStateEntityOwner>(effect);
                // A newer effect takes over, and the mask then ends with its activation. Without
                // an activation, RemoveBlindComponent or a death has to end it.
                blinding = state ? state->Value : NoEntity;
                // The first view found keeps the condition until ClearEyes lets go of it.
                if (!blinded && (blinded = FindView<VisualController>(world, target.Value)))
                    blinded->ShowCondition("State_Blind", true, true);
            });
        if (!blindMask || !blindMask->Owner().IsSetActive()) return;
        // An empty activation doesn't count as ended.
        bool opens = blinding && !world.Exists(blinding);
        ForEach<With<AffectedTargetComponent, RemoveBlindComponent>, Changed<RemoveBlindComponent>>(
            [&](Entity) { opens = true; });
        if (opens) {
            blindMask->Deblind();
            // Also forgets the activation, so that its end doesn't call Deblind again at the next
            // update.
            ClearEyes();
        }
        ForEach<With<CharacterTag, DeathTag>>([&](Entity) {
            blindMask->Cleanup();
            ClearEyes();
        });
    }
    void OnDestroy() override {
        if (blindMask) blindMask->Owner().Destroy();
    }

private:
    BlindMask& Make() const {
        return Instantiate<BlindMask>("BlindMask", screens.RootUICanvas ? &screens.RootUICanvas->Owner() : nullptr);
    }

    void ClearEyes() {
        // Empty when the target had no such view.
        if (blinded) blinded->ShowCondition("State_Blind", false);
        blinded = {};
        blinding = {};
    }

    const ScreenManager& screens;
    Ref<VisualController> blinded;
    Entity blinding;          // the activation whose end removes the mask
    Ref<BlindMask> blindMask; // created once per world
};

} // namespace

void RegisterBlind(SystemList& systems) {
    systems.Add<BlindSystem>();
    CombatWords()
        .Add<MarkWord<BlindComponent>>("BlindComponent")
        .Add<MarkWord<RemoveBlindComponent>>("RemoveBlindComponent");
}

} // namespace Game
