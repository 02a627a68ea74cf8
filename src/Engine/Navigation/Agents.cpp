// Agent movement: path following and avoidance of other agents.
//
// Requirements: an agent arrives wherever there is a path, also in a crowd and with long frames. Others push it
// sideways, never back, and the rest of a step after a corner is used for the next leg. Paths are only replanned if the
// destination has moved by more than a small share of the remaining distance, which keeps long chases cheap. Distances
// are measured on the ground, without height.

#include "Engine/Navigation/Agents.h"

#include "Engine/Entities/System.h"
#include "Engine/Entities/Transform.h"
#include "Engine/Navigation/AgentIndex.h"
#include "Engine/Navigation/Ground.h"

namespace Engine {

namespace {

constexpr float CornerRadius = 0.25f; // passing a corner at this distance counts as reaching it
// Share of the remaining distance: with 50 units left, the destination may move 1 unit before Plan
// looks for a new path.
constexpr float PlanTolerance = 0.02f;

Vector3 Flat(Vector3 v) { return {v.x, 0, v.z}; }
float FlatDistance(Vector3 a, Vector3 b) { return Length(Flat(a - b)); }
// Takes the length the caller has already computed. A zero length gives the zero vector instead of
// a division by zero.
Vector3 Unit(Vector3 v, float length) { return length > 0 ? v / length : Vector3(); }

// The list is built on first use, so it is also ready for callers that run during static
// initialisation.
std::vector<AgentType>& Types() {
    static std::vector<AgentType> types{{0, "Default"}};
    return types;
}

} // namespace

// Each update first lets the agents walk, or rest while an AgentsStandStill exists, then stops
// those that can't walk, and last rebuilds the index. Walking therefore reads the index of the
// previous update: all agents avoid the same snapshot of the others, whatever order they are moved
// in.
struct MoveAgentsSystem final : System {
    static constexpr auto Order = In<SimulationGroup>.First().After<BeginSimulation>().Before<FixedStepGroup>();

    void OnCreate() override { PlaceIndex(); }

    void OnUpdate() override {
        // The entity that holds the index may have been destroyed with others; a new index is
        // empty until the Rebuild below, so nobody is pushed in this update.
        if (!world.Exists(place)) PlaceIndex();
        if (world.Any<With<AgentsStandStill>>()) {
            ForEach([&](Entity who, const AgentBody& body) {
                if (!body.IsStopped && body.Force != Vector3()) world.Edit<AgentBody>(who).Rest();
            });
        } else if (Time().Delta > 0) {
            Navigation ground(world);
            ForEach([&](Entity who, const AgentBody& body, const AgentLocomotion& locomotion, const LocalTransform&) {
                if (!body.IsStopped) Walk(ground, who, locomotion);
            });
        }
        // Agents without locomotion count as arrived.
        ForEach<Without<AgentLocomotion>>([&](Entity who, const AgentBody& body) {
            if (!body.IsStopped) world.Edit<AgentBody>(who).Stop();
        });

        agents.clear();
        ForEach([&](Entity who, const Agent& agent, const LocalTransform& transform, const Parent* parent) {
            // The transform of a child is relative to its parent, but the index compares positions
            // in the world.
            Vector3 position = parent ? ComputeWorldPosition(world, who) : transform.Position;
            agents.push_back({who, position, ShapeRadius(who), agent.Layers});
        });
        // Runs even if nobody walked, since agents may have been created, destroyed or moved by
        // other code.
        index->Rebuild(agents);
    }

    void PlaceIndex() {
        index = std::make_shared<AgentIndex>(world);
        place = world.Create(index);
    }

