#pragma once
// Collect animation: reward icons fly to their counters, which count up when the first icon arrives.
//
//     subscriptions += flights.RegisterAssetFlyingTarget("Currency", "gold", *this);      // an IAssetUIHolder
//
//     flights.MarkAssetUIHolderPrepare(won);             // before granting: freezes the counters
//     co_await flights.PlayRewardAnimation(won, popup.Owner());
//
// After MarkAssetUIHolderPrepare without an animation, call Release.

#include "Engine/Base/Ordered.h"
#include "Engine/Base/Subscription.h"
#include "Engine/UI/RectTransform.h"
#include "Foundation/ToolsCollection/Transactions.h"

namespace Kit {
class AudioManager;
class ScreenManager;
} // namespace Kit

namespace Game {

class AssetService;
class MiscParam;

// Target of the animation: a counter or a button.
struct IAssetUIHolder {
    virtual ~IAssetUIHolder() = default;
    virtual RectTransform* GetFlyTargetTransform() const = 0; // null while it is hidden
    virtual void OnAssetFlyingPrepare() = 0;                  // keeps its displayed value until the icons arrive
    virtual void OnAssetFlyingHittedTarget() = 0;             // counts up to the current value
    virtual void OnAssetFlyingComplete() = 0;                 // follows the value again
};

// Target button without a counter.
class ButtonAnimation final : public Component, public IAssetUIHolder {
public:
    REFLECT(ButtonAnimation)

    RectTransform* GetFlyTargetTransform() const override {
        return IsActiveAndEnabled() ? Owner().Get<RectTransform>() : nullptr;
    }
    void OnAssetFlyingPrepare() override {}
    void OnAssetFlyingHittedTarget() override {}
    void OnAssetFlyingComplete() override {}
};

class RewardVfxCollectServices {
public:
    RewardVfxCollectServices(ScreenManager& screens, AudioManager& audio, const AssetService& assets,
                             const MiscParam& params)
        : screens(screens), audio(audio), assets(assets), params(params) {}

    // An empty id registers the target for all assets of the type that have no target of their own. The latest
    // registration counts.
    [[nodiscard]] Subscription RegisterAssetFlyingTarget(std::string type, std::string id, IAssetUIHolder& holder);
    IAssetUIHolder* TryGetAssetFlyingTarget(const std::string& type, const std::string& id) const;

    void MarkAssetUIHolderPrepare(const AssetList& rewards) const;
    void Release(const AssetList& rewards) const;

    // Ends when all icons have arrived. Assets without a target don't fly.
    Task<> PlayRewardAnimation(AssetList rewards, Object& source);
    // Icons start at the object given for their asset id. Others don't fly, nor do those that the table excludes.
    Task<> PlayRewardAnimation(AssetList rewards, OrderedMap<std::string, Ref<Object>> sources);

private:
    Vector3 PlaceOf(const Object& source) const;
    Task<> SpawnAssetCloud(std::shared_ptr<Asset> asset, Vector3 from);
    Task<> Fly(Object& picture, Vector3 to, std::shared_ptr<bool> hasHit, IAssetUIHolder& holder);
    bool IsThere(const IAssetUIHolder& holder) const;
    void Tell(const Asset& asset, void (IAssetUIHolder::*news)()) const;

    ScreenManager& screens;
    AudioManager& audio;
    const AssetService& assets;
    const MiscParam& params;
    struct Target {
        std::string Type, Id;
        IAssetUIHolder* Holder;
    };
    std::shared_ptr<std::vector<Target>> targets = std::make_shared<std::vector<Target>>();
};

} // namespace Game
