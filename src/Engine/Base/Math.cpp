/*
 * Implements colour parsing, tolerant comparison and saturating conversion along with the rotation
 * and matrix operations. Rotations are unit quaternions: AngleAxis builds them, products chain and
 * apply them, and FromAxes derives them from three perpendicular axes for both LookRotation and
 * Matrix4::Rotation. In a product the right factor acts first. Normalize turns a zero vector into
 * zero and a zero quaternion into the identity instead of dividing by zero.
 */
#include "Engine/Base/Math.h"

#include "Engine/Base/Format.h"

namespace Engine {

std::optional<Color> ParseColor(std::string_view text) {
    constexpr std::pair<std::string_view, Color> Names[] = {
        {"white", {1, 1, 1, 1}},         {"black", {0, 0, 0, 1}},        {"red", {1, 0, 0, 1}},
        {"green", {0, 0.5f, 0, 1}},      {"blue", {0, 0, 1, 1}},         {"yellow", {1, 0.92f, 0.016f, 1}},
        {"orange", {1, 0.65f, 0, 1}},    {"purple", {0.5f, 0, 0.5f, 1}}, {"grey", {0.5f, 0.5f, 0.5f, 1}},
        {"gray", {0.5f, 0.5f, 0.5f, 1}}, {"cyan", {0, 1, 1, 1}},         {"magenta", {1, 0, 1, 1}}};
    for (auto& [name, color] : Names) {
        if (name == text) return color;
    }
    if (text.empty() || text[0] != '#') return std::nullopt;
    text.remove_prefix(1);
    // The last two digits are preset to "ff", so a colour without alpha is opaque.
    uint32_t digits[8] = {0, 0, 0, 0, 0, 0, 15, 15};
    if (text.size() != 3 && text.size() != 6 && text.size() != 8) return std::nullopt;
    for (size_t i = 0; i < text.size(); ++i) {
        char c = text[i];
        int digit = c >= '0' && c <= '9'   ? c - '0'
                    : c >= 'a' && c <= 'f' ? c - 'a' + 10
                    : c >= 'A' && c <= 'F' ? c - 'A' + 10
                                           : -1;
        if (digit < 0) return std::nullopt;
        // Each short digit is doubled: "#f80" means "#ff8800".
        if (text.size() == 3)
            digits[i * 2] = digits[i * 2 + 1] = digit;
        else
            digits[i] = digit;
    }
    auto part = [&](int i) { return static_cast<float>(digits[i] * 16 + digits[i + 1]) / 255; };
    return Color{part(0), part(2), part(4), part(6)};
}

std::string ToHex(Color color) {
    // Adding 0.5 rounds to the nearest byte: 0.5 becomes 128, "80". Alpha is dropped.
    auto byte = [](float part) { return static_cast<int>(Clamp01(part) * 255 + 0.5f); };
    return Format("{0:X2}{1:X2}{2:X2}", byte(color.r), byte(color.g), byte(color.b));
}

Vector2 Normalize(Vector2 v) {
    float length = Length(v);
    return length > 1e-20f ? v / length : Vector2();
}
Vector3 Normalize(Vector3 v) {
    float length = Length(v);
    return length > 1e-20f ? v / length : Vector3();
}

float MoveTowards(float from, float to, float step) {
    return std::abs(to - from) <= step ? to : from + std::copysign(step, to - from);
}

Vector3 MoveTowards(Vector3 from, Vector3 to, float step) {
    Vector3 way = to - from;
    // In double, the squares of large or tiny floats neither overflow nor vanish.
    double squared = double(way.x) * way.x + double(way.y) * way.y + double(way.z) * way.z;
    // Without the sign check a negative step would be squared and could jump to the target; it
    // moves away from it instead.
    if (squared == 0 || (step >= 0 && double(step) * step >= squared)) return to;
    return from + way / static_cast<float>(std::sqrt(squared)) * step;
}

bool Approximately(float a, float b) {
    // Lets two zeros count as equal, since 0 < 0 would be false with the relative tolerance alone.
    constexpr float Smallest = 8 * std::numeric_limits<float>::denorm_min();
    return std::abs(a - b) < std::max(1e-6f * std::max(std::abs(a), std::abs(b)), Smallest);
}
bool Approximately(Color a, Color b) {
    float r = a.r - b.r, g = a.g - b.g, blue = a.b - b.b, alpha = a.a - b.a;
    return r * r + g * g + blue * blue + alpha * alpha < 1e-10f;
}

int32_t ToInt(double value) {
    // NaN and values out of range are sorted out first, because casting them to an integer is
    // undefined.
    if (value != value) return 0;
    return value >= INT32_MAX ? INT32_MAX : value <= INT32_MIN ? INT32_MIN : static_cast<int32_t>(value);
}
int64_t ToLong(double value) {
    if (value != value) return 0;
    // INT64_MAX has no exact double, so the limit is 2^63, the first value that no longer fits.
    return value >= 0x1p63 ? INT64_MAX : value <= -0x1p63 ? INT64_MIN : static_cast<int64_t>(value);
}
double RoundHalfEven(double value, int digits) {
    double power = std::pow(10.0, digits);
    // nearbyint follows the rounding mode, which is half to even by default: 0.125 with 2 digits
    // gives 12.5, then 12, then 0.12.
    return std::nearbyint(value * power) / power;
}

// ---- Turns

Quaternion Quaternion::AngleAxis(float degrees, Vector3 axis) {
    axis = Normalize(axis);
    float half = degrees * DegToRad / 2, s = std::sin(half);
    return {axis.x * s, axis.y * s, axis.z * s, std::cos(half)};
}

// First around z, then x, then y.
Quaternion Quaternion::Euler(float x, float y, float z) {
    return AngleAxis(y, Vector3::Up()) * AngleAxis(x, Vector3::Right()) * AngleAxis(z, Vector3::Forward());
}

// The axes must be perpendicular unit vectors. Each branch divides by four times one component,
// chosen large enough to keep the division accurate. A half turn about y has trace -1 and w = 0,
// so the y branch is used: s = 4 and y = 1.
static Quaternion FromAxes(Vector3 x, Vector3 y, Vector3 z) {
    float trace = x.x + y.y + z.z;
    if (trace > 0) {
        float s = std::sqrt(trace + 1) * 2;
        return {(y.z - z.y) / s, (z.x - x.z) / s, (x.y - y.x) / s, s / 4};
    }
    if (x.x > y.y && x.x > z.z) {
        float s = std::sqrt(1 + x.x - y.y - z.z) * 2;
        return {s / 4, (y.x + x.y) / s, (z.x + x.z) / s, (y.z - z.y) / s};
    }
    if (y.y > z.z) {
        float s = std::sqrt(1 + y.y - x.x - z.z) * 2;
        return {(y.x + x.y) / s, s / 4, (z.y + y.z) / s, (z.x - x.z) / s};
    }
    float s = std::sqrt(1 + z.z - x.x - y.y) * 2;
    return {(z.x + x.z) / s, (z.y + y.z) / s, s / 4, (x.y - y.x) / s};
}

Quaternion Quaternion::LookRotation(Vector3 forward, Vector3 up) {
    Vector3 z = Normalize(forward), x = Normalize(Cross(up, z));
    // The squared length of the cross product is the squared sine of the angle between both
    // directions, near 0 when they are parallel.
    if (z == Vector3() || LengthSquared(Cross(Normalize(up), z)) < 1e-12f) return {};
    return FromAxes(x, Cross(z, x), z);
}

Vector3 Quaternion::ToEuler() const {
    auto degrees = [](float radians) {
        float value = radians * RadToDeg;
        // Rounding noise just below 0 would otherwise show up as almost 360.
        if (std::abs(value) < 1e-4f) return 0.0f;
        return value < 0 ? value + 360 : value;
    };
    float sinX = 2 * (w * x - y * z);
    if (std::abs(sinX) > 0.99999f) {
        // Gimbal lock: looking straight up or down, yaw and roll turn about the same axis.
        return {sinX > 0 ? 90.0f : 270.0f, degrees(2 * std::atan2(sinX > 0 ? y : y, w)), 0};
    }
    // asin covers only -90 to 90, so the angles may differ from those given to Euler for the same
    // rotation: (100, 0, 0) comes back as (80, 180, 180).
    return {degrees(std::asin(sinX)), degrees(std::atan2(2 * (w * y + x * z), 1 - 2 * (x * x + y * y))),
            degrees(std::atan2(2 * (w * z + x * y), 1 - 2 * (x * x + z * z)))};
}

Quaternion operator*(Quaternion a, Quaternion b) {
    return {a.w * b.x + a.x * b.w + a.y * b.z - a.z * b.y, a.w * b.y + a.y * b.w + a.z * b.x - a.x * b.z,
            a.w * b.z + a.z * b.w + a.x * b.y - a.y * b.x, a.w * b.w - a.x * b.x - a.y * b.y - a.z * b.z};
}
Vector3 operator*(Quaternion q, Vector3 v) {
    // Short form of q * v * Inverse(q), valid for unit quaternions only.
    Vector3 axis{q.x, q.y, q.z}, t = Cross(axis, v) * 2;
    return v + t * q.w + Cross(axis, t);
}

Quaternion Normalize(Quaternion q) {
    float length = std::sqrt(Dot(q, q));
    return length > 1e-20f ? Quaternion{q.x / length, q.y / length, q.z / length, q.w / length} : Quaternion();
}
// The conjugate is the inverse only at length 1.
Quaternion Inverse(Quaternion q) { return {-q.x, -q.y, -q.z, q.w}; }

Quaternion Slerp(Quaternion a, Quaternion b, float t) {
    float cosine = Dot(a, b);
    // q and -q are the same rotation; flipping one selects the shorter arc.
    if (cosine < 0) {
        b = {-b.x, -b.y, -b.z, -b.w};
        cosine = -cosine;
    }
    float from = 1 - t, to = t;
    // For nearly equal rotations the sine approaches 0 and can't be a divisor, so the linear
    // weights stay and Normalize restores the length.
    if (cosine < 0.9995f) {
        float angle = std::acos(cosine), sine = std::sin(angle);
        from = std::sin((1 - t) * angle) / sine;
        to = std::sin(t * angle) / sine;
    }
    return Normalize(
        Quaternion{a.x * from + b.x * to, a.y * from + b.y * to, a.z * from + b.z * to, a.w * from + b.w * to});
}

// The dot product is the cosine of half the angle. The limit of 1 keeps rounding errors from
// making acos return NaN.
float Angle(Quaternion a, Quaternion b) { return std::acos(std::min(std::abs(Dot(a, b)), 1.0f)) * 2 * RadToDeg; }

// ---- Matrices

Matrix4 Matrix4::Trs(Vector3 position, Quaternion q, Vector3 scale) {
    if (q == Quaternion()) return {{scale.x, 0, 0}, {0, scale.y, 0}, {0, 0, scale.z}, position};
    return {q * Vector3::Right() * scale.x, q * Vector3::Up() * scale.y, q * Vector3::Forward() * scale.z, position};
}
Matrix4 operator*(const Matrix4& a, const Matrix4& b) {
    return {a.Direction(b.X), a.Direction(b.Y), a.Direction(b.Z), a.Point(b.T)};
}

Vector3 Matrix4::Scale() const { return {Length(X), Length(Y), Length(Z)}; }
Quaternion Matrix4::Rotation() const {
    Vector3 z = Normalize(Z), x = Normalize(X);
    if (z == Vector3() || x == Vector3()) return {};
    // Y is rebuilt from the other two axes, so a Y scale of 0 does no harm.
    return Normalize(FromAxes(x, Cross(z, x), z));
}

Matrix4 Inverse(const Matrix4& m) {
    // Divided by the determinant, these cross products are the rows of the inverse.
    Vector3 a = Cross(m.Y, m.Z), b = Cross(m.Z, m.X), c = Cross(m.X, m.Y);
    float determinant = Dot(m.X, a);
    if (std::abs(determinant) < 1e-20f) {
        // A scale of 0 can't be inverted: each remaining axis is inverted by itself.
        auto back = [](Vector3 axis) { return LengthSquared(axis) > 1e-20f ? axis / LengthSquared(axis) : Vector3(); };
        // Scale (2, 0, 4) becomes (0.5, 0, 0.25). The determinant of 1 leaves this unchanged
        // below.
        a = back(m.X), b = back(m.Y), c = back(m.Z);
        determinant = 1;
    }
    a = a / determinant, b = b / determinant, c = c / determinant;
    Matrix4 inverse{{a.x, b.x, c.x}, {a.y, b.y, c.y}, {a.z, b.z, c.z}, {}};
    // The inverted axes must be in place before the position can be turned back through them.
    inverse.T = -inverse.Direction(m.T);
    return inverse;
}

Rect Rect::Intersect(const Rect& o) const {
    float left = std::max(x, o.x), top = std::max(y, o.y);
    // Without the lower limit of 0, separate rectangles would get a negative size: x ranges 0 to
    // 10 and 20 to 30 give 10 - 20.
    return {left, top, std::max(0.0f, std::min(Right(), o.Right()) - left),
            std::max(0.0f, std::min(Bottom(), o.Bottom()) - top)};
}

} // namespace Engine
