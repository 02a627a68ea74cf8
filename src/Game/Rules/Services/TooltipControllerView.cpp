/*
 * Shows one tooltip board at a time next to a target object. Each of the Show methods finds its
 * board by class, fills it and hands it to SetupTooltip, which hides the former board, places the
 * new one and points an arrow at the target. From then on Update watches the target and the
 * presses and closes the board through HideToolTip. The current board, its target and the closing
 * flags are the state they share.
 */
#include "Game/Rules/Services/TooltipControllerView.h"

#include "Engine/UI/EventSystem.h"
#include "Engine/UI/LayoutGroup.h"
#include "Engine/UI/RectTransform.h"
#include "Game/Rules/Services/IconLoadService.h"
#include "Kit/Localization/TextLocalizer.h"
#include "Kit/UIModule/RootUICanvas.h"
#include "Kit/UIModule/ScreenManager.h"

namespace Game {

namespace {

void Write(Text* label, TooltipText text, const TextArguments& arguments = {}) {
    auto& words = label->Owner().Require<TextLocalizer>();
    words.Table = text.Table;
    words.SetEntry(text.Key, arguments);
}

} // namespace

// The exact class is compared because the icon boards derive from TooltipBoardInfo: a search for
// the plain board finds them too and could return the wrong one.
template<class T> T& TooltipControllerView::GetBoardInfo() const {
    for (T* board : Owner().GetAllInChildren<T>(true)) {
        if (typeid(*board) == typeid(T)) return *board;
    }
    throw Error("{0} has no {1}", Owner().Path(), TypeName<T>());
}

void TooltipControllerView::ShowToolTip(TooltipText description, Object& target, TooltipPositionType position,
                                        bool tapToClose, const TextArguments& arguments) {
    auto& board = GetBoardInfo<TooltipBoardInfo>();
    Write(board.txtDes, description, arguments);
    SetupTooltip(board, target, position, tapToClose);
}

void TooltipControllerView::ShowToolTip(TooltipText title, TooltipText description, Object& target, Name icon,
                                        TooltipPositionType position, const TextArguments& arguments) {
    auto& board = GetBoardInfo<TooltipBoardWithIconInfo>();
    Write(board.txtTitle, title);
    Write(board.txtDes, description, arguments);
    board.imgIcon->Sprite = icon;
    SetupTooltip(board, target, position, true);
}

void TooltipControllerView::ShowToolTipMultiIcon(const std::vector<TooltipRewardIconData>& rewards, Object& target,
                                                 TooltipPositionType position, const IconLoadService* icons) {
    auto& board = GetBoardInfo<TooltipBoardMultiIconInfo>();
    // The board is reused, so the cells of the last call have to go first.
    board.iconContainer->DestroyChildren();
    for (const TooltipRewardIconData& reward : rewards) {
        // A composed icon is a prefab from the icon service. Such a reward gets a cell even
        // without a sprite; its image is switched off, but the image's object still holds the
        // prefab.
        const bool isComposed = icons && icons->HasHandler(reward.AssetId, reward.AssetType);
        if (reward.Icon.Empty() && !isComposed) continue;
        Object& cell = board.iconPrefab->Copy(board.iconContainer);
        cell.SetActive(true);
        auto& picture = *cell.GetInChildren<Image>(true);
        picture.Sprite = reward.Icon;
        picture.SetEnabled(!isComposed);
        if (isComposed) icons->LoadPrefabInto(reward.AssetId, reward.AssetType, picture.Owner());
        cell.GetInChildren<Text>(true)->Value = reward.Amount;
    }
    SetupTooltip(board, target, position, true);
}

void TooltipControllerView::SetupTooltip(TooltipBoardInfo& board, Object& target, TooltipPositionType position,
                                         bool tapToClose) {
    // Has to come before the new state is set, since it clears currentBoardInfo and switches off
    // all boards and both arrows.
    HideToolTip();
    currentBoardInfo = board;
    explained = target;
    closesWithTap = tapToClose;
    isNew = true;
    Owner().SetAsLast();
    board.Owner().SetActive(true);
    auto& content = board.Owner().Require<RectTransform>();
    // The new text or cells change the size of the board, which is read below, so the layout must
    // be up to date by now.
    LayoutRebuilder::Rebuild(content);

    const auto& layer = Owner().Require<RectTransform>();
    const Rect thing = target.Require<RectTransform>().ScreenRect(), room = layer.Area();
    // Both corners are converted to the layer's coordinates, where y grows upwards.
    const Vector2 lower = layer.ScreenToLocal({thing.x, thing.Bottom()}),
                  upper = layer.ScreenToLocal({thing.Right(), thing.y}), middle = (lower + upper) / 2;
    // Auto picks the side with more room: a target below the middle of the layer gets its board
    // above, otherwise below.
    const bool isAbove = position == TooltipPositionType::ForceAbove ||
                         (position == TooltipPositionType::Auto && middle.y < room.Center().y);
    RectTransform& arrow = isAbove ? *arrowBottom : *arrowTop;
    const Vector2 half = content.Size() / 2;
    // Farthest the board's centre may move from the layer's centre. With a layer of 1080, a board
    // of 600 and a padding of 30 it is 540 - 300 - 30 = 210. A board too wide for the layer gives
    // 0 and stays centred, which also keeps the clamp bounds in order.
    const float side = std::max(0.f, room.width / 2 - half.x - board.padding.x);
    const Vector2 place{std::clamp(middle.x, room.Center().x - side, room.Center().x + side),
                        isAbove ? upper.y + board.padding.y + half.y : lower.y - board.padding.y - half.y};
    content.AnchoredPosition = place - room.Center();
    content.Sync();

    // Points at the object even if the board was moved to stay on the screen.
    arrow.Owner().SetParent(&board.Owner());
    arrow.Owner().SetActive(true);
    // Keeps the arrow within the board. Continuing the example, a target 400 right of the centre
    // leaves the board at 210 and the arrow at 190; an arrow 40 wide could go up to 260. The board
    // must be at least two arrows wide, or the clamp bounds cross.
    const float reach = half.x - arrow.Width();
    arrow.AnchoredPosition.x = std::clamp(middle.x - place.x, -reach, reach);
    arrow.Sync();
}

// Goes through all boards instead of just the current one, so Awake can call it before any tooltip
// was shown.
void TooltipControllerView::HideToolTip() {
    for (auto* board : Owner().GetAllInChildren<TooltipBoardInfo>(true)) board->Owner().SetActive(false);
    for (RectTransform* arrow : {arrowTop.Get(), arrowBottom.Get()}) arrow->Owner().SetActive(false);
    currentBoardInfo = {};
}

void TooltipControllerView::Update() {
    if (!currentBoardInfo) return;
    const bool isThere = explained && explained->IsActive();
    // The exchange comes first so that the first update after opening clears isNew whether or not
    // there is a press. Only later updates look at presses.
    const bool isTapped = !std::exchange(isNew, false) && EventSystem::Current().PressedThisFrame();
    // A vanished or inactive target closes the tooltip even if taps don't.
    if (!isThere || (closesWithTap && isTapped)) HideToolTip();
}

void BaseItemToolTipView::OnItemClick() {
    if (!Model.AllowShowToolTip) return;
    tooltips->ShowToolTip({Model.TitleTable, Model.TitleKey}, {Model.DesTable, Model.DesKey}, Owner(), Model.Icon,
                          TooltipPositionType::Auto, Model.DesArgs);
}

void RegisterTooltips() {
    RegisterComponents<TooltipBoardInfo, TooltipBoardWithIconInfo, TooltipBoardMultiIconInfo, TooltipControllerView>();
}

void InstallTooltips(Container& scene) {
    scene.Bind<TooltipControllerView>().FromFactory([](Container& asking) {
        Object& canvas = asking.Resolve<ScreenManager>().RootUICanvas->Owner();
        auto& layer = Instantiate<TooltipControllerView>("TooltipControllerView", &canvas);
        // This pointer shares an empty owner, so the container releasing it never destroys the
        // view.
        return std::shared_ptr<TooltipControllerView>(std::shared_ptr<void>(), &layer); // the canvas owns it
    });
}

} // namespace Game
