#pragma once
// Popup with one line of a quest's dialogue and the portrait of its speaker.
//
//     screens.OpenScreen<DialogPopupPresenter>(DialogPopupModel{"dialog_nan_1", "Nan"}).Forget();

#include "Engine/UI/Button.h"
#include "Engine/UI/Image.h"
#include "Engine/UI/Text.h"
#include "Kit/UIModule/ScreenPresenter.h"

namespace Game {

struct DialogPopupModel {
    std::string Description; // a key of "Default Table"
    std::string Speaker{};   // names the sprite "Avatar/…"; empty: no portrait
    std::function<void()> OnClose{};
    REFLECT(DialogPopupModel, Description, Speaker)
};
class DialogPopupView final : public BaseView {
public:
    Ref<Text> txtDes;
    Ref<Image> face;
    Ref<Button> btnClose;
    REFLECT_DERIVED(DialogPopupView, BaseView, txtDes, face, btnClose)
};
class DialogPopupPresenter final : public BasePopupPresenter<DialogPopupView, DialogPopupModel> {
public:
    static constexpr PopupInfo Info{"DialogPopupView", false, false, false};
    void OnViewReady() override;
    Task<> BindData(const DialogPopupModel& model) override;
};

void InstallDialog(Container& project);

} // namespace Game
