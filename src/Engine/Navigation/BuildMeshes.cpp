// Builds the ground of regions while the game goes on.

#include "Engine/Base/Log.h"
#include "Engine/Entities/System.h"
#include "Engine/Navigation/NavMesh.h"

#include <future>

namespace Engine {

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
            double due = now + floors.BuildTime();
            for (const Work& work : works) {
                if (work.Region == region) due = std::max(due, work.Due); // older floors do not come in last
            }
            auto build = [floors] { return std::make_shared<NavMesh>(floors.Floors, floors.Holes); };
            works.push_back({region, due, std::async(std::launch::async, build)});
        });
        for (size_t i = 0; i < works.size();) {
            if (works[i].Due > now) {
                ++i;
                continue;
            }
            Work work = std::move(works[i]);
            works.erase(works.begin() + i);
            try {
                world.Add(work.Region, work.Mesh.get()); // waits in the rare case that it is not done
            } catch (const std::exception& error) { Log::Error("[Navigation] {0}", error.what()); }
        }
    }

    double now = 0;
    std::vector<Work> works; // in the order they began
};

void RegisterNavMeshes(SystemList& systems) { systems.Add<BuildMeshesSystem>(); }

} // namespace Engine