    // One step of one agent: plan if needed, steer towards the next corner, move, then store what
    // the next update compares with. Without a NavMeshPath the destination is the only corner and
    // the agent moves there in a straight line. An agent without a path to its destination counts
    // as arrived.
    void Walk(const Navigation& ground, Entity who, const AgentLocomotion& locomotion) {
        const float delta = Time().Delta;
        AgentBody& body = world.Edit<AgentBody>(who);
        LocalTransform& transform = world.Edit<LocalTransform>(who);
        NavMeshPath* path = world.TryEdit<NavMeshPath>(who);
        if (path && !Plan(ground, *path, transform.Position, body)) return Arrive(body);

        std::span<const Vector3> corners(&body.Destination, 1);
        if (path) corners = std::span<const Vector3>(path->Corners).subspan(path->NextCorner);
        // Rest covers the legs after the next corner, so only the way to that corner is measured
        // here. Reading corners[0] relies on a found path having at least one corner.
        float remaining = FlatDistance(transform.Position, corners[0]) + (path ? path->Rest : 0);
        if (remaining <= locomotion.StoppingDistance) return Arrive(body);

        // The velocity of an agent that starts now was only its viewing direction, and other code may have written any
        // value.
        const float fast = Length(body.Velocity), speedLimit = std::max(0.f, locomotion.Speed);
        if (body.Force == Vector3()) {
            body.Velocity = {};
        } else if (fast > speedLimit) {
            body.Velocity *= speedLimit / fast;
        }

        Vector3 ahead = Flat(corners[0] - transform.Position);
        ahead = Unit(ahead, Length(ahead));
        const Vector3 right{ahead.z, 0, -ahead.x};
        // The push fades over the last unit, so a crowd can't keep the agent circling its
        // destination. As Crowd stays within -1 and 1, the strongest push turns the force by 45
        // degrees, and it still points ahead.
        body.Force = ahead + right * (Crowd(who, transform.Position, right) * std::min(1.f, remaining));
        body.Force = body.Force / std::max(1.f, Length(body.Force));
        // Braking starts where remaining * Acceleration falls below the limit: with a speed of 4
        // and an acceleration of 8, that is half a unit before the end.
        const float speed =
            locomotion.AutoBraking ? std::min(speedLimit, remaining * locomotion.Acceleration) : speedLimit;
        // Closes a share of the gap to the wanted velocity: 40% with an acceleration of 8 and a
        // delta of 0.05. The clamp keeps long frames from overshooting it.
        body.Velocity += (body.Force * speed - body.Velocity) * Clamp01(locomotion.Acceleration * delta);

        const bool arrived = Step(ground, path, corners, transform.Position, body, locomotion.StoppingDistance);
        if (path) {
            // Step has shortened the span from the front, so 2 of 5 corners left means that corner
            // 3 is next. This also updates Rest, which RemainingDistance needs below.
            SetNextCorner(*path, path->Corners.size() - corners.size());
            path->Left = transform.Position;
        }
        Turn(transform, body.Velocity, locomotion.AngularSpeed * delta);
        body.RemainingDistance = FlatDistance(transform.Position, corners[0]) + (path ? path->Rest : 0);
        if (arrived || body.RemainingDistance <= locomotion.StoppingDistance) Arrive(body);
    }

    static void Arrive(AgentBody& body) {
        body.Stop();
        body.RemainingDistance = 0;
    }

    // Finds a path; false if there is none.
    static bool Plan(const Navigation& ground, NavMeshPath& path, Vector3 position, const AgentBody& body) {
        // An agent is carried if its position has changed since Walk stored it in Left. It is then
        // located again, but gets a new path only with AutoRepath.
        const bool lost = !ground.Knows(path.Location), carried = position != path.Left;
        if (lost || carried) path.Location = ground.Locate(position, path.MappingExtent);
        // Arrive sets the distance to 0, so after an arrival any change of the destination leads
        // to a new path.
        const float tolerance = body.RemainingDistance * PlanTolerance;
        const bool newEnd = DistanceSquared(path.End, body.Destination) > tolerance * tolerance;
        if (path.Status == PathStatus::None || lost || newEnd || (carried && path.AutoRepath)) {
            path.Status = ground.FindPath(path.Location, body.Destination, path.MappingExtent, path.Corners);
            path.End = body.Destination;
            // No valid index, so that SetNextCorner doesn't return early and computes Rest for the
            // new corners, even if the old path was at corner 0, too.
            path.NextCorner = ~0u;
            SetNextCorner(path, 0);
        }
        return path.Status != PathStatus::None;
    }

