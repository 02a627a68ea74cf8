/*
 * Two lists built on the same pattern: a presenter gathers rows from the user data, an adapter
 * spreads them over cells, and a presenter per cell fills in texts and icons from the tables. The
 * rows are computed at bind time and do not follow later changes, so the owner has to bind again
 * after a promotion. The stat formatter is shared with the overview page to keep both in
 * agreement.
 */
#pragma once
// Popup with all stats of a hero, and the page of his passive skills.
//
//     screens.OpenScreen<HeroStatPresenter>(HeroStatModel{"Arthur"}).Forget();

#include "Engine/UI/Button.h"
#include "Engine/UI/Image.h"
#include "Engine/UI/Text.h"
#include "Foundation/REDIzar/AbilityBlueprint.h"
#include "Game/Data/Blueprints/Items.h"
#include "Game/Data/Blueprints/Units.h"
#include "Kit/UIModule/Effects/GrayScale.h"
#include "Kit/UIModule/Lists/ListAdapter.h"
#include "Kit/UIModule/ScreenPresenter.h"

namespace Game {

class AssetService;
class UserDataManager;

// The same number can read differently for two stats, as the stat determines percentage and
// rounding.
std::string HeroStatText(Name stat, float value); // "140%", "208"

// ---- Stats

struct HeroStatItemModel {
    // The value is finished text, bonus included; the id serves to find the icon and the short
    // name.
    std::string statId, statValue;
    // Used for sorting only, with larger numbers nearer the top.
    int priority = 0;
};
class HeroStatItemView final : public TViewMono {
public:
    Ref<Image> icon;
    Ref<Text> statName, statValue;
    REFLECT(HeroStatItemView, icon, statName, statValue)
};
class HeroStatItemPresenter final : public BaseUIItemPresenter<HeroStatItemView, HeroStatItemModel> {
public:
    explicit HeroStatItemPresenter(const StatBlueprint& stats) : stats(stats) {}
    void BindData(const HeroStatItemModel& model) override;

private:
    // The cell looks up its icon and name here, so the row need not carry them.
    const StatBlueprint& stats;
};
class HeroStatAdapter final : public BasicListAdapter<HeroStatItemModel, HeroStatItemView, HeroStatItemPresenter> {};

struct HeroStatModel {
    // The hero need not be owned; the popup then shows level 1.
    std::string HeroId;
    REFLECT(HeroStatModel, HeroId)
};
class HeroStatView final : public BaseView {
public:
    Ref<Button> closeButton;
    Ref<HeroStatAdapter> heroStatAdapter;
    REFLECT_DERIVED(HeroStatView, BaseView, closeButton, heroStatAdapter)
};
class HeroStatPresenter final : public BasePopupPresenter<HeroStatView, HeroStatModel> {
public:
    static constexpr PopupInfo Info{.Address = "HeroStatView", .IsEnableBlur = false};
    HeroStatPresenter(const UserDataManager& user, const StatBlueprint& stats) : user(user), stats(stats) {}
    // Picks live or table values for the hero, then fills the list in one go.
    Task<> BindData(const HeroStatModel& model) override;

private:
    const UserDataManager& user;
    const StatBlueprint& stats;
};

// ---- Passive skills: grey until the hero's level unlocks them

struct PassiveSkillDetailModel {
    // The bonus record itself, with the ability's name, its level and the hero level that unlocks
    // it.
    PassiveBonus Gift;
    // Decided by the page's presenter, so the cell needs no knowledge of the hero.
    bool IsSkillUnlocked = false;
};
class PassiveSkillDetailView final : public TViewMono {
public:
    Ref<Text> levelText, nameText, description;
    Ref<Image> skillIcon;
    // Takes the colour out of the cell while the skill is locked.
    Ref<ImageChangeGrayScale> imageChangeGrayScale;
    // Two pairs, behind the icon and behind the name, of which one half each is active.
    Ref<Object> activatedSkillBg, deactivatedSkillBg, activatedNameBg, deactivatedNameBg;
    REFLECT(PassiveSkillDetailView, levelText, nameText, description, skillIcon, imageChangeGrayScale, activatedSkillBg,
            deactivatedSkillBg, activatedNameBg, deactivatedNameBg)
};
class PassiveSkillDetailPresenter final : public BaseUIItemPresenter<PassiveSkillDetailView, PassiveSkillDetailModel> {
public:
    explicit PassiveSkillDetailPresenter(const AbilityBlueprint& abilities) : abilities(abilities) {}
    void BindData(const PassiveSkillDetailModel& model) override;

private:
    // Source of name, icon and descriptions; the ability named by the bonus has to exist in it.
    const AbilityBlueprint& abilities;
};
class PassiveSkillDetailAdapter final
    : public BasicListAdapter<PassiveSkillDetailModel, PassiveSkillDetailView, PassiveSkillDetailPresenter> {};

struct HeroPassiveSkillModel {
    // May name a hero who is not owned, whose skills are then all shown as locked.
    std::string HeroId;
};
class HeroPassiveSkillView final : public TViewMono {
public:
    Ref<PassiveSkillDetailAdapter> passiveSkillDetailAdapter;
    REFLECT(HeroPassiveSkillView, passiveSkillDetailAdapter)
};
class HeroPassiveSkillPresenter final : public BaseUIItemPresenter<HeroPassiveSkillView, HeroPassiveSkillModel> {
public:
    explicit HeroPassiveSkillPresenter(const UserDataManager& user) : user(user) {}
    // Lists all passive skills of the hero in table order, the locked ones included.
    void BindData(const HeroPassiveSkillModel& model) override;

private:
    const UserDataManager& user;
};

} // namespace Game
