// Overlap tests for boxes, spheres and capsules in any pose.
//
// Results must be exact for round numbers: a sphere of radius 2 at a distance of 3 touches one of radius 1, also after
// both were rotated by 90°. Therefore the last binary digits of rotations are dropped, everything is computed in double
// precision, and only the results are compared as floats.

#include "Engine/Physics/Collider.h"

namespace Engine {

namespace {

using Form = PhysicsCollider::Shape;

// Converts implicitly from Vector3, so an expression with a Vector on either side is computed in
// double.
struct Vector {
    double x = 0, y = 0, z = 0;

    Vector() = default;
    Vector(double x, double y, double z) : x(x), y(y), z(z) {}
    Vector(Vector3 v) : x(v.x), y(v.y), z(v.z) {}
    friend Vector operator+(Vector a, Vector b) { return {a.x + b.x, a.y + b.y, a.z + b.z}; }
    friend Vector operator-(Vector a, Vector b) { return {a.x - b.x, a.y - b.y, a.z - b.z}; }
    friend Vector operator*(Vector a, double s) { return {a.x * s, a.y * s, a.z * s}; }
    double operator[](int axis) const { return axis == 0 ? x : axis == 1 ? y : z; }
};
double Dot(Vector a, Vector b) { return a.x * b.x + a.y * b.y + a.z * b.z; }
Vector Cross(Vector a, Vector b) { return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x}; }

// Rounding to float drops the noise of the double arithmetic: 9.0000000001 is not above 9.
// Equality counts as touching.
bool NotAbove(double a, double b) { return static_cast<float>(a) <= static_cast<float>(b); }

// Removes rounding errors left by rotations and chains of parents.
float Clean(float value) {
    // Snaps to the nearest multiple of 1/64 if that is within a millionth: 0.4999999 becomes 0.5,
    // while 0.7071 stays as it is. The tolerance grows with values above 1.
    float round = std::nearbyint(value * 64) / 64;
    return std::abs(round - value) <= 1e-6f * std::max(1.f, std::abs(value)) ? round : value;
}
Vector3 Clean(Vector3 v) { return {Clean(v.x), Clean(v.y), Clean(v.z)}; }

// A sphere or capsule: all points within Radius of a segment.
struct Round {
    // Span leads from one end to the other. It stays zero for a sphere, which is a segment of no
    // length.
    Vector From, Span;
    double Radius = 0;

