// Lamp of a locked zone: shows the price, takes the payment and unlocks the zone.

#include "Engine/Animation/SkeletonView.h"
#include "Engine/Base/Log.h"
#include "Engine/Render/Lamp.h"
#include "Foundation/REDIzar/ViewSystems/FightEffects.h"
#include "Game/Data/Blueprints/Places.h"
#include "Game/Data/Constants/LocalizeKeys.h"
#include "Game/Data/Constants/Locations.h"
#include "Game/Play/Map/ZoneLocks.h"
#include "Game/Rules/Services/AssetService.h"
#include "Game/Rules/Services/IAssetInfo.h"
#include "Game/Rules/Services/PayServices.h"
#include "Game/Rules/Services/Signals.h"
#include "Game/Rules/Toasts/ToastMessageService.h"
#include "Kit/SoundManager/AudioManager.h"

namespace Game {

void UnlockPoint::OnConstructed(PayServices& pay, UserCommonManager& common, WalletManager& wallet,
                                ToastMessageService& toasts, const AssetService& assets, const RegionBlueprint& regions,
                                IAssetInfo& info, SignalBus& signals) {
    this->pay = &pay;
    this->common = &common;
    this->wallet = &wallet;
    this->toasts = &toasts;
    this->assets = &assets;
    this->regions = &regions;
    this->info = &info;
    this->signals = &signals;
}

bool UnlockPoint::BindEntityInternal(World& world, Entity entity) {
    const auto* found = world.Find<UnlockZonePointComponent>(entity);
    // Copied, so the later methods don't need the entity.
    if (found) point = *found;
    return found;
}

// Runs again when the view is recycled for another lamp. Clearing isPaying then also tells an
// Unlock still waiting for its payment that this view no longer shows its lamp.
void UnlockPoint::AfterBind() {
    isPaying = false;
    Owner().Get<SkeletonView>()->Animation().Set(0, IsOpen() ? "Lit" : "Unlit", true);
    // Fallback price, kept if the blueprint has no row for the zone.
    costs = {{"gold", 100, "Currency"}};
    const RegionRecord* region = regions->TryGetValue(point.RegionId.ToString());
    // With no region there is no map to take an iterator from, so an empty one of the same type
    // stands in. The test of region below comes first, so it is never compared.
    auto row = region ? region->ZoneRecords.find(point.ZoneId.ToString()) : decltype(region->ZoneRecords.end())();
    if (region && row != region->ZoneRecords.end())
        costs = row->second.CostRecords;
    else
        Log::Error("No record found for chunk id: {0} in ZoneBlueprint", point.ZoneId);
    if (costs.empty()) return;
    // Drops the subscriptions of the previous binding, which would refresh the sign as well.
    subscriptions.Clear();
    for (const CostRecord& cost : costs) {
        if (cost.PaymentType != AssetDefaultType::Currency) continue;
        // A currency the player has never held gets an entry of 0, so that there is something to
        // subscribe to.
        if (!wallet->HasCurrency(cost.CostAssetId)) wallet->Add(cost.CostAssetId, 0);
        subscriptions += wallet->Get(cost.CostAssetId)->Subscribe([this](const Currency&) { ShowCost(); });
    }
}

bool UnlockPoint::IsOpen() const { return common->IsZoneUnlock(point.ZoneId.ToString(), point.RegionId.ToString()); }
bool UnlockPoint::IsEnough() const { return pay->VerifyCosts(costs); }

// The sign has room for one large cost: the first that the player can't pay.
const CostRecord& UnlockPoint::ShownCost() const {
    // Each cost is checked alone: with 100 gold at hand but 5 wood missing, the sign shows the
    // wood. The list must not be empty, as front() needs an element.
    auto lacking = std::ranges::find_if(costs, [this](const CostRecord& cost) { return !pay->VerifyCosts({cost}); });
    return lacking == costs.end() ? costs.front() : *lacking;
}

void UnlockPoint::ShowCost() {
    if (costs.empty()) return;
    const CostRecord& cost = ShownCost();
    icon->Sprite = assets->GetIconPath(cost.CostAssetId, cost.PaymentType);
    std::string price = Format("{0}", cost.CostAmount);
    const bool isEnough = IsEnough();
    for (const CostRecord& other : costs) { // nothing is taken that the sign doesn't tell
        // Once all is affordable, the other costs follow as sprite and amount. Comparing addresses
        // works because ShownCost returns a reference into this same list.
        if (isEnough && &other != &cost)
            price += Format(" <sprite name=\"{0}\">{1}", other.CostAssetId, other.CostAmount);
    }
    buttonView->UpdateText(price);
    buttonView->state->Color = isEnough ? Color{1, 1, 1, 1} : Color{1, 0.54f, 0.48f, 1};
}

void UnlockPoint::OnEnterFocus() {
    // Only currencies trigger a refresh by subscription, so other assets are brought up to date
    // here.
    ShowCost();
    InteractHandler::OnEnterFocus();
}

void UnlockPoint::OnInteract() {
    // Keeps a second tap from paying twice while the first payment is still running.
    if (isPaying || IsOpen()) return;
    if (!IsEnough()) {
        const CostRecord& cost = ShownCost();
        info->ShowInfo({cost.CostAssetId, cost.CostAmount, cost.PaymentType});
        return pay->TellMissing(costs);
    }
    if (IsEnemyAround) return toasts->ShowText(Texts::ToastMesEnemiesAround);
    Unlock().Forget();
}

Task<> UnlockPoint::Unlock() {
    // Set before the first suspension, so that OnInteract refuses taps from now on.
    isPaying = true;
    OnExitFocus();
    // The payment may take several frames. Then the zone is unlocked, even if this view was recycled for another lamp.
    const Ref<UnlockPoint> self = this;
    // Everything needed to unlock is taken into locals before the wait, since the members may
    // afterwards belong to another lamp or be gone.
    UserCommonManager& owned = *common;
    const std::string zone = point.ZoneId.ToString(), region = point.RegionId.ToString(),
                      mapPoint = point.MapPointId.ToString();
    try {
        // A failed payment throws, and the method ends without unlocking anything.
        co_await pay->MakePayments(costs, StaticValue::Location::UnlockZonePoint);
    } catch (const std::exception&) { // the player was told why
        if (self) isPaying = false;
        co_return;
    }
    // An empty id means that the lamp has no travel point, so nothing is unlocked or announced for
    // it.
    const bool isDiscovered = !mapPoint.empty() && owned.TryUnlockPoint(mapPoint); // saved together with the zone
    owned.UnlockZone(zone, region);
    // From here on members are used, so the view must still exist.
    if (!self) co_return;
    if (isDiscovered) toasts->ShowText(Texts::ToastMesUnlockTeleport);
    // False if AfterBind has rebound the view meanwhile; the new lamp must not play this one's
    // lighting.
    if (isPaying) {
        SkeletonAnimation& lamp = Owner().Get<SkeletonView>()->Animation();
        lamp.Set(0, "Lighting", false);
        lamp.Queue(0, "Lit", true);
        // The flame waits for the animation's "match" event, so effect and sound fall on the right
        // moment of "Lighting".
        flame = lamp.Happened.Subscribe([this](TrackEntry&, const std::string& what) {
            if (what == "match") ShowFlame();
        });
    }
    // Sends the saved ids, because point may already describe another lamp.
    signals->Fire(UnlockZoneSignal{zone, region});
}

void UnlockPoint::ShowFlame() const {
    const Lamp& lamp = *Owner().Get<Lamp>();
    // The offsets come from the Lamp component, so the effect sits at its light and not at the
    // object's origin.
    ShowEffect("Fx_Lamp", Owner().Position() + Vector3{lamp.Aside, lamp.Height * Upright, 0}, 2.5f);
    if (AudioManager* audio = AudioManager::Instance()) audio->PlaySound("lamp_lit");
}

} // namespace Game
