#pragma once
// Controls the figure of a unit (hero, enemy, NPC, summon): animation by state, direction, height, colour, outline.
// Systems find it on the entity:
//
//     ForEach([](const ViewLink<VisualController>& visual, const AgentBody& body) {
//         if (visual.Value) visual.Value->SetDirection(body.Velocity);
//     });
//
// States such as "Walk" or "Attack" are mapped to animations by a table; without an entry, the figure's animation of
// that name is played once. A looping state continues until the next one; any other plays to its end, and states
// requested meanwhile are ignored.
//
// In a template the figure is an object of its own, so that it can leave the ground while its shadow stays:
//
//     Enemy_Bee  VisualController
//         skeletonAnimation  SkeletonView Address=Enemy_Bee
//         objectHolder

#include "Engine/Animation/SkeletonView.h"
#include "Engine/Animation/Tween.h"
#include "Foundation/EntityCore/ViewEvents.h"
#include "Foundation/REDIzar/ViewSystems/HealthBar.h"

namespace Game {

// Animations by state, with a table for each body that the unit can transform into.
class SpineAnimationStateInfo {
public:
    struct StateInfo {
        std::string StateName;
        std::vector<std::string> AnimationName;
        bool RandomAnimation = false; // true: random choice; false: the first
        bool Loop = false;
        float DefaultAnimationSpeed = 1; // unit speed at which the animation plays at normal speed
        bool IsDefaultState = false;
        REFLECT(StateInfo, StateName, AnimationName, RandomAnimation, Loop, DefaultAnimationSpeed, IsDefaultState)
    };
    struct TransformToStateInfo {
        std::string transformName;
        std::vector<StateInfo> stateInfoList;
        REFLECT(TransformToStateInfo, transformName, stateInfoList)
    };

    std::string defaultTransformName = "Default";
    std::vector<StateInfo> stateInfos{{"Idle", {"Idle"}, false, true, 1, true},
                                      {"Walk", {"Walk"}, true, true, 5},
                                      {"Dead", {"Dead"}},
                                      {"Attack", {"Attack"}}};
    std::vector<TransformToStateInfo> transformToStateInfos;
    REFLECT(SpineAnimationStateInfo, defaultTransformName, stateInfos, transformToStateInfos)

    void SetCurrentTransform(std::string_view name) { currentTransformName = name; }
    void ResetCurrentTransform() { currentTransformName = defaultTransformName; }
    const StateInfo& GetStateInfo(std::string_view state) const;    // throws when missing
    const StateInfo* TryGetStateInfo(std::string_view state) const; // null when missing
    std::string GetDefaultState() const;

private:
    const std::vector<StateInfo>* Table() const;
    std::string currentTransformName = "Default";
};

class VisualController : public Component, public IEntityViewMono {
public:
    static constexpr char Walk[] = "Walk", Idle[] = "Idle", Dead[] = "Dead", Attack[] = "Attack";
    static constexpr float FlipThreshold = 0.15f;

    Ref<SkeletonView> skeletonAnimation;
    Ref<Object> objectHolder; // parent of attached objects; stays on the ground
    SpineAnimationStateInfo spineAnimationStateInfo;
    Ref<HealthBarView> healthBarView;
    Ref<Object> shadowTransform;
    float shadowBaseHeight = 4, shadowScaleMultiplier = 0.1f; // above this height it shrinks by this share per m
    bool isStaticVisual = false;                              // never mirrored
    REFLECT(VisualController, skeletonAnimation, objectHolder, spineAnimationStateInfo, healthBarView, shadowTransform,
            shadowBaseHeight, shadowScaleMultiplier, isStaticVisual)

    // ---- Animation states
    virtual void SetState(std::string_view state, float speed = 1, float delay = 0, bool resetOnTrigger = false);
    // `intro` once, `middle` for the time that is left of `totalTime`, then `outro` once.
    virtual void SetTimeLineState(std::string_view intro, std::string_view outro, std::string_view middle,
                                  float totalTime, float speed = 1);
    // `intro` once, then `loop` repeatedly; other states are ignored for `totalTime`.
    virtual void SetSequenceState(std::string_view intro, std::string_view loop, float totalTime, float speed = 1);
    void StopSequenceState();