    explicit Round(const SphereShape& sphere) : From(sphere.Center), Radius(sphere.Radius) {}
    explicit Round(const PlacedCollider& shape) : From(shape.Center), Radius(shape.Radius) {
        if (shape.Type == Form::Capsule) {
            // The placed Span reaches only from the center to one end, hence the step back and the
            // doubling: center 0 and span 1 become a segment from -1 of length 2.
            From = From - shape.Span;
            Span = Vector(shape.Span) * 2;
        }
    }
};

// Minimises the length of between + s * a.Span - t * b.Span, with s and t kept within 0 to 1.
double DistanceSquared(const Round& a, const Round& b) {
    // Closest points of two segments.
    Vector between = a.From - b.From;
    double aa = Dot(a.Span, a.Span), bb = Dot(b.Span, b.Span), ab = Dot(a.Span, b.Span);
    double onA = Dot(a.Span, between), onB = Dot(b.Span, between);
    double s = 0, t = 0;
    if (aa > 0 && bb > 0) {
        double parallel = aa * bb - ab * ab;
        // `parallel` is aa * bb times the squared sine of the angle. For nearly parallel segments
        // the division would be unstable, so s stays 0 and t is chosen to fit.
        if (parallel > 1e-12 * aa * bb) s = std::clamp((ab * onB - onA * bb) / parallel, 0., 1.);
        t = (ab * s + onB) / bb;
        // Once t is clamped, the old s is no longer the best. With a from (0, 0) along (10, 0) and
        // b from (4, 1) along (1, 1), s = 0.3 and t = -1; clamping t to 0 moves s to 0.4, and the
        // squared distance is 1.
        if (t < 0 || t > 1) {
            t = std::clamp(t, 0., 1.);
            s = std::clamp((ab * t - onA) / aa, 0., 1.);
        }
    } else if (aa > 0) {
        // Here b is a single point. If both are points, s and t stay 0 and the distance between
        // them remains.
        s = std::clamp(-onA / aa, 0., 1.);
    } else if (bb > 0) {
        t = std::clamp(onB / bb, 0., 1.);
    }
    Vector gap = between + a.Span * s - b.Span * t;
    return Dot(gap, gap);
}

bool Touch(const Round& a, const Round& b) {
    double reach = a.Radius + b.Radius;
    return NotAbove(DistanceSquared(a, b), reach * reach);
}

Vector IntoBox(const PlacedCollider& box, Vector v) {
    // Dot products with the unit axes turn the vector into the frame of the box, where its faces
    // are planes at ± Half. Lengths are kept, so the radius needs no conversion.
    return {Dot(box.Axes[0], v), Dot(box.Axes[1], v), Dot(box.Axes[2], v)};
}

bool Touch(const PlacedCollider& box, const Round& round) {
    Vector from = IntoBox(box, round.From - box.Center), span = IntoBox(box, round.Span), half = box.Half;
    // How far the point at parameter t of the segment is outside the box along an axis.
    auto excess = [&](int axis, double t) {
        double at = from[axis] + span[axis] * t;
        // Keeps the sign, which the slope below needs: with a half size of 1, 1.5 gives 0.5 and
        // -1.5 gives -0.5.
        return at > half[axis] ? at - half[axis] : at < -half[axis] ? at + half[axis] : 0;
    };
    double nearest = 0;
    if (Dot(span, span) > 0) {
        // The squared distance is a convex, piecewise quadratic function of t. Its derivative is piecewise linear and
        // rising, with breaks where the segment crosses the planes of the box: find the piece in which it crosses zero.
        auto slope = [&](double t) { return excess(0, t) * span.x + excess(1, t) * span.y + excess(2, t) * span.z; };
        double low = 0, high = 1;
        // The distance is convex, so if it already rises at the start, the start is nearest; if it
        // still falls at the end, the end is.
        if (slope(0) >= 0) {
            nearest = 0;
        } else if (slope(1) <= 0) {
            nearest = 1;
        } else {
            for (int axis = 0; axis < 3; ++axis) {
                for (double side : {-half[axis], half[axis]}) {
                    // An axis along which the segment doesn't move has no crossing; t = 0 is then
                    // rejected by the test against low.
                    double t = span[axis] != 0 ? (side - from[axis]) / span[axis] : 0;
                    // Keeps the slope at low at most 0 and at high above 0. After all six planes
                    // no break is left between them, so the slope is linear there.
                    if (t > low && t < high) (slope(t) <= 0 ? low : high) = t;
                }
            }
            double below = slope(low), above = slope(high);
            // Where the line between both slopes crosses zero: with -1 at 0 and 3 at 1, nearest is
            // 0.25.
            nearest = above > below ? low - below * (high - low) / (above - below) : low;
        }
    }
    Vector gap{excess(0, nearest), excess(1, nearest), excess(2, nearest)};
    return NotAbove(Dot(gap, gap), round.Radius * round.Radius);
}

// Separating axis theorem, 15 axes.
bool Touch(const PlacedCollider& a, const PlacedCollider& b) {
    // Converted before subtracting, as the difference of two Vector3 would be rounded to float.
    Vector between = Vector(b.Center) - a.Center;
    // True if the boxes are apart along the direction. Its length doesn't matter, since it scales
    // both sides of the comparison alike.
    auto gapAlong = [&](Vector direction) {
        double reach = 0;
        for (int i = 0; i < 3; ++i) {
            reach += Vector(a.Half)[i] * std::abs(Dot(a.Axes[i], direction)) +
                     Vector(b.Half)[i] * std::abs(Dot(b.Axes[i], direction));
        }
        return !NotAbove(std::abs(Dot(between, direction)), reach);
    };
    for (int i = 0; i < 3; ++i) {
        if (gapAlong(a.Axes[i]) || gapAlong(b.Axes[i])) return false;
    }
    // Boxes can also be separated only edge against edge, with no gap along any face normal, so
    // the nine cross products must be tested too.
    for (Vector3 axisA : a.Axes) {
        for (Vector3 axisB : b.Axes) {
            Vector direction = Cross(Vector(axisA), Vector(axisB));
            if (Dot(direction, direction) > 1e-10 && gapAlong(direction)) return false; // parallel edges: no new axis
        }
    }
    return true;
}

// Takes no compounds: Round would treat one as a sphere. Overlap takes them apart first.
bool TouchSimple(const PlacedCollider& a, const PlacedCollider& b) {
    if (a.Type == Form::Box && b.Type == Form::Box) return Touch(a, b);
    if (a.Type == Form::Box) return Touch(a, Round(b));
    if (b.Type == Form::Box) return Touch(b, Round(a));
    return Touch(Round(a), Round(b));
}

Bounds Join(const Bounds& a, const Bounds& b) {
    return {{std::min(a.Min.x, b.Min.x), std::min(a.Min.y, b.Min.y), std::min(a.Min.z, b.Min.z)},
            {std::max(a.Max.x, b.Max.x), std::max(a.Max.y, b.Max.y), std::max(a.Max.z, b.Max.z)}};
}
Vector3 Size(Vector3 v) { return {std::abs(v.x), std::abs(v.y), std::abs(v.z)}; }

} // namespace

