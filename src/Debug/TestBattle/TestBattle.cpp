/*
 * Lets two teams of fighters battle in an entity world of their own, again and again. TestBattle
 * reads the abilities, registers the systems, starts the world and loads the units; then each
 * update counts the fighters, shows the score and reloads the units when a side is gone.
 * FighterBody becomes physics and trigger components through the converter in RegisterTestBattle,
 * while FighterLook only watches how its object moves.
 */
#include "Debug/TestBattle/TestBattle.h"

#include "Engine/Animation/SkeletonView.h"
#include "Engine/Base/Log.h"
#include "Engine/Physics/Physics.h"
#include "Engine/Scene/Assets.h"
#include "Engine/Scene/EntityScene.h"
#include "Engine/Scene/Scene.h"
#include "Engine/UI/Text.h"
#include "Foundation/EntityCore/EntityCore.h"
#include "Foundation/EntityCore/EntityViews.h"
#include "Foundation/EntityCore/GameState.h"
#include "Foundation/EntityCore/GameWorldController.h"
#include "Foundation/REDIzar/Abilities.h"
#include "Foundation/REDIzar/AbilityBlueprint.h"
#include "Foundation/REDIzar/CasterSystems/Components.h"
#include "Foundation/REDIzar/LogicEffectSystems/Components.h"
#include "Foundation/REDIzar/ViewSystems/Views.h"

namespace Debug {

namespace {

// Collider and animation triggers of a fighter in the scene "BattleUnits".
struct FighterBody : Component {
    float Radius = 0.5f;
    REFLECT(FighterBody, Radius)
};

// Turns a figure to where it moves, and plays its walk animation.
class FighterLook : public Component {
public:
    bool LooksLeft = false;
    REFLECT(FighterLook, LooksLeft)

    void OnEnable() override { Turn(LooksLeft), last = Owner().Position(); }
    void Update() override {
        Vector3 way = Owner().Position() - std::exchange(last, Owner().Position());
        // Compares squares: less than 0.001 units in a frame counts as standing.
        bool walks = LengthSquared(way) > 1e-6f;
        // Steps mostly in depth keep the old side, so a figure doesn't flicker: x 0.1 with z 0.3
        // stays below 0.15 and doesn't turn it.
        if (walks && std::abs(way.x) > 0.5f * std::abs(way.z)) Turn(way.x < 0);
        auto* animator = Owner().Get<Animator>();
        // Switches only from the opposite state. Other animations play on, and a running walk
        // isn't started anew each frame.
        if (animator && animator->IsIn(walks ? "Idle" : "Walk")) animator->Play(walks ? "Walk" : "Idle");
    }

private:
    void Turn(bool left) {
        if (auto* figure = Owner().Get<SkeletonView>()) figure->Scale.x = left ? -1 : 1;
    }
    Vector3 last;
};

class TestBattle : public Component {
public:
    std::string Abilities = "battle/Abilities.csv", Units = "BattleUnits";
    Ref<Text> txtScore;
    REFLECT(TestBattle, Abilities, Units, txtScore)

    void Awake() override {
        for (const std::string& mistake : abilities.DeserializeFromCsv(Assets::ReadText(Abilities)))
            Log::Error("{0}", mistake);
        services.Bind<AbilityBlueprint>().FromInstance(abilities);
        RegisterEntityCore(systems);
        RegisterAbilityKit(systems);
        controller.Initialize("Battle", true);
        CreateGameState(World(), "InBattle");
        LoadEntityScene(World(), SceneId::Of(Units));
    }

    // When one team is left, the battle restarts after 3 s.
    void Update() override {
        // Index 0 takes teams of 0 and below, index 2 those of 2 and above. Only entities with
        // abilities count.
        int left[3] = {};
        World().ForEach<With<AbilityContainerElement>>(
            [&](const TeamOwnerId& team) { ++left[std::clamp(team.Value, 0, 2)]; });
        // The exchange stores the new score and returns the old one, so the text is rewritten only
        // on a change.
        if (txtScore && std::exchange(score, {left[1], left[2]}) != std::pair(left[1], left[2])) {
            txtScore->Value =
                Format("<color=#9CC8FF>{0}</color> : <color=#FFA08C>{1}</color>", score.first, score.second);
        }
        if (left[1] && left[2]) {
            pause = 3;
        } else if ((pause -= Engine::Scene::Delta()) < 0) {
            // Gives the new units 3 s to be counted; with the old value, another frame without
            // both teams would reload them again.
            pause = 3;
            UnloadEntityScene(World(), SceneId::Of(Units));
            LoadEntityScene(World(), SceneId::Of(Units));
        }
    }
    void OnDestroy() override { controller.Cleanup(); }

private:
    Engine::World& World() { return *controller.WorldInstance(); }

    // The controller refers to systems and services, so it is declared after them: it is built
    // last and destroyed first.
    AbilityBlueprint abilities;
    Container services;
    SystemList systems;
    GameWorldController controller{systems, &services};
    float pause = 3;
    std::pair<int, int> score;
};

} // namespace

void RegisterTestBattle() {
    RegisterViewComponents();
    RegisterComponents<TestBattle, FighterLook>();
    // The sphere's centre is 0.6 above the ground; with the default radius of 0.5 it reaches from
    // 0.1 to 1.1.
    AddConverter<FighterBody>([](const FighterBody& body, Conversion& to) {
        to.Add(PhysicsCollider::Sphere({0, 0.6f, 0}, body.Radius), PhysicsBody{}, AnimationTriggerComponent{});
    });
}

} // namespace Debug