    // Rest is only summed up again when the corner changes. It is 0 at the last corner.
    static void SetNextCorner(NavMeshPath& path, size_t next) {
        if (path.NextCorner == next) return;
        path.NextCorner = static_cast<uint32_t>(next);
        path.Rest = 0;
        for (size_t i = next + 1; i < path.Corners.size(); ++i)
            path.Rest += FlatDistance(path.Corners[i - 1], path.Corners[i]);
    }

    // How strongly other agents push it to the right, from -1 to 1.
    float Crowd(Entity who, Vector3 position, Vector3 right) const {
        const auto* collider = world.Find<AgentCollider>(who);
        const auto* separation = world.Find<AgentSeparation>(who);
        const float radius = collider ? ShapeRadius(who) : 0;
        const float distance = separation && separation->Weight > 0 ? separation->Radius : 0;
        // The farthest distance at which either effect can act. The other's radius isn't known
        // yet, so the largest one in the index stands in for it.
        const float range = std::max(radius > 0 ? radius + index->LargestRadius() : 0, distance);
        if (range <= 0) return 0;

        float push = 0;
        index->Visit(position, range, AllLayers, [&](const AgentIndex::Entry& other) {
            if (other.Who == who) return;
            const Vector3 apart = Flat(position - other.Position);
            if (LengthSquared(apart) >= range * range) return;
            const float gap = Length(apart);
            float strength = 0;
            // A radius above 0 implies that there is a collider, and a distance above 0 a
            // separation, so neither pointer is null where it is used. Two radii of 0.5 at a gap
            // of 0.25 give a strength of 0.75.
            if (radius > 0 && other.Radius > 0 && (other.Layers & collider->Layers)) {
                strength += std::max(0.f, 1 - gap / (radius + other.Radius));
            }
            if (distance > 0 && (other.Layers & separation->Layers)) {
                strength += separation->Weight * std::max(0.f, 1 - gap / distance);
            }
            // Pushes away from the side the other is on. Two agents on the same spot with the same
            // heading would get equal pushes, so the order of the entities sends one right and the
            // other left.
            const float side = Dot(apart, right);
            push += side > 0 || (side == 0 && who < other.Who) ? strength : -strength;
        });
        return std::clamp(push, -1.f, 1.f);
    }

    // Moves along the path as far as the velocity allows, around any number of corners. True at the end of the path.
    bool Step(const Navigation& ground, NavMeshPath* path, std::span<const Vector3>& corners, Vector3& position,
              AgentBody& body, float near) {
        // On a path, Slide decides how far the agent gets, and the position follows the location
        // reached. If it fails, both stay as they were.
        auto go = [&](Vector3 to) {
            if (!path) {
                position = to;
            } else if (NavLocation reached = ground.Slide(path->Location, to)) {
                path->Location = reached;
                position = reached.Position;
            }
        };
        const float speed = Length(body.Velocity);
        Vector3 direction = Unit(body.Velocity, speed);
        for (float step = speed * Time().Delta; step > 0;) {
            const bool last = corners.size() == 1;
            const Vector3 gap = Flat(corners[0] - position);
            const float along = Dot(gap, direction), radius = last ? near : CornerRadius;
            // The corner isn't passed in this step if it lies behind, too far ahead or too far to
            // the side. By Pythagoras, a gap of 3 ahead and 0.2 aside leaves 0.04, within the
            // 0.0625 of CornerRadius.
            if (along < 0 || along > step || LengthSquared(gap) - along * along > radius * radius) {
                Vector3 to = position + direction * step;
                // Height changes in proportion to the ground covered. The gap can't be 0 here, as
                // such a corner would have counted as reached.
                if (!path) to.y = Lerp(position.y, corners[0].y, std::min(1.f, step / Length(gap)));
                go(to);
                // More than half of the step was lost, so the next update plans again.
                if (path && path->AutoRepath && FlatDistance(position, to) > step / 2)
                    path->Status = PathStatus::None; // stuck
                return false;
            }
            go(corners[0]);
            if (last) return true;
            // The rest of the step goes on from the corner at the same speed. The last corner has
            // returned above, so the span never becomes empty, and a corner equal to the one
            // before is passed at no cost.
            step -= along;
            corners = corners.subspan(1);
            direction = Flat(corners[0] - position);
            direction = Unit(direction, Length(direction));
            body.Velocity = direction * speed;
        }
        return false;
    }

