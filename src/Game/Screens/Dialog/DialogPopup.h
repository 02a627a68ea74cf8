#pragma once
// Somebody says something, and the player closes it: a quest's dialogue.
//
//     screens.OpenScreen<DialogPopupPresenter>(DialogPopupModel{"dialog_nan_1"}).Forget();

#include "Engine/UI/Button.h"
#include "Engine/UI/Text.h"
#include "Kit/UIModule/ScreenPresenter.h"

namespace Game {

struct DialogPopupModel {
    std::string Description; // an entry of the texts
    std::function<void()> OnClose{};
    REFLECT(DialogPopupModel, Description)
};
class DialogPopupView final : public BaseView {
public:
    Ref<Text> txtDes;
    Ref<Button> btnClose;
    REFLECT_DERIVED(DialogPopupView, BaseView, txtDes, btnClose)
};
class DialogPopupPresenter final : public BasePopupPresenter<DialogPopupView, DialogPopupModel> {
public:
    static constexpr PopupInfo Info{"DialogPopupView", false, false, false};
    void OnViewReady() override;
    Task<> BindData(const DialogPopupModel& model) override;
};

void InstallDialog(Container& project);

} // namespace Game
