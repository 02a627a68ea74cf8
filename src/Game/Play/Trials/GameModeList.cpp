#include "Game/Play/Trials/GameModeList.h"

#include "Engine/Async/Timers.h"
#include "Game/Data/Blueprints/Progression.h"
#include "Game/Data/Constants/LocalizeKeys.h"
#include "Game/Rules/Services/CurrenciesHelper.h"
#include "Game/Rules/Toasts/ToastMessageService.h"
#include "Game/Rules/UserData/UserDataManager.h"
#include "Game/World/GameMode/Signals.h"
#include "Kit/Utilities/Extensions.h"
#include "Kit/Utilities/ObjectPoolManager.h"

namespace Game {

using namespace StaticValue::Localize;

// ---- The screen

void GameModeScreenPresenter::OnViewReady() {
    subscriptions += View->btnClose->OnClick.Subscribe([this] { CloseView(); });
}

Task<> GameModeScreenPresenter::BindData() {
    std::vector<std::shared_ptr<GameModeItemModel>> cards;
    for (const auto& [id, record] : modes) {
        const auto mode = EnumValue(TypeOf<EGameMode>(), id);
        if (!mode) Log::Warning("[GameModeScreen] Unknown game mode id '{0}'.", id);
        if (!mode || *mode == static_cast<int64_t>(EGameMode::Normal)) continue;
        cards.push_back(std::make_shared<GameModeItemModel>());
        cards.back()->Record = &record;
        cards.back()->OnClick = [this, mode = static_cast<EGameMode>(*mode)] {
            Signals().Fire(OpenGameModeSignal{mode, [this] { CloseView(); }});
        };
    }
    View->gameModeAdapter->InitItemAdapter(std::move(cards));
    return {};
}

// ---- A card

ItemPresenterType GameModeItemModel::PresenterType() const { return PresenterTypeOf<GameModeItemPresenter>(); }

void GameModeItemPresenter::BindData(const std::shared_ptr<GameModeItemModel>& mode) {
    const GameModeRecord& record = *mode->Record;
    auto found = std::ranges::find(providers, record.Id, [](const auto& provider) { return provider->ModeId(); });
    const IGameModeItemDisplayProvider* provider = found == providers.end() ? nullptr : found->get();
    const int unlockLevel = GetUnlockLevel(record.Id);
    const bool isOpen = user.PlayerLevelValue() >= unlockLevel;

    Localize(View->txtName, DefaultTable, record.Name);
    Localize(View->txtDescription, DefaultTable, record.Description);
    View->imgIcon->Sprite = record.IconAddress;
    View->imgBackground->Sprite = record.BackgroundAddress;
    if (!record.OverrideColorPalette.empty())
        View->frame->Color = ParseColor(record.OverrideColorPalette.front()).value_or(View->frame->Color);
    for (Object* greyed : {&View->imgBackground->Owner(), &View->btnSelect->Owner()})
        greyed->Require<ImageChangeGrayScale>().SetGrayScale(!isOpen);
    Localize(View->txtEnter, DefaultTable, isOpen ? GameModeEnterButton : GameModeLockButton);
    View->txtLockInfo->Owner().SetActive(!isOpen);
    Localize(View->txtLockInfo, DefaultTable, GameModeUnlockAtLevel, unlockLevel);
    View->noticeIcon->SetActive(isOpen && provider && provider->ShouldShowNotice());

    const auto information = isOpen && provider ? provider->GetInformation() : std::nullopt;
    View->txtInformation->Owner().SetActive(information.has_value());
    if (information) Localize(View->txtInformation, DefaultTable, information->Entry, information->Value);
    BindCurrencies(provider);
    BindRefreshTimer(isOpen ? provider : nullptr);
    subscriptions += View->btnSelect->OnClick.Subscribe([this, mode, isOpen, unlockLevel] {
        isOpen ? mode->OnClick() : toasts.ShowText(ToastMesLevelRequired, unlockLevel);
    });
}

void GameModeItemPresenter::Dispose() {
    countdown.End();
    for (const Ref<CurrencyTextView>& entry : std::exchange(currencyEntries, {})) {
        if (entry) Recycle(*entry);
    }
    BaseUIItemPresenter::Dispose();
}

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

// When the time has come, there are new keys, and perhaps another time to wait for.
void GameModeItemPresenter::BindRefreshTimer(const IGameModeItemDisplayProvider* provider) {
    const std::optional<TimeSpan> left = provider ? provider->GetRefreshIn() : std::nullopt;
    View->txtRefreshIn->Owner().SetActive(left.has_value());
    if (!left) return;
    const DateTime end = Clock::UtcNow() + *left;
    countdown = Timer::EveryFromNow(1, [this, provider, end, moment = Format("{0:H\\:mm}", end.ToLocal())] {
        const TimeSpan wait = end - Clock::UtcNow();
        if (wait.Ticks <= 0) {
            BindRefreshTimer(provider);
            return false;
        }
        Localize(View->txtRefreshIn, DefaultTable, "game_mode_refresh_timer", moment,
                 Format("<color=#FFF6A2>{0:hh\\:mm\\:ss}</color>", wait));
        return true;
    });
}

void RegisterModeDisplays(Container& project);

void InstallGameModeList(Container& project) {
    RegisterComponents<GameModeAdapter, GameModeItemView, GameModeScreenView>();
    RegisterScreens<GameModeScreenPresenter>();
    RegisterModeDisplays(project);
}

} // namespace Game
