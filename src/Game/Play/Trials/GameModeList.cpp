/*
 * Builds a card for each known game mode except Normal and fills it from the mode's table row, the
 * player's level, the event calendar and an optional provider. The screen makes the models; a card
 * presenter derives locked, coming soon or open from them, and the rest of the card follows from
 * that state. Two countdowns keep running after binding and write to the card's labels, so Dispose
 * has to end them.
 */
#include "Game/Play/Trials/GameModeList.h"

#include "Engine/Async/Timers.h"
#include "Game/Data/Blueprints/Progression.h"
#include "Game/Data/Constants/LocalizeKeys.h"
#include "Game/Rules/EventTimeline/EventTimeline.h"
#include "Game/Rules/Services/CurrenciesHelper.h"
#include "Game/Rules/Toasts/ToastMessageService.h"
#include "Game/Rules/UserData/UserDataManager.h"
#include "Game/World/GameMode/Signals.h"
#include "Kit/Utilities/Extensions.h"
#include "Kit/Utilities/ObjectPoolManager.h"

namespace Game {

// ---- Screen

Task<> GameModeScreenPresenter::BindData() {
    std::vector<std::shared_ptr<GameModeItemModel>> cards;
    for (const auto& [id, record] : modes) {
        const auto mode = EnumValue(TypeOf<EGameMode>(), id);
        if (!mode) Log::Warning("[GameModeScreen] Unknown game mode id '{0}'.", id);
        // The null test comes first, so an unknown id is skipped before `*mode` is read.
        if (!mode || *mode == static_cast<int64_t>(EGameMode::Normal)) continue;
        cards.push_back(std::make_shared<GameModeItemModel>());
        // The card keeps the address of the row, not a copy, so the row must stay in place while
        // the card exists.
        cards.back()->Record = &record;
        // The click does not close the screen itself: whoever handles the signal receives a
        // callback for that.
        cards.back()->OnClick = [this, mode = static_cast<EGameMode>(*mode)] {
            Signals().Fire(OpenGameModeSignal{mode, [this] { CloseView(); }});
        };
    }
    View->gameModeAdapter->InitItemAdapter(std::move(cards));
    return {};
}

// ---- Card

ItemPresenterType GameModeItemModel::PresenterType() const { return PresenterTypeOf<GameModeItemPresenter>(); }

void GameModeItemPresenter::BindData(const std::shared_ptr<GameModeItemModel>& mode) {
    const GameModeRecord& record = *mode->Record;
    // A mode without a provider still gets a card, but with no progress, currencies, refresh time
    // or notice.
    auto found = std::ranges::find(providers, record.Id, [](const auto& provider) { return provider->ModeId(); });
    const IGameModeItemDisplayProvider* provider = found == providers.end() ? nullptr : found->get();
    const int unlockLevel = GetUnlockLevel(record.Id);
    const bool isUnlocked = user.PlayerLevelValue() >= unlockLevel;
    const std::string& event = record.TimelineEventId;
    // The level is tested first: a player below it sees the required level, even if the event has
    // not begun either. An event that is not displayable does not count as coming soon.
    const bool isComingSoon =
        isUnlocked && !event.empty() && calendar.IsDisplayable(event) && !calendar.IsActive(event);
    const bool isOpen = isUnlocked && !isComingSoon;

    Localize(View->txtName, DefaultTable, record.Name);
    Localize(View->txtDescription, DefaultTable, record.Description);
    View->imgIcon->Sprite = record.IconAddress;
    View->imgBackground->Sprite = record.BackgroundAddress;
    // A colour that cannot be parsed leaves the frame as it was.
    if (!record.OverrideColorPalette.empty())
        View->frame->Color = ParseColor(record.OverrideColorPalette.front()).value_or(View->frame->Color);
    for (Object* greyed : {&View->imgBackground->Owner(), &View->btnSelect->Owner()})
        greyed->Require<ImageChangeGrayScale>().SetGrayScale(!isOpen);

    // The button is hidden only while the event is awaited. On a locked card it stays, grey, so
    // that a click can tell the required level.
    View->btnSelect->Owner().SetActive(!isComingSoon);
    Localize(View->txtEnter, DefaultTable, isUnlocked ? Texts::GameModeEnterButton : Texts::GameModeLockButton);
    View->noticeIcon->SetActive(isOpen && provider && provider->ShouldShowNotice());
    View->txtLockInfo->Owner().SetActive(!isOpen);
    Localize(View->txtLockInfo, DefaultTable, isComingSoon ? Texts::GameModeComingSoon : Texts::GameModeUnlockAtLevel,
             unlockLevel);

    const auto information = isUnlocked && provider ? provider->GetInformation() : std::nullopt;
    View->txtInformation->Owner().SetActive(information.has_value());
    if (information) Localize(View->txtInformation, DefaultTable, information->Entry, information->Value);
    BindCurrencies(provider);
    // The raw pointer stays valid because this presenter shares ownership of its providers. For a
    // locked mode it is null, which hides the label.
    CountDown(untilKeys, View->txtRefreshIn, [provider = isUnlocked ? provider : nullptr] {
        return provider ? provider->GetRefreshIn() : std::nullopt;
    });
    CountDown(untilEvent, View->txtTimeline, [this, event = isUnlocked ? event : std::string()] {
        return event.empty() ? std::nullopt : calendar.GetTimeToNextTransition(event);
    });
    subscriptions += View->btnSelect->OnClick.Subscribe([this, mode, isUnlocked, unlockLevel] {
        isUnlocked ? mode->OnClick() : toasts.ShowText(Texts::ToastMesLevelRequired, unlockLevel);
    });
}

// The countdowns end first, since their callbacks write to the view. Exchanging the list leaves it
// empty, so an entry is not recycled twice.
void GameModeItemPresenter::Dispose() {
    untilKeys.End();
    untilEvent.End();
    for (const Ref<CurrencyTextView>& entry : std::exchange(currencyEntries, {})) {
        if (entry) Recycle(*entry);
    }
    BaseUIItemPresenter::Dispose();
}

// Takes the first row that both requires a PlayerLevel and lists the mode as a feature. A level
// that is not a number sends the search on to the next row; with no match the mode counts as
// unlocked.
int GameModeItemPresenter::GetUnlockLevel(const std::string& modeId) const {
    for (const auto& [id, row] : progress) {
        auto level = std::ranges::find(row.Requirements, "PlayerLevel", &ProgressRequirement::ProgressType);
        if (level == row.Requirements.end() ||
            std::ranges::find(row.Features, modeId, &PlayerProgressFeatureRecord::FeatureValue) == row.Features.end())
            continue;
        if (auto number = ParseInt(level->ProgressValue)) return *number;
    }
    return 0;
}

void GameModeItemPresenter::BindCurrencies(const IGameModeItemDisplayProvider* provider) {
    const auto currencies = provider ? provider->GetCurrencies() : std::vector<std::pair<std::string, int>>();
    View->currencyRoot->SetActive(!currencies.empty());
    for (const auto& [picture, amount] : currencies) {
        CurrencyTextView& entry = Spawn(*View->currencyEntryPrefab, View->currencyGroup.Get());
        entry.txtValue->Value = Format("<sprite name=\"{0}\"> {1}", picture, CurrenciesHelper::NumberFormat(amount));
        currencyEntries.push_back(entry);
    }
}

// Turns the remaining time into a fixed end, and each tick subtracts the clock from it, so late
// ticks do not add up to an error. With 90 seconds left, a tick after 30 shows 00:01:00. A wait of
// zero or less hides the label and starts no timer, which also stops the restart below from
// repeating endlessly.
void GameModeItemPresenter::CountDown(Subscription& countdown, Ref<Text> label,
                                      std::function<std::optional<TimeSpan>()> left) {
    const std::optional<TimeSpan> wait = left();
    const bool isWaiting = wait && wait->Ticks > 0;
    label->Owner().SetActive(isWaiting);
    if (!isWaiting) return;
    const DateTime end = Clock::UtcNow() + *wait;
    // `countdown` is captured by reference, so it must outlive the timer; the callers pass members
    // of the presenter.
    auto show = [&countdown, label, left, end, moment = Format("{0:H\\:mm}", end.ToLocal())] {
        const TimeSpan now = end - Clock::UtcNow();
        if (now.Ticks > 0) {
            Localize(label, DefaultTable, Texts::GameModeRefreshTimer, moment,
                     Format("<color=#FFF6A2>{0:hh\\:mm\\:ss}</color>", now));
            return true;
        }
        // Asks `left` again: the next wait gets an end of its own, or the label disappears.
        CountDown(countdown, label, left);
        return false;
    };
    countdown = Timer::EveryFromNow(1, show);
}

// Defined in ModeDisplays.cpp and declared here by hand, so a change to its signature must be made
// in both places.
void RegisterModeDisplays(Container& project);

void InstallTrials(Container& project) {
    RegisterComponents<GameModeAdapter, GameModeItemView, GameModeScreenView>();
    RegisterScreens<GameModeScreenPresenter>();
    RegisterModeDisplays(project);
}

} // namespace Game
