/*
 * Declares the two popups and the list of picked abilities inside the pause popup. The pause
 * presenter turns the acquired abilities into DefenderPickedIdea values, and the adapter pairs
 * each value with an item view and an item presenter. The revive popup takes its behaviour from
 * the common one and blanks out what doesn't apply to this mode.
 */
#pragma once
// Popups during a Defender run: pause, with the picked abilities, and revive.

#include "Game/Play/Defender/AbilityEffects.h"
#include "Game/Play/Revive/Revive.h"
#include "Kit/UIModule/Lists/ListAdapter.h"

namespace Game {

class IconLoadService;

// ---- Picked abilities

struct DefenderPickedIdea {
    std::string Name, Description, LevelDescription, Icon, Type;
    // The type is written with its namespace because the member takes the same name inside the
    // struct.
    Game::Rarity Rarity = Game::Rarity::None;
};
// Maps a rarity to a frame sprite. The list is searched from the front, so of two entries with the
// same rarity the first wins.
struct RarityFrameSprite {
    Rarity rarity = Rarity::None;
    Name sprite;
    REFLECT(RarityFrameSprite, rarity, sprite)
};
class DefenderPauseAbilityItemView final : public TViewMono {
public:
    Ref<Button> btnShowInfo;
    Ref<Image> assetIcon, rarityFrame;
    std::vector<RarityFrameSprite> raritySprites;
    REFLECT(DefenderPauseAbilityItemView, btnShowInfo, assetIcon, rarityFrame, raritySprites)
};
class DefenderPauseAbilityPresenter final
    : public BaseUIItemPresenter<DefenderPauseAbilityItemView, DefenderPickedIdea> {
public:
    DefenderPauseAbilityPresenter(const IconLoadService& icons, ScreenManager& screens)
        : icons(icons), screens(screens) {}
    void BindData(const DefenderPickedIdea& idea) override;

private:
    void OnShowInfo(const DefenderPickedIdea& idea);

    const IconLoadService& icons;
    ScreenManager& screens;
};
class DefenderPauseAbilityAdapter final
    : public BasicGridAdapter<DefenderPickedIdea, DefenderPauseAbilityItemView, DefenderPauseAbilityPresenter> {};

// ---- Pause

struct DefenderPausePopupModel final : IScreenModel {
    // May be empty; BtnExit then just closes the popup.
    std::function<void()> OnExit;
};
class DefenderPausePopupView final : public BaseView {
public:
    Ref<Button> BtnResume, BtnExit;
    Ref<DefenderPauseAbilityAdapter> AbilityAdapter;
    REFLECT_DERIVED(DefenderPausePopupView, BaseView, BtnResume, BtnExit, AbilityAdapter)
};
class DefenderPausePopupPresenter final : public BasePopupPresenter<DefenderPausePopupView, DefenderPausePopupModel> {
public:
    // Closing by a tap outside is off, as it would bypass the handler of BtnResume, where the game
    // is resumed.
    static constexpr PopupInfo Info{
        .Address = "DefenderPausePopupView", .IsEnableBlur = false, .IsCloseWhenTapOutside = false};

    DefenderPausePopupPresenter(WayfarWorldController& worlds, const DefenderAbilityEffectService& effects)
        : worlds(worlds), effects(effects) {}
    void OnViewReady() override;
    Task<> BindData(const DefenderPausePopupModel& model) override;

private:
    WayfarWorldController& worlds;
    const DefenderAbilityEffectService& effects;
};

// ---- Revive

class DefenderRevivePopupPresenter final : public RevivePopupPresenter {
public:
    // Besides this Info, only the two overrides below differ from the base popup, whose
    // constructors are inherited.
    static constexpr PopupInfo Info{.Address = "DefenderRevivePopupView", .IsEnableBlur = false, .IsOverlay = true};
    using RevivePopupPresenter::RevivePopupPresenter;

private:
    void ShowFallen() const override {}                                            // the template shows the mill
    std::vector<StorageItemModel> CollectDropItems() const override { return {}; } // nothing is dropped in this mode
};

void RegisterDefenderPopups();

} // namespace Game
