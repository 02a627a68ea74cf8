/*
 * Turns authored floors and holes into one RegionFloors per scene. Converters parse the outlines
 * into a GroundPiece in the object's local space. On every update CollectGroundSystem sorts the
 * pieces by scene and, where something changed, places their corners in world space and writes the
 * joined floors to the scene's ground entity. BuildMeshesSystem reacts to that write, so it has to
 * run afterwards.
 */
#include "Engine/Navigation/Ground.h"

#include "Engine/Entities/System.h"
#include "Engine/Scene/Values.h"

namespace Engine {

namespace {

std::vector<Vector3> ReadOutline(Vector2 size, std::string_view text) {
    if (text.empty()) {
        const float x = size.x / 2, z = size.y / 2;
        return {{-x, 0, -z}, {-x, 0, z}, {x, 0, z}, {x, 0, -z}};
    }
    std::vector<Vector3> outline;
    while (!text.empty()) {
        std::string_view corner = text.substr(0, text.find(' '));
        // The last corner has no space after it, so the length is capped: removing more than is
        // left would be undefined. Repeated spaces give empty corners, which are skipped.
        text.remove_prefix(std::min(corner.size() + 1, text.size()));
        if (corner.empty()) continue;
        Vector2 at;
        if (!ReadValue(corner, at)) throw Error("an outline has a corner \"{0}\"; it needs x,z", corner);
        outline.push_back({at.x, 0, at.y});
    }
    if (outline.size() < 3) throw Error("an outline needs at least three corners");
    return outline;
}

std::vector<Vector3> Placed(const Matrix4& place, const std::vector<Vector3>& outline) {
    std::vector<Vector3> placed;
    for (Vector3 corner : outline) placed.push_back(place.Point(corner));
    return placed;
}

// An object may be both a floor and a hole.
GroundPiece& PieceOf(Conversion& to) {
    if (!to.Into.Has<GroundPiece>(to.Self)) to.Add(GroundPiece{});
    return to.Into.Edit<GroundPiece>(to.Self);
}

// Joins the ground pieces of each scene after one was added, changed or removed.
struct CollectGroundSystem final : System {
    static constexpr auto Order = In<SimulationGroup>.First().After<BeginSimulation>().Before<BuildMeshesSystem>();

    // Kept between updates. Before holds the pieces of the previous update, in the order in which
    // ForEach visited them.
    struct Region {
        SceneId Scene;
        Entity Ground;
        std::vector<Entity> Pieces, Before;
        bool Changed = false;
    };

    void OnUpdate() override {
        for (Region& region : regions) {
            std::swap(region.Pieces, region.Before);
            region.Pieces.clear();
        }
        ForEach([&](Entity who, const GroundPiece&, const SceneSection* section) {
            RegionOf(section ? section->Scene : SceneId()).Pieces.push_back(who);
        });
        ForEach<Changed<GroundPiece>>([&](const GroundPiece&, const SceneSection* section) {
            RegionOf(section ? section->Scene : SceneId()).Changed = true;
        });
        for (Region& region : regions) {
            // The exchange comes first, so the flag is reset even if the lists differ. Comparing
            // the lists finds removed pieces, which the Changed query no longer visits.
            if (std::exchange(region.Changed, false) || region.Pieces != region.Before) Join(region);
        }
        // Must follow the joins: Join has to see an empty region once to destroy its ground
        // entity.
        std::erase_if(regions, [](const Region& region) { return region.Pieces.empty(); });
    }

    // Use the returned reference at once; the next call may grow the vector and move the regions.
    Region& RegionOf(SceneId scene) {
        for (Region& region : regions) {
            if (region.Scene == scene) return region;
        }
        return regions.emplace_back(Region{scene, NoEntity, {}, {}});
    }

    void Join(Region& region) {
        if (region.Pieces.empty()) return world.Destroy(region.Ground);
        RegionFloors joined;
        for (Entity piece : region.Pieces) {
            const GroundPiece& parts = world.Get<GroundPiece>(piece);
            // Read only while joining, so moving an entity does not by itself update the floors.
            const Matrix4 place = ComputeWorldMatrix(world, piece);
            for (const Floor& part : parts.Floors) {
                Floor& floor = joined.Floors.emplace_back(Floor{Placed(place, part.Outline), {}});
                for (const auto& hole : part.Holes) floor.Holes.push_back(Placed(place, hole));
            }
            for (const auto& hole : parts.Holes) joined.Holes.push_back(Placed(place, hole));
        }
        if (!world.Exists(region.Ground)) region.Ground = world.Create(SceneGround{region.Scene});
        world.Add(region.Ground, std::move(joined));
    }

    std::vector<Region> regions;
};

} // namespace

void RegisterGround(SystemList& systems) {
    // Registers the converters once per process, while the system is added to each list passed in.
    static const bool once = [] {
        AddConverter<FloorAuthoring>([](const FloorAuthoring& floor, Conversion& to) {
            GroundPiece& piece = PieceOf(to);
            piece.Floors.push_back({ReadOutline(floor.Size, floor.Outline), {}});
        });
        AddConverter<FloorHoleAuthoring>([](const FloorHoleAuthoring& hole, Conversion& to) {
            PieceOf(to).Holes.push_back(ReadOutline(hole.Size, hole.Outline));
        });
        return true;
    }();
    (void)once;
    systems.Add<CollectGroundSystem>();
}

} // namespace Engine
