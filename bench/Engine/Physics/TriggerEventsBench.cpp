// Trigger detection: the cost of twice as many colliders at the same density.

#include "Engine/Base/Random.h"
#include "Engine/Entities/System.h"
#include "Engine/Entities/Transform.h"
#include "Engine/Physics/Physics.h"
#include "Ratio.h"

using namespace Engine;

namespace {

// Colliders that drift eastwards across a square and re-enter in the west. Each touches one or two others.
struct Drifting {
    explicit Drifting(int count) : Side(3 * std::sqrt(static_cast<float>(count))) {
        Random random(1);
        for (int i = 0; i < count; ++i) {
            auto shape = i % 2 ? PhysicsCollider::Box({}, {2, 2, 2}) : PhysicsCollider::Sphere({}, 1);
            Field.Create(LocalTransform{{random.NextFloat(0, Side), 0, random.NextFloat(0, Side)}}, PhysicsBody{},
                         shape.With(CollisionResponse::RaiseTriggerEvents), Buffer<StatefulTriggerEvent>(),
                         OnStatefulTriggerTag{});
        }
    }
    void Frame() {
        Field.ForEach([&](LocalTransform& transform, const PhysicsBody&) {
            transform.Position.x += 0.02f + transform.Position.z * 0.001f;
            if (transform.Position.x > Side) transform.Position.x -= Side;
        });
        Field.Update(0.02f);
    }

    static SystemList Systems() {
        SystemList systems;
        RegisterPhysics(systems);
        return systems;
    }
    World Field{"Bench", Systems()};
    const float Side;
};

RATIO("Trigger events among 4,000 moving shapes, against 2,000", 2.4, [] {
    auto many = std::make_shared<Drifting>(4000), half = std::make_shared<Drifting>(2000);
    return Ratio{[=] { many->Frame(); }, [=] { half->Frame(); }};
});

} // namespace
