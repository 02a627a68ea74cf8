/*
 * Fills the list of community links and handles taps on them. Each item shows its possible rewards
 * and whether the link was visited; a tap opens the page and, the first time, records the visit
 * and pays out.
 */
#include "Game/Screens/PlayerProfile/CommunityPopup.h"

#include "Engine/Services/Device.h"
#include "Game/Data/Constants/Locations.h"
#include "Game/Rules/Services/AssetService.h"
#include "Game/Rules/Services/IRewardService.h"
#include "Game/Rules/UserData/UserDataManager.h"

namespace Game {

void CommunityLinkItemPresenter::BindData(const CommunityLinkItemModel& model) {
    record = model.Record;
    View->icon->Sprite = record->IconAddressablePath;
    subscriptions += View->linkButton->OnClick.Subscribe([this] { OnClickLink(); });
    ShowRewards();
    ShowJoined();
}

void CommunityLinkItemPresenter::ShowJoined() {
    const bool isJoined = user.IsJoinedCommunity(record->Id);
    // A link without rewards never gets the checkmark, even after a visit.
    View->claimedFeatureRewardCheckmark->SetActive(isJoined && !record->Rewards.empty());
    View->linkButton->Interactable = !isJoined || !record->DisableButtonAfterOpenLink;
}

// Fits the container's width to the rewards.
void CommunityLinkItemPresenter::ShowRewards() {
    if (!View->featureRewardContainer) return;
    View->featureRewardContainer->Owner().SetActive(!record->Rewards.empty());
    if (record->Rewards.empty()) return;
    AssetList possible = assets.GetPossiblePayoutAssets(record->Rewards);
    const auto& row = *View->featureRewardAdapter;
    // Counted before the list is moved into the adapter below. With padding 10 + 10, two items of
    // 100, spacing 8 and bgPadding 30 the width is 20 + 200 + 8 + 30 = 258.
    const auto count = static_cast<float>(possible.size());
    View->featureRewardContainer->SetSize({row.Padding.x + row.Padding.z + count * row.ItemSize +
                                               std::max(count - 1, 0.f) * row.Spacing + View->bgPadding,
                                           View->featureRewardHeight});
    View->featureRewardAdapter->InitItemAdapter(std::move(possible));
}

void CommunityLinkItemPresenter::OnClickLink() {
    // Comes before the check for a visit, so a link can be opened again without a second reward.
    if (browser) browser->Open(record->LinkAddress);
    if (user.IsJoinedCommunity(record->Id)) return;
    TransactionResult present(StaticValue::Location::Community + record->Id,
                              transactions.GetPayoutAssets(record->Rewards));
    // Recorded before the claim, so that another tap ends at the check above.
    user.JoinCommunity(record->Id);
    IRewardService::Claim(rewards, transactions, std::move(present));
    ShowJoined();
}

Task<> CommunityPopupPresenter::BindData() {
    std::vector<CommunityLinkItemModel> models;
    // Points into the table, not at a copy.
    for (const auto& [id, link] : links) models.push_back({&link});
    View->linkListAdapter->InitItemAdapter(std::move(models));
    return {};
}

} // namespace Game
