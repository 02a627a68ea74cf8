/*
 * Binding a hero draws the page as locked, promotable or fully grown, and wires the buttons to
 * match. A promotion first plays its effects as a sequence, and only the last step of that
 * sequence pays and raises the level. Both promoting and unlocking end by calling the model's
 * Refresh, which binds again and thereby redraws everything and frees the buttons. The level
 * before a promotion is carried over to that next bind, where it decides which bonuses light up
 * with an effect and keeps running number counts alive.
 */
#include "Game/Screens/HeroScreens/HeroOverview.h"

#include "Engine/Async/Loop.h"
#include "Engine/UI/EventSystem.h"
#include "Foundation/ToolsCollection/TransactionManager.h"
#include "Foundation/ToolsCollection/Wallet.h"
#include "Game/Data/Constants/LocalizeKeys.h"
#include "Game/Rules/Services/AssetKinds.h"
#include "Game/Rules/Services/PayServices.h"
#include "Game/Rules/Sound/GameSoundServices.h"
#include "Game/Rules/Toasts/ToastMessageService.h"
#include "Game/Rules/UserData/HeroManager.h"
#include "Game/Rules/UserData/UnlockManager.h"
#include "Game/Screens/HeroScreens/HeroStats.h"
#include "Game/Screens/InventoryModule/InventorySignals.h"
#include "Kit/Localization/TextLocalizer.h"
#include "Kit/UIModule/ScreenManager.h"

