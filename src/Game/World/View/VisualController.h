#pragma once
// How a unit looks and moves: the hero, enemies, people, summons. It stands on the unit's view and is the one place
// through which the world drives the figure; systems find it on the entity:
//
//     ForEach([](const ViewLink<VisualController>& visual, const AgentBody& body) {
//         if (visual.Value) visual.Value->SetDirection(body.Velocity);
//     });
//
// Systems name states, "Walk" or "Attack", and a table says which animations show them; what it lacks is the figure's own
// animation of that name, played once. A state that loops goes on until another is asked for; one that does not plays to
// its end first, and what is asked for meanwhile is not shown.
//
// In a template the figure stands on an object of its own, so that it can leave the ground while its shadow stays:
//
//     Enemy_Bee  VisualController
//         skeletonAnimation  SkeletonView Address=Enemy_Bee
//         objectHolder

#include "Engine/Animation/SkeletonView.h"
#include "Engine/Animation/Tween.h"
#include "Foundation/EntityCore/ViewEvents.h"
#include "Foundation/REDIzar/ViewSystems/HealthBar.h"

namespace Game {

// Which animations show the states of a unit; another table for each body that it can turn into.
class SpineAnimationStateInfo {
public:
    struct StateInfo {
        std::string StateName;
        std::vector<std::string> AnimationName;
        bool RandomAnimation = false; // any of them, else the first
        bool Loop = false;
        float DefaultAnimationSpeed = 1; // the speed of the unit that they were drawn for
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
    const StateInfo& GetStateInfo(std::string_view state) const;    // an Error when there is none
    const StateInfo* TryGetStateInfo(std::string_view state) const; // or null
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
    Ref<Object> objectHolder; // for what is attached to the unit; it does not leave the ground
    SpineAnimationStateInfo spineAnimationStateInfo;
    Ref<HealthBarView> healthBarView;
    Ref<Object> shadowTransform;
    float shadowBaseHeight = 4, shadowScaleMultiplier = 0.1f; // above that height it shrinks, by so much a metre
    bool isStaticVisual = false;                              // never turns round
    REFLECT(VisualController, skeletonAnimation, objectHolder, spineAnimationStateInfo, healthBarView, shadowTransform,
            shadowBaseHeight, shadowScaleMultiplier, isStaticVisual)

    // ---- What it does
    virtual void SetState(std::string_view state, float speed = 1, float delay = 0, bool resetOnTrigger = false);
    // The first to its end, the second for as long as `totalTime` leaves, then the last.
    virtual void SetTimeLineState(std::string_view intro, std::string_view outro, std::string_view middle,
                                  float totalTime, float speed = 1);
    // The first, then the second again and again; nothing else is shown for `totalTime`.
    virtual void SetSequenceState(std::string_view intro, std::string_view loop, float totalTime, float speed = 1);
    void StopSequenceState();

    // Past all that, at once or behind what plays.
    std::shared_ptr<TrackEntry> SetAnimation(std::string_view state, float speed = 1, float transitionDuration = 0.2f);
    std::shared_ptr<TrackEntry> AddAnimation(std::string_view state, float timeScale = 1, float delay = 0);
    std::shared_ptr<TrackEntry> TrySetAnimation(std::string_view state, float speed = 1); // null: it has no such state
    void SetSpeed(float speed);
    const std::string& CurrentState() const { return currentState; }

    // ---- Where it looks, and how high it is
    void SetDirection(Vector3 direction);
    bool IsLookRight() const { return facing > 0; }
    // `lerpSpeed`: seconds until it is there; 0 means at once.
    void MoveVisualOffset(float height, float forward, float lerpSpeed = 0);
    Vector2 VisualOffset() const; // forward and height, as they are now

    // ---- Colours
    void SetBaseSkeletonColor(Color color);
    void ClearBaseSkeletonColor() { SetBaseSkeletonColor(originalColor); }
    void ReceiveDamageEffect(Color hitColor, float flashDuration, int flashCount = 1);
    // What surrounds the figure as long as it burns or is stunned, and the light in which it stands meanwhile.
    void ShowCondition(std::string_view view, bool isOn, bool isAtHead = false, Color tint = {});
    // Lines round the figure, of which the last of these is seen: the hero aims at it, it has a power, it strikes next.
    enum class Rim { Aimed, Power, Strikes };
    void ShowRim(Rim rim, float width, Color color = {}); // in metres; 0 takes it away
    void FadeInOut(bool isFadeIn, float duration, std::function<void()> onComplete = {});

    // Another body, or other clothes of the same, until the view is used again.
    void VisualTransform(std::string transformName, std::string skeletonAddress, std::string skin, float scale,
                         Vector3 position);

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
    void Turn();
    void Show(Color color);
    Color BodyColor() const;

    std::deque<StateInfo> ownStates; // that no table names
    std::string currentState = Idle;
    float facing = 1;        // or -1: it looks to the left
    bool gateClosed = false; // an animation has to end first
    float lastSpeed = -1;
    std::shared_ptr<TrackEntry> oneShot;
    Subscription oneShotEnd, introEnd;
    struct ShownCondition {
        std::string View;
        Ref<Object> Effect;
        Color Tint;
    };
    std::vector<ShownCondition> conditions;
    struct Line {
        float Width = 0;
        Engine::Color Color;
    };
    std::array<Line, 3> rims;
    Tween sequenceEnd, flash, fade;
    double lastFlash = -1; // when it was bright

    Color originalColor, baseColor;
    std::shared_ptr<const SkeletonData> originalData;
    std::string originalSkin;
    Vector2 originalScale{1, 1};
    Vector3 bodyPlace, shadowPlace, shadowScale, barOffset;
    bool shadowShown = false;
};

} // namespace Game
