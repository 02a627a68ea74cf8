#pragma once
// View of a dungeon portal. It stays closed while enemies are left in its room.

#include "Engine/Animation/SkeletonView.h"
#include "Engine/UI/Text.h"
#include "Foundation/EntityCore/EntityViews.h"

namespace Game {

class PortalViewMono final : public Component, public IEntityViewMono {
public:
    Ref<Text> txtInfo;
    Ref<SkeletonView> skeletonAnimation;
    REFLECT(PortalViewMono, txtInfo, skeletonAnimation)

    void SetData(bool isThere);
    void SetOnToOff() { Play("on_to_off", "off"); }
    void SetOffToOn() { Play("off_to_on", "on"); }
    void BindEntity(World& world, Entity entity) override { LinkView(world, entity, *this); }

private:
    void Play(std::string_view change, std::string_view rest);
};

} // namespace Game
