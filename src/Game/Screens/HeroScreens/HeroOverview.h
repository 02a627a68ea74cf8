/*
 * The views hold the widgets and effect names, the models carry what to show, and the presenters
 * join both with the game's services. Bonus rows pass through a list adapter that pairs each row
 * model with a cell view and presenter. The page presenter keeps a little state between binds,
 * namely the bound model, the running animation, the busy mark and the level before a promotion.
 * Its owner supplies callbacks, through which a finished promotion or unlock gets the page bound
 * again.
 */
#pragma once
// Hero page: stats, ascend bonuses, and promotion by one level or by as many as currencies and level cap allow.

#include "Engine/Animation/SkeletonView.h"
#include "Engine/Animation/Tween.h"
#include "Engine/Async/Task.h"
#include "Engine/Inject/SignalBus.h"
#include "Engine/UI/Button.h"
#include "Engine/UI/Image.h"
#include "Game/Screens/HeroScreens/RequirementRows.h"

namespace Foundation {
class TransactionManager;
}
namespace Kit {
class ScreenManager;
}

namespace Game {

// Declarations are enough here, as this header uses these types only by reference.
class HeroManager;
class PayServices;
class UnlockManager;
class UserDataManager;
struct Character;

// ---- Cell of an ascend bonus (drawn as a lamp): reached or not; animated when it has just been reached

struct HeroAscendBonusItemModel {
    std::string Description;
    // Hero level at which the bonus is reached, not the hero's present level.
    int Level = 0;
    // IsNew is set only together with IsCompleted, and only for the bind that follows a promotion.
    bool IsCompleted = false, IsNew = false;
};
class HeroAscendBonusItemView final : public TViewMono {
public:
    Ref<Text> descriptionText, levelText;
    // The unlock icon and the animation show for a reached bonus, the locked icon for the others.
    Ref<Object> unlockIcon, lockedIcon, completedAnimation;
    Ref<Image> backgroundImage;
    Ref<SkeletonView> levelSpineAnim;
    std::string levelSpineAnimName = "unlock";
    // Fields are listed by name, so a renamed field has to be renamed here too.
    REFLECT(HeroAscendBonusItemView, descriptionText, levelText, unlockIcon, lockedIcon, completedAnimation,
            backgroundImage, levelSpineAnim, levelSpineAnimName)
};
class HeroAscendBonusItemPresenter final
    : public BaseUIItemPresenter<HeroAscendBonusItemView, HeroAscendBonusItemModel> {
public:
    void BindData(const HeroAscendBonusItemModel& model) override;

private:
    // Set when the effect has played and never cleared, so one presenter plays it at most once.
    bool isLit = false;
};
class HeroAscendBonusAdapter final
    : public BasicListAdapter<HeroAscendBonusItemModel, HeroAscendBonusItemView, HeroAscendBonusItemPresenter> {};

// ---- Page

struct HeroOverviewModel {
    std::string HeroId;
    // Called after an unlock attempt and after a promotion, even if no level was gained. It may be
    // empty.
    std::function<void(const std::string& heroId)> Refresh; // shows the whole panel again
    // Called before Refresh, and only if at least one level was gained. It may be empty.
    std::function<void()> OnPromoted;
};
class HeroOverviewView final : public TViewMono {
public:
    Ref<Text> heroCombatPower, heroAttack, heroHealth, upgradeHeroButtonText;
    Ref<Button> upgradeHeroButton, maxUpgradeButton, openHeroDetailStatButton;
    // The first list shows the price of the next level or of the unlock, the second the sum up to
    // the highest level that can be paid.
    Ref<HeroUpgradeRequirementAdapter> heroUpgradeRequirementAdapter, heroMaxUpgradeRequirementAdapter;
    Ref<HeroAscendBonusAdapter> heroAscendBonusAdapter;
    // Each figure plays the animation named in the matching field below.
    Ref<SkeletonView> upgradeButtonAnim, maxUpgradeButtonAnim, combatPowerAnim, attackAnim, healthAnim, heroUpgradeAnim;
    std::string upgradeButtonAnimName = "click", maxUpgradeButtonAnimName = "click", combatPowerAnimName = "power_up",
                attackAnimName = "atk_up", healthAnimName = "hp_up", heroUpgradeAnimName = "level_up";
    // The stagger follows each of the three stat effects, the last one included, and the upgrade
    // delay comes on top.
    float statAnimDelay = 0.15f, statAnimStagger = 0.1f, heroUpgradeDelay = 0.15f; // seconds
    REFLECT(HeroOverviewView, heroCombatPower, heroAttack, heroHealth, upgradeHeroButtonText, upgradeHeroButton,
            maxUpgradeButton, openHeroDetailStatButton, heroUpgradeRequirementAdapter, heroMaxUpgradeRequirementAdapter,
            heroAscendBonusAdapter, upgradeButtonAnim, maxUpgradeButtonAnim, combatPowerAnim, attackAnim, healthAnim,
            heroUpgradeAnim, upgradeButtonAnimName, maxUpgradeButtonAnimName, combatPowerAnimName, attackAnimName,
            healthAnimName, heroUpgradeAnimName, statAnimDelay, statAnimStagger, heroUpgradeDelay)
};
class HeroOverviewPresenter final : public BaseUIItemPresenter<HeroOverviewView, HeroOverviewModel> {
public:
    // The services are kept as references, so they must outlive the presenter.
    HeroOverviewPresenter(UserDataManager& user, HeroManager& heroes, const UnlockManager& unlocks,
                          const WalletManager& wallet, const TransactionManager& transactions, ScreenManager& screens,
                          const PayServices& pay, ToastMessageService& toasts, SignalBus& signals)
        : user(user), heroes(heroes), unlocks(unlocks), wallet(wallet), transactions(transactions), screens(screens),
          pay(pay), toasts(toasts), signals(signals) {}
    void BindData(const HeroOverviewModel& model) override;
    // Also cancels a promotion that is still in its opening effects and has not been paid.
    void Dispose() override;

private:
    void ShowLocked();
    void ShowPromotion(const Character& hero);
    // Takes the hero as non-const because it subscribes to his power, damage and health.
    void ShowNumbers(Character& hero);
    // Uses up levelBefore, so it may run only once per bind.
    void ShowLamps(int level);
    HeroUpgradeRequirementAdapter::Prices PricesOf(const std::vector<RequirementsRecord>& requirements) const;
    int HighestPayableLevel(const Character& hero) const; // the current level when not even the next one can be paid
    // With false one level is bought, with true as many as can be paid at the moment of the press.
    void Promote(bool isAllTheWay);
    Task<> Upgrade(int levels);
    Task<> Unlock();

    UserDataManager& user;
    HeroManager& heroes;
    const UnlockManager& unlocks;
    const WalletManager& wallet;
    const TransactionManager& transactions;
    ScreenManager& screens;
    const PayServices& pay;
    ToastMessageService& toasts;
    SignalBus& signals;
    // The model of the latest bind. Coroutines compare its HeroId with their own copy to notice a
    // change of hero.
    HeroOverviewModel shown;
    Sequence rise;        // animation of a running promotion
    // Set by Promote and Unlock, cleared by BindData.
    bool isBusy = false;  // a promotion or unlock is running
    // Written by Upgrade and taken by ShowLamps during the bind that follows.
    int levelBefore = -1; // level before the last promotion, to animate new bonuses; -1: none
    // Source of the tokens that Upgrade and Unlock test after waiting, before they touch the page
    // again.
    CancelSource lifetime;
};

} // namespace Game
