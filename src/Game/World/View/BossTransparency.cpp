// Bosses are large: one that covers the hero becomes translucent.

#include "Engine/Entities/Transform.h"
#include "Foundation/EntityCore/ViewLink.h"
#include "Foundation/REDIzar/ViewSystems/FightEffects.h"
#include "Game/World/CommonSystems/Components.h"
#include "Game/World/View/VisualController.h"
#include "Game/World/WorldController/Groups.h"

namespace Game {

namespace {

struct BossTransparencySystem final : System {
    static constexpr auto Order = In<WayfarPresentGroup>;
    static constexpr float Translucent = 0.35f, FadeTime = 0.25f;

    void OnUpdate() override {
        const auto* hero = world.Find<WorldTransform>(world.SingleOrNone<With<CharacterTag>>());
        if (!hero) return;
        ForEach<With<BossTag>, Without<DeathTag>>(
            [&](const ViewLink<VisualController>& view, const WorldTransform& at) {
                if (!view.Value || !view.Value->skeletonAnimation) return;
                const float wanted =
                    Covers(*view.Value->skeletonAnimation, hero->Position() - at.Position()) ? Translucent : 1;
                const float step = Time().Delta / FadeTime, now = view.Value->Opacity();
                view.Value->SetOpacity(now + std::clamp(wanted - now, -step, step));
            });
    }

private:
    // The camera looks down by 45 degrees, so a figure covers as much ground behind it as it is high.
    static bool Covers(SkeletonView& figure, Vector3 hero) {
        constexpr float heroHeight = 1.5f;
        const float halfWidth = figure.Data().Body.width / 2 * std::abs(figure.Scale.x);
        return hero.z > 0 && hero.z + heroHeight / 2 < HeightOf(figure) && std::abs(hero.x) < halfWidth;
    }
};

} // namespace

void RegisterBossTransparency(SystemList& systems) { systems.Add<BossTransparencySystem>(); }

} // namespace Game
