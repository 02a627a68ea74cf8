#pragma once
// Tooltips: boards with an arrow to the tapped object, placed above or below it, closed by the next touch.
//
//     auto& tooltips = container.Resolve<TooltipControllerView>();
//     tooltips.ShowToolTip({DefaultTable, "tip_slash"}, icon->Owner());
//     tooltips.ShowToolTipMultiIcon({{"GameIcons[coin]", "50"}}, chest->Owner());
//
// Cells with a tooltip of their own derive their views from BaseItemToolTipView and set its text once:
//
//     View->SetUpModel({.AllowShowToolTip = true, .TitleKey = record.Title, .DesKey = record.Description});

#include "Engine/Inject/Container.h"
#include "Engine/UI/Image.h"
#include "Engine/UI/Pointer.h"
#include "Engine/UI/Text.h"
#include "Kit/Localization/StringTables.h"
#include "Kit/UIModule/ItemPresenter.h"

namespace Game {

class IconLoadService;

enum class TooltipPositionType { Auto, ForceAbove, ForceBelow };

// Tooltip board of one kind, with a single instance below the tooltip layer.
class TooltipBoardInfo : public TViewMono {
public:
    Ref<Text> txtDes;
    Vector2 padding{30, 48}; // to the edges of the screen, and to the object
    REFLECT(TooltipBoardInfo, txtDes, padding)
};
class TooltipBoardWithIconInfo final : public TooltipBoardInfo {
public:
    Ref<Text> txtTitle;
    Ref<Image> imgIcon;
    REFLECT_DERIVED(TooltipBoardWithIconInfo, TooltipBoardInfo, txtTitle, imgIcon)
};
class TooltipBoardMultiIconInfo final : public TooltipBoardInfo {
public:
    Ref<Object> iconContainer, iconPrefab; // one cell: icon and text
    REFLECT_DERIVED(TooltipBoardMultiIconInfo, TooltipBoardInfo, iconContainer, iconPrefab)
};

struct TooltipText {
    std::string_view Table = DefaultTable;
    std::string_view Key;
};
struct TooltipRewardIconData {
    Name Icon; // cells without an icon are left out
    std::string Amount, AssetId, AssetType;
};

class TooltipControllerView final : public TViewMono {
public:
    Ref<RectTransform> arrowTop, arrowBottom;
    REFLECT(TooltipControllerView, arrowTop, arrowBottom)

    void ShowToolTip(TooltipText description, Object& target, TooltipPositionType position = TooltipPositionType::Auto,
                     bool tapToClose = true, const TextArguments& arguments = {});
    void ShowToolTip(TooltipText title, TooltipText description, Object& target, Name icon,
                     TooltipPositionType position = TooltipPositionType::Auto, const TextArguments& arguments = {});
    void ShowToolTipMultiIcon(const std::vector<TooltipRewardIconData>& rewards, Object& target,
                              TooltipPositionType position = TooltipPositionType::Auto,
                              const IconLoadService* icons = nullptr); // for icons that are prefabs
    void HideToolTip();

    void Awake() override { HideToolTip(); }
    void Update() override;

private:
    template<class T> T& GetBoardInfo() const;
    void SetupTooltip(TooltipBoardInfo& board, Object& target, TooltipPositionType position, bool tapToClose);

    Ref<TooltipBoardInfo> currentBoardInfo;
    Ref<Object> explained;
    bool closesWithTap = true;
    bool isNew = false; // so that the tap that opens it doesn't close it
};

// Tooltip text of a list item.
struct IItemToolTipModel {
    bool AllowShowToolTip = false;
    std::string TitleTable{DefaultTable}, TitleKey, DesTable{DefaultTable}, DesKey;
    TextArguments DesArgs;
    Name Icon;
};
class BaseItemToolTipView : public TViewMono, public IPointerClick {
public:
    REFLECT(BaseItemToolTipView)

    void OnConstructed(Lazy<TooltipControllerView> tooltips) { this->tooltips = tooltips; }
    void SetUpModel(IItemToolTipModel model) { Model = std::move(model); }
    void OnPointerClick(PointerEvent&) override { OnItemClick(); }
    virtual void OnItemClick();

protected:
    IItemToolTipModel Model;

private:
    Lazy<TooltipControllerView> tooltips; // created for the first tooltip
};

void RegisterTooltips();
// Binds them in a scene's container, above all screens of the scene.
void InstallTooltips(Container& scene);

} // namespace Game
