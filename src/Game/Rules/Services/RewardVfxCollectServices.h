#pragma once
// What the player has won flies to where he keeps it: small pictures spring out of the place where it was shown, and its
// counter goes up when the first one arrives.
//
//     subscriptions += flights.RegisterAssetFlyingTarget("Currency", "gold", *this);      // an IAssetUIHolder
//
//     flights.MarkAssetUIHolderPrepare(won);             // before it is paid: the counters wait
//     co_await flights.PlayRewardAnimation(won, popup.Owner());
//
// Whoever has prepared and then lets nothing fly calls Release.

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

// A counter, a button, a bag.
struct IAssetUIHolder {
    virtual ~IAssetUIHolder() = default;
    virtual RectTransform* GetFlyTargetTransform() const = 0; // none while it cannot be seen
    virtual void OnAssetFlyingPrepare() = 0;                  // shows what it shows now, whatever is paid
    virtual void OnAssetFlyingHittedTarget() = 0;             // counts to what there is
    virtual void OnAssetFlyingComplete() = 0;                 // follows again
};

// A button that things can fly to, and that shows no number of them.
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

    // An empty id stands for all of that type that have no place of their own. The newest one holds.
    [[nodiscard]] Subscription RegisterAssetFlyingTarget(std::string type, std::string id, IAssetUIHolder& holder);
    IAssetUIHolder* TryGetAssetFlyingTarget(const std::string& type, const std::string& id) const;

    void MarkAssetUIHolderPrepare(const AssetList& rewards) const;
    void Release(const AssetList& rewards) const;

    // Done when all have arrived. Without a place to go to, an asset does not fly.
    Task<> PlayRewardAnimation(AssetList rewards, Object& source);
    // Each from its own place; those without one, and those that the table keeps quiet, stay.
    Task<> PlayRewardAnimation(AssetList rewards, OrderedMap<std::string, Ref<Object>> sources);

private:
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
