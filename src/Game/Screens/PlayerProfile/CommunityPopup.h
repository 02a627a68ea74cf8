/*
 * Declares the popup and its list items. CommunityPopupPresenter turns each record of the table
 * into a model, the list adapter pairs each model with a view and an item presenter, and that
 * presenter handles the reward by itself. Models and presenters hold plain pointers to the
 * records, so the table must outlive the open popup.
 */
#pragma once
// Community links that open in the browser. The first visit of each gives a reward.

#include "Foundation/ToolsCollection/TransactionManager.h"
#include "Game/Data/Blueprints/Presentation.h"
#include "Game/Screens/ClaimReward/AssetCells.h"

namespace Engine {
class IBrowser;
}

namespace Game {

class IRewardService;

struct CommunityLinkItemModel {
    // Not owned. The presenter dereferences it without a check, so a model needs a record before
    // it is bound.
    const CommunityRecord* Record = nullptr;
};
class CommunityLinkItemView final : public TViewMono {
public:
    Ref<Button> linkButton;
    Ref<Image> icon;
    Ref<ListAssetAdapter> featureRewardAdapter;
    Ref<RectTransform> featureRewardContainer;
    // The height is used as it is, while bgPadding is added once to the computed width, whatever
    // the number of rewards.
    float featureRewardHeight = 114, bgPadding = 30;
    Ref<Object> claimedFeatureRewardCheckmark;
    REFLECT(CommunityLinkItemView, linkButton, icon, featureRewardAdapter, featureRewardContainer, featureRewardHeight,
            bgPadding, claimedFeatureRewardCheckmark)
};
class CommunityLinkItemPresenter final : public BaseUIItemPresenter<CommunityLinkItemView, CommunityLinkItemModel> {
public:
    CommunityLinkItemPresenter(AssetService& assets, UserDataManager& user, TransactionManager& transactions,
                               IRewardService* rewards, IBrowser* browser)
        : assets(assets), user(user), transactions(transactions), rewards(rewards), browser(browser) {}
    void BindData(const CommunityLinkItemModel& model) override;

private:
    void ShowJoined();
    void ShowRewards();
    void OnClickLink();

    AssetService& assets;
    UserDataManager& user;
    TransactionManager& transactions;
    IRewardService* rewards;
    // May be null: a tap then opens no page but still counts as a visit.
    IBrowser* browser;
    // Set by BindData, which has to run before the other methods because they read it unchecked.
    const CommunityRecord* record = nullptr;
};
class CommunityLinkListAdapter final
    : public BasicListAdapter<CommunityLinkItemModel, CommunityLinkItemView, CommunityLinkItemPresenter> {};

class CommunityPopupView final : public BaseView {
public:
    Ref<CommunityLinkListAdapter> linkListAdapter;
    REFLECT_DERIVED(CommunityPopupView, BaseView, linkListAdapter)
};
class CommunityPopupPresenter final : public BasePopupPresenter<CommunityPopupView> {
public:
    static constexpr PopupInfo Info{.Address = "CommunityPopupView", .IsEnableBlur = false};
    explicit CommunityPopupPresenter(const CommunityBlueprint& links) : links(links) {}
    Task<> BindData() override;

private:
    const CommunityBlueprint& links;
};

} // namespace Game
