/*
 * Declares the views of the in-run screen and the presenter that drives them. The views only hold
 * references to scene objects, apart from one cooldown update, while the presenter owns what
 * changes during a run: cards, cooldown slots, tween, boss health and subscriptions. It reads
 * blueprints and progress, and acts on the game through the roll service and the shop. Choices
 * arrive as a list, are bound to cards one by one, and a picked one comes back through
 * OnChoicePicked.
 */
#pragma once
// Screen during a Defender run: wave, mode level, cooldowns of the object's abilities, boss health, and the choice of a
// new ability, which pauses the world.

#include "Engine/Animation/Tween.h"
#include "Engine/UI/Image.h"
#include "Foundation/REDIzar/ViewSystems/HealthBar.h"
#include "Game/Play/Defender/Signals.h"
#include "Game/Play/Dungeon/DungeonScreen.h"
#include "Game/Rules/Shop/PurchaseButton.h"
#include "Game/Screens/CombatScreens/BossHealth.h"

namespace Game {

// Forward declarations are enough here, because this header uses these types only by reference.
class DefenderAbilityRollService;
class DefenderUserDataService;
class IconLoadService;
class WaveSpawnerBlueprint;
struct ModeExpChangedSignal;
struct TriggerAfterFixedCooldown;

class DefenderAbilityChoiceItemView final : public Component {
public:
    Ref<Button> ChoiceButton;
    Ref<Image> RarityFrame, SkillIcon;
    Ref<Text> txtName, txtRarity, txtDesc;
    REFLECT(DefenderAbilityChoiceItemView, ChoiceButton, RarityFrame, SkillIcon, txtName, txtRarity, txtDesc)
};

class DefenderSkillCooldownItemView final : public Component {
public:
    Ref<Image> SkillIcon, CooldownOverlay, ActiveEdgeEffect;
    REFLECT(DefenderSkillCooldownItemView, SkillIcon, CooldownOverlay, ActiveEdgeEffect)

    void UpdateCooldown(const TriggerAfterFixedCooldown& skill);
};

class DefenderModeScreenView final : public DungeonScreenView {
public:
    Ref<UIHpBarView> BossHpBar;
    Ref<Object> AbilityChoicePanel, WarningBar;
    Ref<DefenderAbilityChoiceItemView> AbilityChoiceItemPrefab;
    Ref<DefenderSkillCooldownItemView> SkillCooldownItemTemplate;
    Ref<RectTransform> AbilityChoiceItemsRoot, SkillCooldownRoot;
    // Sprite names for three rarities; the view has no card sprite for any other.
    Name CommonCardSprite, RareCardSprite, EpicCardSprite;
    Ref<PurchaseButton> BtnReroll;
    Ref<Image> ExpFillBar;
    Ref<Text> TxtExpProgress, TxtWaveTitle;
    REFLECT_DERIVED(DefenderModeScreenView, DungeonScreenView, BossHpBar, AbilityChoicePanel, WarningBar,
                    AbilityChoiceItemPrefab, SkillCooldownItemTemplate, AbilityChoiceItemsRoot, SkillCooldownRoot,
                    CommonCardSprite, RareCardSprite, EpicCardSprite, BtnReroll, ExpFillBar, TxtExpProgress,
                    TxtWaveTitle)
};

// The base is instantiated with the derived view, so View reaches both the common dungeon fields
// and those added above. DefenderScreenPresenter returns this class from TargetScreenMode.
class DefenderModeScreenPresenter final : public DungeonScreenPresenter<DefenderModeScreenView> {
public:
    DefenderModeScreenPresenter(const DungeonScreenServices& services, const IconLoadService& icons,
                                const DefenderBlueprint& defenders, const WaveSpawnerBlueprint& waves,
                                DefenderAbilityRollService& ideas, const DefenderUserDataService& progress,
                                const MiscParam& params, ShopManager& shop)
        : DungeonScreenPresenter(services), icons(icons), defenders(defenders), waves(waves), ideas(ideas),
          progress(progress), params(params), shop(shop) {}
    void OnViewReady() override;
    Task<> BindData() override;
    void Dispose() override;

private:
    static constexpr float ExpBarFillDuration = 0.3f;
    // Counted in frames and not in seconds: 300 frames last 5 seconds at 60 frames per second, but
    // 10 seconds at 30.
    static constexpr int MostFramesToBoss = 300;

    bool IsAfkEnabled() const override { return false; }

    void SeedWaveTitle();
    void SeedExpBar();
    void OnModeExpChanged(const ModeExpChangedSignal& now);

    void OnAbilityChoices(const std::vector<DefenderAbilityChoice>& choices);
    void BindChoiceItem(DefenderAbilityChoiceItemView& card, const DefenderAbilityChoice& choice);
    // Takes its own copy, so the choice stays valid even if handling it replaces the list or
    // removes the card it came from.
    void OnChoicePicked(DefenderAbilityChoice choice);
    void HideChoices();
    void UpdateRerollUI();
    void ResetFreeRerolls();

    void EnsureCooldownSlot(const DefenderAbilityChoice& choice);
    void UpdateCooldownOverlays();
    void ClearCooldownSlots();

    void OnBossWave();
    bool ShowBosses(); // false: not spawned yet
    void HideBosses();

    // The services are held by reference and not owned, so they must outlive the presenter. Of
    // these, just the roll service and the shop can be changed through their references.
    const IconLoadService& icons;
    const DefenderBlueprint& defenders;
    const WaveSpawnerBlueprint& waves;
    DefenderAbilityRollService& ideas;
    const DefenderUserDataService& progress;
    const MiscParam& params;
    ShopManager& shop;

    int displayedExpLevel = 0; // 0: nothing displayed yet
    // Kept as a member so that a running fill can still be reached when the next change arrives.
    Tween expBarTween;
    std::vector<Ref<DefenderAbilityChoiceItemView>> cards;
    bool isChoosing = false;
    int owedChoices = 0;                                                        // from level-ups during an open choice
    // The key allows one slot per ability, so picking the same ability again can't leave two slots
    // for it.
    std::unordered_map<Name, Ref<DefenderSkillCooldownItemView>> cooldownSlots; // by ability id
    // Held in members of their own, so that each can be replaced or ended without touching the
    // other.
    Subscription cooldownPoll, bossSearch;
    BossHealth bosses;
};

} // namespace Game
