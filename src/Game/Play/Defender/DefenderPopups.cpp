/*
 * Fills the pause popup with one entry for each ability pick and wires its buttons. Opening it
 * pauses the world, and the handler of BtnResume lets it run again. An entry can open an info
 * popup of its own on top.
 */
#include "Game/Play/Defender/DefenderPopups.h"

#include "Game/Rules/Services/IconLoadService.h"
#include "Game/Screens/ClaimReward/AssetCells.h"
#include "Kit/UIModule/ScreenManager.h"

namespace Game {

void DefenderPauseAbilityPresenter::BindData(const DefenderPickedIdea& idea) {
    if (View->assetIcon) icons.Show(idea.Icon, {}, *View->assetIcon, nullptr);
    if (View->rarityFrame) {
        // A rarity without an entry in raritySprites leaves the frame's sprite as it is.
        auto frame = std::ranges::find(View->raritySprites, idea.Rarity, &RarityFrameSprite::rarity);
        if (frame != View->raritySprites.end()) View->rarityFrame->Sprite = frame->sprite;
    }
    // The handler captures a copy of the idea, so a later click doesn't depend on the reference
    // passed in here.
    if (View->btnShowInfo) subscriptions += View->btnShowInfo->OnClick.Subscribe([this, idea] { OnShowInfo(idea); });
}

void DefenderPauseAbilityPresenter::OnShowInfo(const DefenderPickedIdea& idea) {
    AssetInfoPopupModel about{idea.Name, idea.Type, idea.Description, {TextArgument(idea.LevelDescription)}};
    about.IconPath = idea.Icon;
    screens.OpenScreen<AssetInfoPopupPresenter>(std::move(about)).Forget();
}

void DefenderPausePopupPresenter::OnViewReady() {
    subscriptions += View->BtnResume->OnClick.Subscribe([this] {
        worlds.ResumeGame();
        CloseView(); // the screen behind may pause the game again
    });
    subscriptions += View->BtnExit->OnClick.Subscribe([this] {
        // Copied before CloseView, so the callback can still be reached once the popup is closed.
        const auto model = Model;
        CloseView();
        if (model->OnExit) model->OnExit();
    });
}

Task<> DefenderPausePopupPresenter::BindData(const DefenderPausePopupModel&) {
    worlds.PauseGame();
    std::vector<DefenderPickedIdea> picked;
    for (const auto& [id, acquired] : effects.AcquiredAbilities()) {
        // An ability picked three times gives three entries, each with the level text and rarity
        // of its own pick.
        for (const DefenderAbilityChoice& pick : acquired.Picks)
            picked.push_back({pick.Name, pick.Description, pick.LevelDescription, pick.Icon,
                              EnumText(pick.Record->Type), pick.Rarity});
    }
    View->AbilityAdapter->InitItemAdapter(std::move(picked));
    return {};
}

void RegisterDefenderPopups() {
    RegisterComponents<DefenderPauseAbilityAdapter, DefenderPauseAbilityItemView, DefenderPausePopupView>();
    RegisterScreens<DefenderPausePopupPresenter, DefenderRevivePopupPresenter>();
}

} // namespace Game