namespace Game {

namespace {

// Plays a one-shot effect; these figures are invisible otherwise.
void PlayOnce(SkeletonView* figure, const std::string& animation) {
    // A missing figure or empty name is skipped, so callers pass view fields unchecked and a view
    // can leave an effect out.
    if (figure && !animation.empty()) figure->Animation().Set(0, animation, false);
}

} // namespace

// ---- Ascend bonuses

void HeroAscendBonusItemPresenter::BindData(const HeroAscendBonusItemModel& model) {
    View->descriptionText->Value = model.Description;
    View->levelText->Value = std::to_string(model.Level);
    View->unlockIcon->SetActive(model.IsCompleted);
    View->lockedIcon->SetActive(!model.IsCompleted);
    View->completedAnimation->SetActive(model.IsCompleted);
    View->backgroundImage->Color = model.IsCompleted ? Color{1, 1, 1, 1} : Color{0.643f, 0.643f, 0.643f, 1};
    // The exchange runs only for a new bonus, so isLit becomes true with the first effect and a
    // later bind of this cell does not repeat it.
    if (model.IsNew && !std::exchange(isLit, true)) PlayOnce(View->levelSpineAnim, View->levelSpineAnimName);
}

// ---- Overview

void HeroOverviewPresenter::BindData(const HeroOverviewModel& model) {
    // Kept because clicks, the animation and the coroutines read it long after this call has
    // returned.
    shown = model;
    // A bind ends the busy state that Promote or Unlock began; both reach this point through
    // Refresh.
    isBusy = false;
    Character* hero = user.GetCharacter(model.HeroId);
    const int level = hero ? hero->CurrentLevel : 0;
    if (model.HeroId == user.GetSelectedCharacterId())
        user.CalculateCurrentHeroPower(false);
    else if (hero && hero->CurrentPower.Get() == 0)
        user.HeroBasePower(model.HeroId); // never selected; others show their last numbers, which include the pack
    // Numbers may still be counted up to an earlier value. Those of a promotion go on.
    if (levelBefore < 0) {
        // An older count would go on writing over the label of the hero now shown. After a
        // promotion levelBefore is 0 or more, and the count started by the new level may finish.
        for (const auto& number : {View->heroCombatPower, View->heroAttack, View->heroHealth})
            Tweens::Kill(number.Get());
    }
    hero ? ShowNumbers(*hero) : ShowLocked();

    const bool isGrowing = hero && !heroes.IsReachedMaxLevel(model.HeroId);
    // A locked hero can be unlocked and a growing one promoted; at the maximum level the button
    // stays visible but dead, with its own text.
    View->upgradeHeroButton->Interactable = !hero || isGrowing;
    Localize(View->upgradeHeroButtonText, DefaultTable,
             !hero       ? Texts::UnlockHero
             : isGrowing ? Texts::PromoteHero
                         : Texts::MaxGradeHero);
    View->maxUpgradeButton->Owner().SetActive(isGrowing);
    View->openHeroDetailStatButton->Owner().SetActive(hero != nullptr);
    // Set before ShowPromotion, whose call to Show can still hide the list when the next level has
    // no price.
    View->heroUpgradeRequirementAdapter->Owner().SetActive(!hero || isGrowing);
    if (isGrowing) ShowPromotion(*hero);
    // Whether a click unlocks or promotes is fixed here, at bind time. After an unlock it takes
    // the refresh to make the same button promote.
    subscriptions += View->upgradeHeroButton->OnClick.Subscribe(
        [this, isOwned = hero != nullptr] { isOwned ? Promote(false) : Unlock().Forget(); });
    subscriptions += View->maxUpgradeButton->OnClick.Subscribe([this] { Promote(true); });
    subscriptions += View->openHeroDetailStatButton->OnClick.Subscribe(
        [this] { screens.OpenScreen<HeroStatPresenter>(HeroStatModel{shown.HeroId}).Forget(); });
    // Has to come last: it resets levelBefore, which the check for running counts above still
    // needs.
    ShowLamps(level);
}

// Killing the sequence also drops its final callback, so a promotion whose effects are still
// playing is neither paid nor given. An Upgrade that has already started is not stopped by this.
void HeroOverviewPresenter::Dispose() {
    BaseUIItemPresenter::Dispose();
    rise.Kill();
}

// A hero not owned is shown with the figures of level 1, and the requirements of level 1 are the
// price of unlocking. The tables must therefore hold a level 1 record with both damage and maximum
// health.
void HeroOverviewPresenter::ShowLocked() {
    const StatDictionary numbers = user.GetCharacterRecord(shown.HeroId).GetLevelRecordOrNull(1)->GetStatDictionary();
    View->heroCombatPower->Value = std::to_string(user.HeroBasePower(shown.HeroId));
    View->heroAttack->Value = HeroStatText(StatName::Damage, numbers.at(StatName::Damage));
    View->heroHealth->Value = HeroStatText(StatName::MaxHealth, numbers.at(StatName::MaxHealth));
    View->heroUpgradeRequirementAdapter->Show(PricesOf(heroes.GetRequirements(shown.HeroId, 1)), wallet);
}

// Power, damage and health are counted up when they change.
void HeroOverviewPresenter::ShowNumbers(Character& hero) {
    // Writes the present value at once and animates later changes only. The write function turns
    // the number into text, so the steps in between look like the final value.
    const auto follow = [this](auto& number, Text& label, auto write) {
        label.Value = write(static_cast<float>(number.Get()));
        // The lambda keeps the last value reported as the start of the next count. With 100, then
        // 120, then 150, the second count starts at 120 even if the label had only reached 110.
        subscriptions += number.SubscribeSkipFirst(
            [label = Ref<Text>(label), write, last = static_cast<float>(number.Get())](auto now) mutable {
                // Two counts on one label would overwrite each other in turn. The label is set as
                // target below so that this call and the one in BindData can find the count.
                Tweens::Kill(label.Get());
                Tween::Float(last, static_cast<float>(now), 0.5f,
                             [label, write](float value) { label->Value = write(value); })
                    .SetUnscaled()
                    .SetTarget(label.Get())
                    .SetOwner(label);
                last = static_cast<float>(now);
            });
    };
    // Values between two whole numbers occur while counting, so power is rounded, halves going to
    // the even number: 208.5 gives 208.
    follow(hero.CurrentPower, *View->heroCombatPower,
           [](float value) { return std::to_string(ToInt(RoundHalfEven(value))); });
    follow(hero.CurrentDamage, *View->heroAttack, [](float value) { return HeroStatText(StatName::Damage, value); });
    follow(hero.CurrentHealth, *View->heroHealth, [](float value) { return HeroStatText(StatName::MaxHealth, value); });
}

// Suppose a promotion led from level 3 to 6 and bonuses wait at 2, 5 and 8. Those at 2 and 5 are
// lit, only 5 is new because it lies above 3, and the list scrolls to index 1. A locked hero comes
// with level 0.
void HeroOverviewPresenter::ShowLamps(int level) {
    AssetList bonuses;
    const std::vector<AscendBonus>& lamps = user.GetCharacterRecord(shown.HeroId).AscendBonuses;
    for (const AscendBonus& lamp : lamps)
        bonuses.push_back(std::make_shared<Asset>(lamp.AscendBonusId, lamp.AscendBonusValue, lamp.AscendBonusType));
    // Texts are matched to bonuses by index below, so there must be one for each bonus, in the
    // same order.
    const std::vector<std::string> texts = transactions.GeneratePayoutDescription(bonuses);
    std::vector<HeroAscendBonusItemModel> rows;
    // Taken and reset in one step, so that only the first bind after a promotion animates; later
    // binds find -1 and show the same bonuses as plainly lit.
    const int before = std::exchange(levelBefore, -1);
    int last = -1;
    for (size_t i = 0; i < lamps.size(); ++i) {
        const bool isLit = level >= lamps[i].AscendLevel;
        rows.push_back({texts[i], lamps[i].AscendLevel, isLit, isLit && before >= 0 && lamps[i].AscendLevel > before});
        if (isLit) last = static_cast<int>(i);
    }
    View->heroAscendBonusAdapter->InitItemAdapter(std::move(rows));
    // Without a promotion the list is not scrolled. The target is the last lit bonus in list
    // order, new or not.
    if (before >= 0 && last >= 0) View->heroAscendBonusAdapter->SmoothScrollTo(last, 0.35f, 0.5f, 0.5f);
}

// ---- Promotion

HeroUpgradeRequirementAdapter::Prices
HeroOverviewPresenter::PricesOf(const std::vector<RequirementsRecord>& requirements) const {
    HeroUpgradeRequirementAdapter::Prices prices;
    for (const RequirementsRecord& one : requirements) prices.emplace_back(one.RequirementId, one.RequirementValue);
    return prices;
}

// Climbs one level at a time and stops at the cap or at the first level refused. From level 3,
// with 4 and 5 granted and 6 refused, the result is 5.
int HeroOverviewPresenter::HighestPayableLevel(const Character& hero) const {
    int level = hero.CurrentLevel;
    while (level < unlocks.GetTotalHeroLevelCap() && heroes.CanUpgradeCharacterToLevel(hero.Id, level + 1)) ++level;
    return level;
}

void HeroOverviewPresenter::ShowPromotion(const Character& hero) {
    signals.Fire<RefreshNoticeSignal>();
    const int next = hero.CurrentLevel + 1;
    View->heroUpgradeRequirementAdapter->Show(PricesOf(heroes.GetRequirements(hero.Id, next)), wallet);
    // When nothing can be paid, HighestPayableLevel returns the current level. The maximum then
    // makes the second list show the price of the next level: at level 3 it is max(4, 3) = 4.
    const auto total = heroes.GetTotalRequirements(hero.Id, std::max(next, HighestPayableLevel(hero)));
    View->heroMaxUpgradeRequirementAdapter->Show(PricesOf(*total), wallet);
}

// Checks first and spends nothing itself: the sequence built here calls Upgrade at its end. Needs
// an owned hero, which holds because BindData lets the upgrade button call it only for one and
// shows the other button only while he can grow.
void HeroOverviewPresenter::Promote(bool isAllTheWay) {
    const Character& hero = *user.GetCharacter(shown.HeroId);
    if (isBusy) return;
    // Asked before the price, since at the cap HighestPayableLevel also returns the current level
    // and the player would be told about missing currency instead.
    if (hero.CurrentLevel >= unlocks.GetTotalHeroLevelCap()) return toasts.ShowText(Texts::ToastMesHeroLevelCap);
    const int levels = HighestPayableLevel(hero) - hero.CurrentLevel;
    if (levels <= 0)
        return pay.TellMissing(PayServices::CostsOf(heroes.GetRequirements(hero.Id, hero.CurrentLevel + 1)));
    // Stays set through the animation and the payment until the next bind, so a second press
    // cannot start another promotion.
    isBusy = true;
    PlayEffect("promotion");
    HeroOverviewView& view = *View;
    // The figure and name are captured by value because the returned callback runs later, when
    // this function has ended.
    const auto play = [](Ref<SkeletonView> figure, const std::string& animation) {
        return [figure, animation] { PlayOnce(figure, animation); };
    };
    rise = Sequence::Create();
    // Unscaled time lets the effects, and with them the payment at the end, go on while the game
    // time is slowed or paused.
    rise.SetUnscaled().SetOwner(View);
    rise.AppendCallback(isAllTheWay ? play(view.maxUpgradeButtonAnim, view.maxUpgradeButtonAnimName)
                                    : play(view.upgradeButtonAnim, view.upgradeButtonAnimName));
    rise.AppendInterval(view.statAnimDelay);
    for (const auto& [figure, animation] : {std::pair(view.combatPowerAnim, view.combatPowerAnimName),
                                            {view.attackAnim, view.attackAnimName},
                                            {view.healthAnim, view.healthAnimName}})
        rise.AppendCallback(play(figure, animation)).AppendInterval(view.statAnimStagger);
    // With the default delays this comes 0.15 + 3 * 0.1 + 0.15 = 0.6 seconds after the press. The
    // number of levels was settled at the press; Upgrade stops early if one of them fails.
    rise.AppendInterval(view.heroUpgradeDelay).AppendCallback([this, levels = isAllTheWay ? levels : 1] {
        PlayOnce(View->heroUpgradeAnim, View->heroUpgradeAnimName);
        Upgrade(levels).Forget();
    });
}

// Pays and promotes level by level, so that an interrupted promotion has paid for what it gave.
Task<> HeroOverviewPresenter::Upgrade(int levels) {
    // Everything the loop needs is copied into locals before the first wait. The page may close or
    // show another hero meanwhile, and the remaining levels must still go to the hero that was
    // chosen.
    const CancelToken page = lifetime.Token();
    const std::string heroId = shown.HeroId;
    UserDataManager& userData = user;
    const auto levelOf = [&userData, heroId] {
        const Character* hero = userData.GetCharacter(heroId);
        return hero ? hero->CurrentLevel : 0;
    };
    HeroManager& service = heroes;
    const int before = levelOf();
    // Goes on only while each step has raised the level by one. Starting at 3, the second round
    // needs level 4; if the first upgrade failed, the level is still 3 and the loop ends.
    for (int i = 0; i < levels && levelOf() == before + i; ++i) co_await service.UpgradeCharacter(heroId, false);
    // Done before the page is checked, because the selected hero's power must be right even when
    // nobody is looking at this page any more.
    if (heroId == userData.GetSelectedCharacterId()) userData.CalculateCurrentHeroPower(true);
    if (page.IsCancelled() || !View || shown.HeroId != heroId) co_return; // another hero is shown by now
    if (levelOf() > before) {
        // Must be set before the refresh, whose bind reads it. Without a gained level it stays -1
        // and nothing is animated.
        levelBefore = before;
        if (shown.OnPromoted) shown.OnPromoted();
    }
    // Copied, since the refresh binds a new model into shown and would replace the function while
    // it is running. It is called even if no level was gained, as the bind is what ends the busy
    // state.
    const auto refresh = shown.Refresh;
    if (refresh) refresh(heroId);
}

// Shares isBusy with Promote, so the two exclude each other. The id is copied before waiting and
// compared afterwards, to leave a page alone that has moved on to another hero.
Task<> HeroOverviewPresenter::Unlock() {
    if (std::exchange(isBusy, true)) co_return;
    const CancelToken page = lifetime.Token();
    const std::string heroId = shown.HeroId;
    co_await heroes.UnlockCharacter(heroId);
    if (page.IsCancelled() || !View || shown.HeroId != heroId) co_return;
    // Success is read from the user data: if the hero is still locked after the wait, the player
    // is told the price of level 1.
    if (!user.IsCharacterUnlocked(heroId)) pay.TellMissing(PayServices::CostsOf(heroes.GetRequirements(heroId, 1)));
    EventSystem::Current().IgnoreDoubleTap(); // the same button now promotes
    const auto refresh = shown.Refresh;
    if (refresh) refresh(heroId);
}

} // namespace Game