PhysicsCollider PhysicsCollider::Box(Vector3 center, Vector3 size) {
    PhysicsCollider collider;
    collider.Type = Form::Box;
    collider.Center = center;
    collider.Extent = Size(size) * 0.5f;
    return collider;
}

PhysicsCollider PhysicsCollider::Sphere(Vector3 center, float radius) {
    PhysicsCollider collider;
    collider.Center = center;
    collider.Radius = std::abs(radius);
    return collider;
}

PhysicsCollider PhysicsCollider::Capsule(Vector3 from, Vector3 to, float radius) {
    PhysicsCollider collider;
    collider.Type = Form::Capsule;
    collider.Center = (from + to) * 0.5f;
    // Half the segment, from the center to one end: from 0 to 4 gives center 2 and extent 2.
    collider.Extent = to - collider.Center;
    collider.Radius = std::abs(radius);
    return collider;
}

PhysicsCollider PhysicsCollider::Compound(std::vector<SphereShape> spheres) {
    PhysicsCollider collider;
    collider.Type = Form::Compound;
    // Shared and constant, so copies such as those made by With refer to the same list.
    collider.Spheres = std::make_shared<const std::vector<SphereShape>>(std::move(spheres));
    return collider;
}

PhysicsCollider PhysicsCollider::With(CollisionResponse response, uint32_t belongsTo, uint32_t collidesWith) const {
    PhysicsCollider collider = *this;
    collider.Response = response;
    collider.BelongsTo = belongsTo;
    collider.CollidesWith = collidesWith;
    return collider;
}

