#pragma once
// Vectors, quaternions, matrices, colours and rectangles. The ground is the x–z plane, y is up, +z is forward. Angles
// are in degrees; Euler rotations are applied in the order z, x, y.

namespace Engine {

inline constexpr float Pi = 3.14159265358979f;
inline constexpr float DegToRad = Pi / 180, RadToDeg = 180 / Pi;

struct Vector2 {
    float x = 0, y = 0;

    friend constexpr Vector2 operator+(Vector2 a, Vector2 b) { return {a.x + b.x, a.y + b.y}; }
    friend constexpr Vector2 operator-(Vector2 a, Vector2 b) { return {a.x - b.x, a.y - b.y}; }
    friend constexpr Vector2 operator*(Vector2 a, float s) { return {a.x * s, a.y * s}; }
    friend constexpr Vector2 operator*(float s, Vector2 a) { return a * s; }
    friend constexpr Vector2 operator*(Vector2 a, Vector2 b) { return {a.x * b.x, a.y * b.y}; }
    friend constexpr Vector2 operator/(Vector2 a, float s) { return {a.x / s, a.y / s}; }
    constexpr Vector2 operator-() const { return {-x, -y}; }
    constexpr Vector2& operator+=(Vector2 b) { return *this = *this + b; }
    constexpr Vector2& operator-=(Vector2 b) { return *this = *this - b; }
    constexpr Vector2& operator*=(float s) { return *this = *this * s; }
    constexpr bool operator==(const Vector2&) const = default;
};

struct Vector3 {
    float x = 0, y = 0, z = 0;

    static constexpr Vector3 Up() { return {0, 1, 0}; }
    static constexpr Vector3 Forward() { return {0, 0, 1}; }
    static constexpr Vector3 Right() { return {1, 0, 0}; }
    static constexpr Vector3 One() { return {1, 1, 1}; }

    friend constexpr Vector3 operator+(Vector3 a, Vector3 b) { return {a.x + b.x, a.y + b.y, a.z + b.z}; }
    friend constexpr Vector3 operator-(Vector3 a, Vector3 b) { return {a.x - b.x, a.y - b.y, a.z - b.z}; }
    friend constexpr Vector3 operator*(Vector3 a, float s) { return {a.x * s, a.y * s, a.z * s}; }
    friend constexpr Vector3 operator*(float s, Vector3 a) { return a * s; }
    friend constexpr Vector3 operator*(Vector3 a, Vector3 b) { return {a.x * b.x, a.y * b.y, a.z * b.z}; }
    friend constexpr Vector3 operator/(Vector3 a, float s) { return {a.x / s, a.y / s, a.z / s}; }
    constexpr Vector3 operator-() const { return {-x, -y, -z}; }
    constexpr Vector3& operator+=(Vector3 b) { return *this = *this + b; }
    constexpr Vector3& operator-=(Vector3 b) { return *this = *this - b; }
    constexpr Vector3& operator*=(float s) { return *this = *this * s; }
    constexpr bool operator==(const Vector3&) const = default;
};

struct Vector4 {
    float x = 0, y = 0, z = 0, w = 0;
    constexpr bool operator==(const Vector4&) const = default;
};

// RGBA, each from 0 to 1.
struct Color {
    float r = 1, g = 1, b = 1, a = 1;

    static constexpr Color White() { return {1, 1, 1, 1}; }
    static constexpr Color Black() { return {0, 0, 0, 1}; }
    static constexpr Color Clear() { return {0, 0, 0, 0}; }
    constexpr Color WithAlpha(float alpha) const { return {r, g, b, alpha}; }
    friend constexpr Color operator*(Color a, Color b) { return {a.r * b.r, a.g * b.g, a.b * b.b, a.a * b.a}; }
    constexpr bool operator==(const Color&) const = default;
};
// Parses "#RRGGBB", "#RRGGBBAA", "#RGB" or a colour name. None if the text is no colour.
std::optional<Color> ParseColor(std::string_view text);
std::string ToHex(Color color); // "RRGGBB"

constexpr float Dot(Vector2 a, Vector2 b) { return a.x * b.x + a.y * b.y; }
constexpr float Dot(Vector3 a, Vector3 b) { return a.x * b.x + a.y * b.y + a.z * b.z; }
constexpr Vector3 Cross(Vector3 a, Vector3 b) {
    return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
}
constexpr float LengthSquared(Vector2 v) { return Dot(v, v); }
constexpr float LengthSquared(Vector3 v) { return Dot(v, v); }
inline float Length(Vector2 v) { return std::sqrt(Dot(v, v)); }
inline float Length(Vector3 v) { return std::sqrt(Dot(v, v)); }
inline float Distance(Vector2 a, Vector2 b) { return Length(a - b); }
inline float Distance(Vector3 a, Vector3 b) { return Length(a - b); }
constexpr float DistanceSquared(Vector3 a, Vector3 b) { return LengthSquared(a - b); }
// The unit vector in the same direction; the zero vector stays zero.
Vector2 Normalize(Vector2 v);
Vector3 Normalize(Vector3 v);

constexpr float Lerp(float a, float b, float t) { return a + (b - a) * t; }
constexpr Vector2 Lerp(Vector2 a, Vector2 b, float t) { return a + (b - a) * t; }
constexpr Vector3 Lerp(Vector3 a, Vector3 b, float t) { return a + (b - a) * t; }
constexpr Color Lerp(Color a, Color b, float t) {
    return {Lerp(a.r, b.r, t), Lerp(a.g, b.g, t), Lerp(a.b, b.b, t), Lerp(a.a, b.a, t)};
}
constexpr float Clamp01(float v) { return v < 0 ? 0 : v > 1 ? 1 : v; }
// Smoothstep from 0 to 1 between two values.
constexpr float Smooth(float from, float to, float value) {
    float t = Clamp01((value - from) / (to - from));
    return t * t * (3 - 2 * t);
}
float MoveTowards(float from, float to, float step);
Vector3 MoveTowards(Vector3 from, Vector3 to, float step);

// Equal up to rounding errors: they differ by less than a millionth of the larger number.
bool Approximately(float a, float b);
constexpr bool Approximately(Vector2 a, Vector2 b) { return LengthSquared(a - b) < 1e-10f; }
constexpr bool Approximately(Vector3 a, Vector3 b) { return LengthSquared(a - b) < 1e-10f; }
bool Approximately(Color a, Color b);

// Saturating conversion: values outside the range become its ends, NaN becomes 0.
int32_t ToInt(double value);
int64_t ToLong(double value);
// Rounds half to even.
double RoundHalfEven(double value, int digits = 0);

struct Quaternion {
    float x = 0, y = 0, z = 0, w = 1;