    // Direct access to the figure's animations, without the rules for states: replaces or queues one.
    std::shared_ptr<TrackEntry> SetAnimation(std::string_view state, float speed = 1, float transitionDuration = 0.2f);
    std::shared_ptr<TrackEntry> AddAnimation(std::string_view state, float timeScale = 1, float delay = 0);
    std::shared_ptr<TrackEntry> TrySetAnimation(std::string_view state, float speed = 1); // null: no such state
    void SetSpeed(float speed);
    const std::string& CurrentState() const { return currentState; }

    // ---- Direction and height
    void SetDirection(Vector3 direction);
    bool IsLookRight() const { return facing > 0; }
    // `lerpSpeed`: duration in seconds; 0: at once.
    void MoveVisualOffset(float height, float forward, float lerpSpeed = 0);
    Vector2 VisualOffset() const; // current forward offset and height

    // ---- Colours
    void SetBaseSkeletonColor(Color color);
    void ClearBaseSkeletonColor() { SetBaseSkeletonColor(originalColor); }
    void ReceiveDamageEffect(Color hitColor, float flashDuration, int flashCount = 1);
    // Effect and tint of a condition such as burning or stunned.
    void ShowCondition(std::string_view view, bool isOn, bool isAtHead = false, Color tint = {});
    // Outlines by purpose: targeted by the hero, monster modifier, about to attack. The last active one is shown.
    enum class Rim { Aimed, Power, Strikes };
    void ShowRim(Rim rim, float width, Color color = {}); // in metres; 0: none
    void FadeInOut(bool isFadeIn, float duration, std::function<void()> onComplete = {});
    float Opacity() const { return opacity; }
    void SetOpacity(float value); // on top of all other colours; 1 again when the view is reused

    // Changes the figure's body or skin until the view is reused.
    void VisualTransform(std::string transformName, std::string skeletonAddress, std::string skin, float scale,
                         Vector3 position);

    // Hides or moves all figures of the view, for example both halves of a cage, until the view is reused.
    void HideFigures();
    void MoveFigures(Vector3 distance, float seconds);

    void ShowHealthBar(bool isShow);
    void SetForceHiddenHealthBar(bool isForceHidden);
    void SetModifierShadowHidden(bool isHidden);

    void Awake() override;
    void OnEnable() override;
    void OnDisable() override;
    void BindEntity(World& world, Entity entity) override;

private:
    using StateInfo = SpineAnimationStateInfo::StateInfo;
    const StateInfo* TryFind(std::string_view state);
    const StateInfo& Find(std::string_view state);
    static const std::string& Pick(const StateInfo& state);
    float DurationOf(const std::string& animation) const;
    void ForgetOneShot();
    void ResetToDefaultState();
    void RememberFigures();
    void RestoreFigures();
    void Turn();
    void Show(Color color);
    Color BodyColor() const;
    void ShowOutline();

    std::deque<StateInfo> ownStates; // states without a table entry
    std::string currentState = Idle;
    float facing = 1;        // 1: right, -1: left
    bool gateClosed = false; // an animation must end first
    float lastSpeed = -1;
    std::shared_ptr<TrackEntry> oneShot;
    Subscription oneShotEnd, introEnd;
    struct ShownCondition {
        std::string View;
        Ref<Object> Effect;
        Color Tint;
    };
    std::vector<ShownCondition> conditions;
    struct ChangedFigure {
        Ref<Object> Figure;
        Vector3 Place; // in the template
    };
    std::vector<ChangedFigure> changedFigures; // hidden or moved
    struct Line {
        float Width = 0;
        Engine::Color Color;
    };
    std::array<Line, 3> rims;
    Tween sequenceEnd, flash, fade;
    double lastFlash = -1; // time of the last full-strength flash

    Color originalColor, baseColor;
    float opacity = 1;
    std::shared_ptr<const SkeletonData> originalData;
    std::string originalSkin;
    Vector2 originalScale{1, 1};
    Vector3 bodyPlace, shadowPlace, shadowScale, barOffset;
    bool shadowShown = false;
};

} // namespace Game
