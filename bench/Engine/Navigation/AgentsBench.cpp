// Navigation: the cost of twice as many agents on twice the ground.

#include "Engine/Base/Random.h"
#include "Engine/Entities/System.h"
#include "Engine/Entities/Transform.h"
#include "Engine/Navigation/Agents.h"
#include "Ratio.h"

using namespace Engine;

namespace {

// Agents walk to and fro between two places, around the pillars of a long hall.
struct Hall {
    // The hall is 100 wide and grows only in length: 90 for 1,000 agents and 180 for 2,000. The
    // density stays at one agent on 9 square metres, so the ratio isn't raised by crowding.
    explicit Hall(int count) : Length(count * 0.09f) {
        auto rectangle = [](float x, float z, float width, float length) {
            return std::vector<Vector3>{{x, 0, z}, {x, 0, z + length}, {x + width, 0, z + length}, {x + width, 0, z}};
        };
        Floor floor{rectangle(0, 0, 100, Length), {}};
        // Seven columns of pillars, at x = 8, 20 and so on to 80. The condition on z keeps more
        // than 2 metres free between the last row and the end wall.
        for (float x = 8; x < 90; x += 12) {
            for (float z = 8; z + 6 < Length; z += 12) floor.Holes.push_back(rectangle(x, z, 4, 4));
        }
        Place.Create(std::make_shared<NavMesh>(std::span(&floor, 1)));

        Random random(1);
        for (int i = 0; i < count; ++i) {
            // Starting at most at x = 69 keeps the goal, 30 further east, at 99 or less and so
            // inside the hall.
            Vector3 from{random.NextFloat(1, 69), 0, random.NextFloat(1, Length - 1)}, to = from + Vector3{30, 0, 0};
            Place.Create(LocalTransform{from}, Agent{}, AgentBody{}, AgentShape{}, AgentLocomotion{3}, AgentCollider{},
                         AgentSeparation{}, NavMeshPath{}, Errand{to, from});
        }
    }
    // An agent that has stopped is sent to `Next`, and the swap makes the place it came from the
    // following goal. Without the swap it would be sent again to where it already stands. The
    // goals are set before the world's update, which moves the agents.
    void Frame() {
        Place.ForEach([](AgentBody& body, Errand& errand) {
            if (!body.IsStopped) return;
            body.SetDestination(errand.Next);
            std::swap(errand.Next, errand.Other);
        });
        Place.Update(0.02f);
    }

    struct Errand {
        Vector3 Next, Other;
    };
    // Static, because it is called while the member `Place` is being initialised.
    static SystemList Systems() {
        SystemList systems;
        RegisterNavigation(systems);
        return systems;
    }
    World Place{"Bench", Systems()};
    const float Length;
};

RATIO("2,000 agents walking their paths, against 1,000", 2.2, [] {
    auto many = std::make_shared<Hall>(2000), half = std::make_shared<Hall>(1000);
    return Ratio{[=] { many->Frame(); }, [=] { half->Frame(); }};
});

} // namespace