    static void Turn(LocalTransform& transform, Vector3 velocity, float share) {
        // Turns by a share of the remaining angle, not by a fixed angle. Below a speed of 0.001
        // the agent keeps its rotation, as the direction means little.
        if (share > 0 && LengthSquared(velocity) > 1e-6f) {
            transform.Rotation = Slerp(transform.Rotation, Quaternion::LookRotation(Flat(velocity)), Clamp01(share));
        }
    }

    float ShapeRadius(Entity who) const { return world.IsOn<AgentShape>(who) ? world.Get<AgentShape>(who).Radius : 0; }

    std::shared_ptr<AgentIndex> index;
    Entity place; // holds the AgentIndex component
    std::vector<AgentIndex::Entry> agents;
};

void AgentIndex::Rebuild(std::span<const Entry> agents) {
    // At least one bucket per agent: 5 agents give a side of 4 and 16 buckets. BucketOf masks with
    // side - 1, which needs a power of two.
    for (side = 1; size_t(side) * side < agents.size();) side *= 2;
    const size_t buckets = size_t(side) * side;
    begins.assign(buckets + 1, 0);
    entries.resize(agents.size());
    cells.resize(agents.size());
    largestRadius = 0;
    // Reversed bounds, which any agent replaces. Without agents they stay so, and Visit finds no
    // cells to go through.
    first = {std::numeric_limits<int32_t>::max(), std::numeric_limits<int32_t>::max()};
    last = {std::numeric_limits<int32_t>::min(), std::numeric_limits<int32_t>::min()};
    auto cellOf = [](const Entry& agent) { return Cell{CellOf(agent.Position.x), CellOf(agent.Position.z)}; };
    for (const Entry& agent : agents) {
        const Cell cell = cellOf(agent);
        ++begins[BucketOf(cell)];
        first = {std::min(first.x, cell.x), std::min(first.z, cell.z)};
        last = {std::max(last.x, cell.x), std::max(last.z, cell.z)};
        largestRadius = std::max(largestRadius, agent.Radius);
    }
    // Turns counts into ends: 2, 0, 1 become 2, 2, 3. The extra last entry remains the end of the
    // last bucket, which Visit reads.
    for (size_t i = 0; i < buckets; ++i) begins[i + 1] += begins[i];
    // Counting sort, filled from the back, which turns the end of each bucket into its begin.
    for (size_t i = agents.size(); i-- > 0;) {
        const Cell cell = cellOf(agents[i]);
        const uint32_t at = --begins[BucketOf(cell)];
        entries[at] = agents[i];
        cells[at] = cell;
    }
}

const std::vector<AgentType>& AgentTypes() { return Types(); }
// Elements obtained through AgentTypes() before this call are no longer valid after it.
void SetAgentTypes(std::vector<AgentType> types) { Types() = std::move(types); }
// The first match wins. An unknown name gives 0, which is also the id of the initial "Default"
// type.
int32_t AgentTypeId(std::string_view name) {
    for (const AgentType& type : Types()) {
        if (type.Name == name) return type.Id;
    }
    return 0;
}

void RegisterNavigation(SystemList& systems) {
    RegisterGround(systems);
    RegisterNavMeshes(systems); // registered first: new meshes are available before agents move
    systems.Add<MoveAgentsSystem>();
}

} // namespace Engine
