/*
 * Draws a blurred copy of the screen behind a popup and closes the popup on a tap beside it, if
 * its class allows that. PopupShowedSignal makes the manager find or create the backdrop and call
 * Serve; the next Draw takes the picture, and the Update after it fires PopupBlurBgShowedSignal
 * once. Only then may the screens behind be hidden, since the picture now stands in for them.
 */
#include "Kit/UIModule/PopupBackdrop.h"

#include "Engine/Scene/Scene.h"
#include "Engine/UI/Interface.h"
#include "Engine/UI/LayoutGroup.h"
#include "Engine/UI/Theme.h"
#include "Kit/UIModule/ScreenPresenter.h"

namespace Kit {

namespace {
constexpr float secondsToBlur = 0.15f;
constexpr std::string_view objectName = "~backdrop";
} // namespace

void PopupBackdrop::Serve(IScreenPresenter& served, SignalBus& bus) {
    // The old picture is valid only for a popup that returns after being covered.
    if (!Owner().IsActive() && !served.IsReturning()) Forget();
    // Held weakly, so each use locks it first; once the popup is gone, taps do nothing and nothing
    // is drawn.
    popup = served.weak_from_this();
    signals = &bus;
    // As first child it draws before the panel, so the list that TakePicture copies does not
    // contain the popup itself.
    Owner().SetAsFirst();
}

bool PopupBackdrop::HasPicture(const IScreenPresenter& popup) {
    const BaseView* view = popup.CurrentView();
    const Object* object = view ? view->Owner().Find(objectName) : nullptr;
    const auto* backdrop = object ? object->Get<PopupBackdrop>() : nullptr;
    return backdrop && backdrop->isTaken;
}

void PopupBackdrop::OnPointerClick(PointerEvent&) {
    auto served = popup.lock();
    if (served && served->IsOpened() && served->Class().Info.IsCloseWhenTapOutside) served->CloseView();
}

// `behind` holds everything drawn so far in this frame: that is what lies behind the popup.
void PopupBackdrop::TakePicture(const DrawList& behind) {
    picture.Begin();
    materials.clear();
    for (const DrawItem& item : behind.Items()) {
        // Copied, so that later changes to the original material leave the picture alone. Items
        // without a material get a null entry, which keeps the indices in step for Draw.
        materials.push_back(item.Material ? std::make_shared<Material>(*item.Material) : nullptr);
        picture.Add(item, materials.back());
    }
    picture.End();
    pictureSize = Interface::ScreenSize();
    static int number = 0;
    lens = std::make_shared<Material>(Material{.Shader = "Blur"});
    // The wrap keeps the number below 1,000,000, where a float still holds each integer exactly.
    lens->Floats["_Number"] = static_cast<float>(++number % 1'000'000);
    isTaken = true;
}

void PopupBackdrop::Draw(DrawList& list, const DrawState&) {
    auto served = popup.lock();
    if (!served || !served->Class().Info.IsEnableBlur) return;
    if (!isTaken) TakePicture(list);

    // The device may have been turned since the picture was taken.
    const Vector2 screen = Interface::ScreenSize(), scale{screen.x / pictureSize.x, screen.y / pictureSize.y};
    // A picture taken at 1000x500 and drawn at 500x1000 has the scale (0.5, 2), so a clip corner
    // at (100, 100) moves to (50, 200).
    for (size_t i = 0; i < picture.Items().size(); ++i) {
        DrawItem item = picture.Items()[i];
        item.Place = Placement{{scale.x, 0}, {0, scale.y}, {}} * item.Place;
        item.Clip = {item.Clip.x * scale.x, item.Clip.y * scale.y, item.Clip.width * scale.x,
                     item.Clip.height * scale.y};
        list.Add(item, materials[i]);
    }
    DrawItem veil;
    veil.Area = veil.Clip = {0, 0, screen.x, screen.y};
    veil.Color = Theme::Current().Shade;
    veil.Color.a *= blur;
    lens->Floats["_Strength"] = blur;
    veil.Material = lens.get();
    list.Add(veil, lens);
}

void PopupBackdrop::Update() {
    if (!isTaken) return;
    auto closing = popup.lock();
    const float step = Scene::UnscaledDelta() / secondsToBlur;
    // Unscaled time of 0.03 s gives a step of 0.2, so the blur is complete after five such frames;
    // it runs back while the popup closes.
    blur = std::clamp(blur + (closing && !closing->IsOpened() ? -step : step), 0.f, 1.f);
    if (std::exchange(isTold, true)) return;
    if (auto served = popup.lock()) signals->Fire(PopupBlurBgShowedSignal{served.get()});
}

// A covered popup keeps its picture, since the screen behind it is hidden now.
void PopupBackdrop::OnDisable() {
    auto served = popup.lock();
    if (!served || served->ScreenStatus() != ScreenStatus::Hide) Forget();
}

void PopupBackdrop::Forget() {
    isTaken = isTold = false;
    blur = 0;
    picture = DrawList();
    lens.reset();
}

PopupBlurBackgroundManager::PopupBlurBackgroundManager(SignalBus& signals) : signals(signals) {
    showed = signals.Subscribe<PopupShowedSignal>(
        [this](const PopupShowedSignal& signal) { OnPopupShowed(*signal.ScreenPresenter); });
}

void PopupBlurBackgroundManager::OnPopupShowed(IScreenPresenter& popup) {
    BaseView* view = popup.CurrentView();
    if (!view) return;
    Object* there = view->Owner().Find(objectName);
    // Views are reused, so the backdrop of an earlier opening may be there already; size and
    // layout are set only for a new one.
    Object& backdrop = there ? *there : Object::Create(objectName, &view->Owner());
    if (!there) {
        // A view that is no larger than its panel must catch touches beside it, too.
        const RectTransform& rect = view->Transform();
        const bool fillsScreen = rect.AnchorMin == Vector2{0, 0} && rect.AnchorMax == Vector2{1, 1};
        backdrop.Require<RectTransform>().Stretch(fillsScreen ? 0.f : -4000.f);
        backdrop.Add<LayoutElement>().IgnoreLayout = true;
    }
    backdrop.Require<PopupBackdrop>().Serve(popup, signals);
}

} // namespace Kit
