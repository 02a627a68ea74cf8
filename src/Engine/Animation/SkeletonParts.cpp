// Groups the shapes of a figure into parts, so that few sprites are drawn.
#include "Engine/Animation/Skeleton.h"
#include "Engine/Base/Outline.h"

namespace Engine {

namespace {

// Transforms of all bones in the rest pose.
std::vector<Placement> PlacesOfBones(const SkeletonData& data) {
    // Works in one pass, so a parent has to stand before its children in Bones: places holds just
    // the bones handled so far.
    std::vector<Placement> places;
    for (const SkeletonData::Bone& bone : data.Bones) {
        const Placement own = bone.SetUp.Place();
        places.push_back(bone.Parent < 0 ? own : places[static_cast<size_t>(bone.Parent)] * own);
    }
    return places;
}

// The bone that carries a part, and the transform of another bone relative to it.
struct Carrier {
    // Index of the bone itself, or of its nearest ancestor that an animation moves or that has no
    // parent.
    int Bone;
    Placement There;
};

// A bone that no animation moves is merged with its parent.
std::vector<Carrier> CarriersOfBones(const SkeletonData& data) {
    std::vector<bool> moves(data.Bones.size());
    for (const SkeletonData::Animation& animation : data.Animations) {
        for (const SkeletonData::Channel& channel : animation.Channels) {
            // A channel without a bone has a negative index. One with a bone counts as movement,
            // whatever its values are.
            if (channel.Bone >= 0) moves[static_cast<size_t>(channel.Bone)] = true;
        }
    }
    std::vector<Carrier> carriers;
    for (int i = 0; i < static_cast<int>(data.Bones.size()); ++i) {
        const SkeletonData::Bone& bone = data.Bones[static_cast<size_t>(i)];
        if (bone.Parent < 0 || moves[static_cast<size_t>(i)]) {
            carriers.push_back({i, {}});
        } else {
            const Carrier parent = carriers[static_cast<size_t>(bone.Parent)];
            // Merging chains: if bone 1 is animated and bones 2 and 3 hang below it unmoved, 2
            // gets {1, P2} and 3 gets {1, P2 * P3}, where P is a bone's own rest placement. This
            // also relies on parents coming first.
            carriers.push_back({parent.Bone, parent.There * bone.SetUp.Place()});
        }
    }
    return carriers;
}

// A shape without a skin is replaced by one of the same name that the skin has.
bool IsWorn(const SkeletonData& data, const SkeletonData::Shape& shape, const std::string& skin) {
    auto has = [&](const SkeletonData::Shape& one) { return std::ranges::find(one.Skins, skin) != one.Skins.end(); };
    // A shape that lists skins is worn with those alone. One without a list is worn unless the
    // skin brings its own shape of that name.
    if (!shape.Skins.empty()) return has(shape);
    return std::ranges::none_of(data.Shapes, [&](const auto& other) { return has(other) && other.Name == shape.Name; });
}

// The names of all shapes that an animation shows or hides.
std::vector<std::string_view> ShownShapes(const SkeletonData& data) {
    std::vector<std::string_view> names;
    for (const SkeletonData::Animation& animation : data.Animations) {
        for (const SkeletonData::Channel& channel : animation.Channels) {
            if (channel.Kind == SkeletonData::Show && std::ranges::find(names, channel.Shape) == names.end())
                names.push_back(channel.Shape);
        }
    }
    return names;
}

// Consecutive shapes become one part when no animation ever moves or hides one of them alone.
std::vector<FigurePart> JoinShapes(const SkeletonData& data, const std::string& skin,
                                   const std::vector<Carrier>& carriers) {
    auto colorOf = [&](SkeletonData::Tone tone) {
        // A tone is an index into Colors plus a shade, which is weakened here: a shade of 1
        // becomes 0.8.
        return ShadeColor(data.Colors[static_cast<size_t>(tone.Color)].Value, tone.Shade * 0.8f);
    };
    const std::vector<std::string_view> shown = ShownShapes(data);
    std::vector<FigurePart> parts;
    for (const SkeletonData::Shape& shape : data.Shapes) {
        if (!IsWorn(data, shape, skin)) continue;
        const Carrier& carrier = carriers[static_cast<size_t>(shape.Bone)];
        FigurePart part;
        part.Bone = carrier.Bone;
        const bool isShown = std::ranges::find(shown, shape.Name) != shown.end();
        // The name is kept just where it matters for showing and hiding, because
        // SkeletonPose::Apply finds parts by it. Other shapes get an empty name, so that
        // differently named neighbours can still join.
        part.Name = shape.Hidden || isShown ? shape.Name : "";
        part.Hidden = shape.Hidden;
        part.Glow = shape.Glow;
        part.IsShadow = shape.Name == "shadow";
        part.RimWidth = data.RimWidth;
        part.EdgeColor = data.EdgeColor;
        // RimWidth and EdgeColor are left out because they are the same for the whole figure.
        auto key = [](const FigurePart& one) {
            return std::tie(one.Bone, one.Name, one.Hidden, one.Glow, one.IsShadow);
        };
        // Comparing with the last part alone keeps the drawing order: shapes on bones 1, 2, 1 give
        // three parts, since joining the first and third would move one of them past the second.
        if (parts.empty() || key(parts.back()) != key(part)) parts.push_back(std::move(part));

        FigurePart::Piece piece{{}, colorOf(shape.High), colorOf(shape.Low), shape.Flat, shape.Soft};
        // Points move from the space of the shape's bone into that of the carrier, so that drawing
        // needs the carrier's transform and no other.
        for (Vector2 point : shape.Points) piece.Points.push_back(carrier.There.Point(point));
        parts.back().Pieces.push_back(std::move(piece));
    }
    // Waits until the loop is over, because the last part can still gain pieces from the next
    // shape.
    for (FigurePart& part : parts) part.Finish();
    return parts;
}

// The whole figure in its rest pose as one part.
FigurePart JoinParts(const std::vector<FigurePart>& parts, const std::vector<Placement>& places) {
    FigurePart whole;
    for (const FigurePart& part : parts) {
        if (part.Hidden) continue;
        // Taken by value, since the points are rewritten into the figure's space while the parts
        // keep theirs.
        for (FigurePart::Piece piece : part.Pieces) {
            for (Vector2& point : piece.Points) point = places[static_cast<size_t>(part.Bone)].Point(point);
            whole.Pieces.push_back(std::move(piece));
        }
    }
    whole.Finish();
    return whole;
}

// Upper bounds for a bone in any pose, as if all bones were stretched out in a line.
struct Reach {
    float Distance = 0; // between the figure's foot and the bone's origin, in units
    float Scale = 1;
};
// First collects the largest offset and scale of each bone relative to its parent, over the rest
// pose and the channel values, then adds them up along the chain. Angles are ignored, which can
// only make the result larger.
std::vector<Reach> ReachOfBones(const SkeletonData& data) {
    auto larger = [](Vector2 scale) { return std::max(std::abs(scale.x), std::abs(scale.y)); };
    std::vector<Reach> bones;
    for (const SkeletonData::Bone& bone : data.Bones)
        bones.push_back({Length(bone.SetUp.Position), larger(bone.SetUp.Scale)});
    for (const SkeletonData::Animation& animation : data.Animations) {
        for (const SkeletonData::Channel& channel : animation.Channels) {
            // Turning a bone doesn't change how far its origin is from its parent, and Show
            // channels concern shapes. The channels that remain must have a valid bone.
            if (channel.Kind != SkeletonData::Move && channel.Kind != SkeletonData::Size) continue;
            const auto i = static_cast<size_t>(channel.Bone);
            const BonePose& rest = data.Bones[i].SetUp;
            for (Vector2 value : channel.Values) {
                // Values are relative to the rest pose, as in SkeletonPose::Apply: a move is
                // added, a size is multiplied.
                if (channel.Kind == SkeletonData::Move)
                    bones[i].Distance = std::max(bones[i].Distance, Length(rest.Position + value));
                else
                    bones[i].Scale = std::max(bones[i].Scale, larger(rest.Scale * value));
            }
        }
    }
    // So far relative to the parent.
    for (size_t i = 0; i < bones.size(); ++i) {
        if (data.Bones[i].Parent < 0) continue;
        const Reach& parent = bones[static_cast<size_t>(data.Bones[i].Parent)];
        // The parent's entry already counts from the foot. With a parent at distance 2 and scale
        // 1.5, a child 1 unit away gets 2 + 1 * 1.5 = 3.5.
        bones[i] = {parent.Distance + bones[i].Distance * parent.Scale, parent.Scale * bones[i].Scale};
    }
    return bones;
}

// Bounds of the parts in units, including their lines.
Rect BoundsOf(std::span<const FigurePart> parts, const std::vector<Placement>& places) {
    // Inverted infinite bounds, so that the first point sets both corners. Without any point they
    // stay inverted, and the result is an empty Rect.
    Vector2 low{INFINITY, INFINITY}, high = -low;
    for (const FigurePart& part : parts) {
        for (EPartLook look : {EPartLook::Line, EPartLook::Body}) {
            for (const FigurePart::Fill& fill : part.Paint(look)) {
                for (Vector2 point : fill.Points) {
                    const Vector2 at = places[static_cast<size_t>(part.Bone)].Point(point);
                    low = {std::min(low.x, at.x), std::min(low.y, at.y)};
                    high = {std::max(high.x, at.x), std::max(high.y, at.y)};
                }
            }
        }
    }
    return low.x <= high.x ? Rect{low.x, low.y, high.x - low.x, high.y - low.y} : Rect{};
}

} // namespace

// Derives everything that depends on bones and shapes: the top bone, one dress per skin, Extent
// and Body. Has to run again after these change, and needs at least one bone.
void SkeletonData::MakeParts() {
    const std::vector<Placement> places = PlacesOfBones(*this);
    const std::vector<Carrier> carriers = CarriersOfBones(*this);
    const auto highest = std::ranges::max_element(places, {}, [](const Placement& place) { return place.T.y; });
    Top = static_cast<int>(highest - places.begin());
    TopHeight = highest->T.y * Unit;

    std::vector<std::string> skins = Skins();
    // The nameless dress holds the shapes that need no skin. It must stay last, because FindDress
    // falls back to the last one.
    skins.emplace_back();
    dresses.clear();
    const std::vector<Reach> reach = ReachOfBones(*this);
    Extent = 0;
    for (const std::string& skin : skins) {
        std::vector<FigurePart> parts = JoinShapes(*this, skin, carriers);
        FigurePart silhouette = JoinParts(parts, places);
        for (const FigurePart& part : parts) {
            const Reach& bone = reach[static_cast<size_t>(part.Bone)];
            // The maximum over all skins, so that changing the skin can't exceed it. Distance 3,
            // radius 2 and scale 1.5 give 6 units, which Unit turns into metres.
            Extent = std::max(Extent, (bone.Distance + part.Radius * bone.Scale) * Unit);
        }
        dresses.push_back({skin, std::move(parts), std::move(silhouette)});
    }
    // Parts looks into dresses, so this has to follow the loop. An empty skin selects FirstSkin.
    const Rect bounds = BoundsOf(Parts({}), places);
    Body = {bounds.x * Unit, bounds.y * Unit, bounds.width * Unit, bounds.height * Unit};
}

// An empty skin means FirstSkin, and an unknown one gets the last dress. Before MakeParts has run,
// a static empty dress is returned, so that the reference stays valid.
const SkeletonData::Dress& SkeletonData::FindDress(std::string_view skin) const {
    static const Dress nothing;
    if (dresses.empty()) return nothing;
    auto found = std::ranges::find(dresses, skin.empty() ? FirstSkin : skin, &Dress::Skin);
    return found == dresses.end() ? dresses.back() : *found;
}

std::span<const FigurePart> SkeletonData::Parts(std::string_view skin) const { return FindDress(skin).Parts; }
const FigurePart& SkeletonData::Silhouette(std::string_view skin) const { return FindDress(skin).Silhouette; }

// Lists up to five colours: that of the largest solid piece, two shades of it, then clearly
// different ones by falling area. Empty when no piece qualifies.
std::vector<Color> SkeletonData::MainColors(std::string_view skin) const {
    std::vector<std::pair<float, Color>> found;
    for (const FigurePart& part : Parts(skin)) {
        for (const FigurePart::Piece& piece : part.Pieces) {
            // Eyes and highlights have no line.
            if (piece.Flat || part.Hidden || !piece.IsSolid()) continue;
            found.emplace_back(AreaOf(piece.Points), piece.High);
        }
    }
    if (found.empty()) return {};
    // Stable, so that pieces of equal area keep their drawing order and the result doesn't vary.
    std::ranges::stable_sort(found, std::greater(), &std::pair<float, Color>::first);
    const Color first = found[0].second;
    std::vector<Color> colors{first, ShadeColor(first, 0.8f), ShadeColor(first, -0.8f)};
    for (auto& [area, color] : found) {
        bool isNew = std::ranges::none_of(colors, [&](Color c) {
            // Differences of the three channels are summed: 0.05 in each makes 0.15, which counts
            // as the same colour. This also drops the first colour when the loop meets it again.
            return std::abs(c.r - color.r) + std::abs(c.g - color.g) + std::abs(c.b - color.b) < 0.2f;
        });
        if (isNew && colors.size() < 5) colors.push_back(color);
    }
    return colors;
}

} // namespace Engine
