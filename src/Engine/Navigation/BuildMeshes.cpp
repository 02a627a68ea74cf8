// Builds the ground of regions while the game goes on.

#include "Engine/Base/Log.h"
#include "Engine/Entities/System.h"
#include "Engine/Navigation/NavMesh.h"

#include <future>

namespace Engine {

namespace {

struct BuildMeshesSystem final : System {
    static constexpr auto Order = In<SimulationGroup>.First().After<BeginSimulation>().Before<FixedStepGroup>();

    struct Work {
        Entity Region;
        double Due;
        std::future<std::shared_ptr<NavMesh>> Mesh;
    };

    void OnUpdate() override {
        now += Time().UnscaledDelta;
        ForEach<Changed<RegionFloors>>([&](Entity region, const RegionFloors& floors) {
            auto build = [floors = floors.Floors] { return std::make_shared<NavMesh>(floors); };
            works.push_back({region, now + RegionFloors::BuildTime, std::async(std::launch::async, build)});
        });
        while (!works.empty() && works.front().Due <= now) {
            Work work = std::move(works.front());
            works.erase(works.begin());
            try {
                world.Add(work.Region, work.Mesh.get()); // waits in the rare case that it is not done
            } catch (const std::exception& error) { Log::Error("[Navigation] {0}", error.what()); }
        }
    }

    double now = 0;
    std::vector<Work> works; // in the order they began
};

} // namespace

void RegisterNavMeshes(SystemList& systems) { systems.Add<BuildMeshesSystem>(); }

} // namespace Engine
