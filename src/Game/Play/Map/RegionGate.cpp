/*
 * Binds a bridge view to a gate entity and lets the unlock state decide what it shows and does.
 * AfterBind picks the resting animation; if the gate has been opened since, the next focus plays
 * the mending once. A tap then gives either a toast or the world map, both for the region after
 * the gate's own.
 */
#include "Game/Play/Map/RegionGate.h"

#include "Engine/Scene/EntityScene.h"
#include "Game/Play/Map/WorldMapScreen.h"
#include "Game/Rules/Toasts/ToastMessageService.h"
#include "Game/Rules/UserData/UserCommonManager.h"
#include "Kit/UIModule/ScreenManager.h"

namespace Game {

void RegionTransition::OnConstructed(ScreenManager& screens, UserCommonManager& common, ToastMessageService& toasts) {
    this->screens = &screens;
    this->common = &common;
    this->toasts = &toasts;
}

bool RegionTransition::BindEntityInternal(World& place, Entity gate) {
    const auto* tag = place.Find<RegionTransitGateTag>(gate);
    if (tag) region = tag->RegionID;
    return tag;
}

// For region 1 the key is "[Region1] TransitGate"; it has to match the unlocked point's id to the
// letter.
bool RegionTransition::IsOpen() const { return common->IsPointUnlock(Format("[Region{0}] TransitGate", region)); }

void RegionTransition::Show(std::string_view animation) {
    // Already true when "Mend" starts, so that focusing again doesn't restart it.
    isMended = animation != "Idle";
    deck->Animation().Set(0, animation, false);
    if (animation == "Mend") deck->Animation().Queue(0, "Mended", true);
}

void RegionTransition::OnEnterFocus() {
    if (IsOpen() && !isMended) Show("Mend");
    OnStayFocus();
    InteractHandler::OnEnterFocus();
}

void RegionTransition::OnStayFocus() {
    buttonView->UpdateButtonImage(IsOpen() && InteractCondition() ? "Sign/enter" : "Sign/wait");
}

void RegionTransition::OnInteract() {
    if (!InteractCondition()) return;
    // The gate in region 1 leads to "2", used both in the toast's key and as the world map's
    // model.
    const std::string next = std::to_string(region + 1);
    if (!IsOpen()) return toasts->ShowText(Format("toast_mes_region_closed_{0}", next));
    screens->OpenScreen<WorldMapScreenPresenter>(WorldMapScreenModel{next}).Forget();
}

void RegisterRegionGate() {
    RegisterComponents<RegionTransition>();
    // Supplies the tag without which BindEntityInternal refuses the entity.
    AddConverter<RegionTransitGateAuthoring>([](const RegionTransitGateAuthoring& gate, Conversion& to) {
        to.Add(RegionTransitGateTag{gate.RegionID}, AddressablePathComponent{"Region_Bridge"});
    });
}

} // namespace Game