    static Quaternion Euler(float x, float y, float z); // degrees
    static Quaternion Euler(Vector3 degrees) { return Euler(degrees.x, degrees.y, degrees.z); }
    static Quaternion AngleAxis(float degrees, Vector3 axis);
    // Rotates +z to `forward`. The identity if `forward` is zero or parallel to `up`.
    static Quaternion LookRotation(Vector3 forward, Vector3 up = Vector3::Up());

    // Degrees from 0 to 360. In gimbal lock (x = ±90) z is 0.
    Vector3 ToEuler() const;
    friend Quaternion operator*(Quaternion a, Quaternion b);
    friend Vector3 operator*(Quaternion q, Vector3 v);
    constexpr bool operator==(const Quaternion&) const = default;
};
constexpr float Dot(Quaternion a, Quaternion b) { return a.x * b.x + a.y * b.y + a.z * b.z + a.w * b.w; }
Quaternion Normalize(Quaternion q);
Quaternion Inverse(Quaternion q);
// Spherical interpolation along the shorter arc; linear for nearly equal rotations.
Quaternion Slerp(Quaternion a, Quaternion b, float t);
float Angle(Quaternion a, Quaternion b); // degrees

// Affine 4×4 matrix: columns x, y and z hold the rotated and scaled axes, column t the position.
struct Matrix4 {
    Vector3 X{1, 0, 0}, Y{0, 1, 0}, Z{0, 0, 1}, T{0, 0, 0};

    static Matrix4 Trs(Vector3 position, Quaternion rotation, Vector3 scale);
    static Matrix4 Trs(Vector3 position, Quaternion rotation, float scale) {
        return Trs(position, rotation, {scale, scale, scale});
    }
    constexpr Vector3 Point(Vector3 p) const { return X * p.x + Y * p.y + Z * p.z + T; }
    constexpr Vector3 Direction(Vector3 d) const { return X * d.x + Y * d.y + Z * d.z; }
    Quaternion Rotation() const; // from the normalised axes
    Vector3 Scale() const;
    friend Matrix4 operator*(const Matrix4& a, const Matrix4& b);
    constexpr bool operator==(const Matrix4&) const = default;
};
// A matrix with a scale of 0 has no inverse; that axis is ignored then.
Matrix4 Inverse(const Matrix4& m);

struct Rect {
    float x = 0, y = 0, width = 0, height = 0;

    constexpr float Right() const { return x + width; }
    constexpr float Bottom() const { return y + height; }
    constexpr Vector2 Center() const { return {x + width / 2, y + height / 2}; }
    constexpr bool Contains(Vector2 p) const { return p.x >= x && p.y >= y && p.x < x + width && p.y < y + height; }
    constexpr bool Overlaps(const Rect& o) const {
        return x < o.Right() && o.x < Right() && y < o.Bottom() && o.y < Bottom();
    }
    Rect Intersect(const Rect& o) const; // empty if they don't overlap
    constexpr bool operator==(const Rect&) const = default;
};

struct Bounds {
    Vector3 Min, Max;

    static constexpr Bounds Around(Vector3 center, Vector3 extents) { return {center - extents, center + extents}; }
    constexpr Vector3 Center() const { return (Min + Max) * 0.5f; }
    constexpr Vector3 Size() const { return Max - Min; }
    constexpr bool Contains(Vector3 p) const {
        return p.x >= Min.x && p.y >= Min.y && p.z >= Min.z && p.x <= Max.x && p.y <= Max.y && p.z <= Max.z;
    }
    constexpr bool Overlaps(const Bounds& o) const {
        return Min.x <= o.Max.x && o.Min.x <= Max.x && Min.y <= o.Max.y && o.Min.y <= Max.y && Min.z <= o.Max.z &&
               o.Min.z <= Max.z;
    }
    constexpr bool operator==(const Bounds&) const = default;
};

// Darkens (negative steps) or lightens a colour and shifts its hue, as painters do: shadows towards violet, light
// towards yellow.
Color ShadeColor(Color color, float steps);

} // namespace Engine