// Brings a collider into the world. Only a plain pointer to the spheres of a compound is taken, so
// some collider that shares the list must outlive this object.
PlacedCollider::PlacedCollider(const PhysicsCollider& collider, const Matrix4& place)
    : Type(collider.Type), Spheres(collider.Spheres.get()) {
    const Vector3 columns[3] = {place.X, place.Y, place.Z};
    float scales[3];
    Scale = 0;
    for (int i = 0; i < 3; ++i) {
        // The length of a column is the scale along that axis. A mirrored axis keeps its sign in
        // the direction, not in the scale.
        float length = std::sqrt(LengthSquared(columns[i]));
        scales[i] = Clean(length);
        Scale = std::max(Scale, scales[i]);
        // An axis scaled to 0 still needs a direction.
        Axes[i] = length > 0 ? Clean(columns[i] / length)
                             : Vector3{i == 0 ? 1.f : 0.f, i == 1 ? 1.f : 0.f, i == 2 ? 1.f : 0.f};
    }
    auto turn = [&](Vector3 v) {
        return Axes[0] * (v.x * scales[0]) + Axes[1] * (v.y * scales[1]) + Axes[2] * (v.z * scales[2]);
    };
    Center = Clean(place.T) + turn(collider.Center);
    // A sphere can't be stretched, so radii grow with the largest scale: with scales 1, 2 and 3,
    // radius 1 becomes 3.
    Radius = collider.Radius * Scale;

    switch (Type) {
    case Form::Box:
        Half = {collider.Extent.x * scales[0], collider.Extent.y * scales[1], collider.Extent.z * scales[2]};
        // The world box must hold all corners, so each axis adds its absolute parts: a box with
        // half sizes of 1, turned by 45° about y, reaches about 1.41 in x and z.
        Bounds = Bounds::Around(Center, Size(Axes[0]) * Half.x + Size(Axes[1]) * Half.y + Size(Axes[2]) * Half.z);
        break;
    case Form::Capsule:
        Span = turn(collider.Extent);
        Bounds = Bounds::Around(Center, Size(Span) + Vector3::One() * Radius);
        break;
    case Form::Sphere: Bounds = Bounds::Around(Center, Vector3::One() * Radius); break;
    case Form::Compound:
        // Min above Max marks an empty box, which remains if there are no spheres; the broad phase
        // skips such boxes.
        Bounds = {{1, 1, 1}, {-1, -1, -1}};
        for (size_t i = 0; Spheres && i < Spheres->size(); ++i) {
            SphereShape part = Part(i);
            auto around = Bounds::Around(part.Center, Vector3::One() * part.Radius);
            Bounds = i == 0 ? around : Join(Bounds, around);
        }
        break;
    }
}

SphereShape PlacedCollider::Part(size_t index) const {
    const SphereShape& sphere = (*Spheres)[index];
    // Offsets use the largest scale on all axes, so a compound keeps its proportions under uneven
    // scaling, unlike the other shapes.
    Vector3 center = sphere.Center * Scale;
    return {Center + Axes[0] * center.x + Axes[1] * center.y + Axes[2] * center.z, std::abs(sphere.Radius) * Scale};
}

std::optional<ColliderContact> Overlap(const PlacedCollider& a, const PlacedCollider& b) {
    if (a.Type != Form::Compound && b.Type != Form::Compound) {
        return TouchSimple(a, b) ? std::optional(ColliderContact()) : std::nullopt;
    }
    if (a.Type != Form::Compound) {
        // Swapped so that the loop below finds the compound in a; the keys are swapped back.
        auto swapped = Overlap(b, a);
        return swapped ? std::optional(ColliderContact{swapped->KeyB, swapped->KeyA}) : std::nullopt;
    }
    // Stops at the first sphere that touches, so the contact names the lowest such index in a, not
    // the deepest overlap.
    for (uint32_t i = 0; a.Spheres && i < a.Spheres->size(); ++i) {
        PlacedCollider part;
        part.Center = a.Part(i).Center;
        part.Radius = a.Part(i).Radius;
        if (b.Type != Form::Compound) {
            if (TouchSimple(part, b)) return ColliderContact{i, WholeCollider};
        } else if (auto other = Overlap(b, part)) {
            return ColliderContact{i, other->KeyA};
        }
    }
    return std::nullopt;
}

} // namespace Engine
