// Builds navigation meshes of regions on background threads.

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
                if (work.Region == region) due = std::max(due, work.Due); // meshes arrive in the order of their floors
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
                world.Add(work.Region, work.Mesh.get()); // rarely blocks: the thread usually finished long ago
            } catch (const std::exception& error) { Log::Error("[Navigation] {0}", error.what()); }
        }
    }

    double now = 0;
    std::vector<Work> works; // in the order they were started
};

void RegisterNavMeshes(SystemList& systems) { systems.Add<BuildMeshesSystem>(); }

} // namespace Engine
