/*
 * Checks the conventions that rotations, matrices, number conversion and random numbers rely on:
 * the order of turns, rounding, limits and which borders of a range can be reached. Geometry is
 * compared with a tolerance, whole numbers exactly.
 */
#include "Engine/Base/Math.h"
#include "Engine/Base/Random.h"

#include <gtest/gtest.h>

using namespace Engine;

// Euler angles survive the conversion to a quaternion and back, also in gimbal lock.
TEST(Turns, AnglesAreReadBack) {
    for (Vector3 angles : {Vector3{0, 0, 0},
                           {30, 40, 50},
                           {90, 0, 0},
                           {90, 35, 0},
                           {270, 200, 0},
                           {90, 35, 20},
                           {10, 180, 359},
                           {89.9f, 10, 20}}) {
        Quaternion turn = Quaternion::Euler(angles.x, angles.y, angles.z);
        Vector3 read = turn.ToEuler();
        // Compares the turns and not the angles, since different angles can mean the same turn. At
        // x = 90, y and z turn around the same axis, so (90, 35, 20) equals (90, 15, 0).
        EXPECT_LT(Angle(turn, Quaternion::Euler(read.x, read.y, read.z)), 0.2f)
            << angles.x << " " << angles.y << " " << angles.z;
    }
    // In gimbal lock the whole remaining turn has to be read as y, not be split with z.
    Vector3 down = Quaternion::Euler(90, 35, 0).ToEuler();
    EXPECT_NEAR(down.x, 90, 0.1);
    EXPECT_NEAR(down.y, 35, 0.1);
}

TEST(Turns, GoFirstAroundZThenXThenY) {
    // With y first, right would end up along the z axis, where the turn around z could no longer
    // lift it.
    Vector3 right = Quaternion::Euler(0, 90, 90) * Vector3::Right(); // z turns right to up, which y doesn't change
    EXPECT_NEAR(Length(right - Vector3::Up()), 0, 1e-5);
    EXPECT_NEAR(Length(Quaternion::Euler(90, 0, 0) * Vector3::Forward() + Vector3::Up()), 0, 1e-5);
    // The direction need not have length one: (3, 0, 4) has length 5 and gives (0.6, 0, 0.8).
    EXPECT_NEAR(Length(Quaternion::LookRotation({3, 0, 4}) * Vector3::Forward() - Vector3{0.6f, 0, 0.8f}), 0, 1e-5);
    // Neither a zero vector nor straight up has a heading, so both give no turn at all.
    EXPECT_EQ(Quaternion::LookRotation({}), Quaternion());
    EXPECT_EQ(Quaternion::LookRotation({0, 2, 0}), Quaternion());
}

TEST(Matrices, TakeThereAndBack) {
    Matrix4 there = Matrix4::Trs({1, 2, 3}, Quaternion::Euler(20, 130, 5), {2, 2, 2}) *
                    Matrix4::Trs({0, 1, 0}, Quaternion::Euler(0, 45, 0), {1, 3, 1});
    Vector3 point{4, -5, 6};
    EXPECT_NEAR(Length(Inverse(there).Point(there.Point(point)) - point), 0, 1e-4);
}

TEST(Numbers, SaturateAndRoundHalvesToEven) {
    // A plain cast of a value out of range is undefined in C++; these conversions stop at the
    // limits, cut off decimals and turn NaN into 0.
    EXPECT_EQ(ToInt(1e20), INT32_MAX);
    EXPECT_EQ(ToInt(-1e20), INT32_MIN);
    EXPECT_EQ(ToInt(-2.9), -2);
    EXPECT_EQ(ToInt(std::nan("")), 0);
    EXPECT_EQ(ToLong(1e30), INT64_MAX);
    EXPECT_EQ(RoundHalfEven(2.5, 0), 2);
    EXPECT_EQ(RoundHalfEven(3.5, 0), 4);
    // 0.125 is exact in binary and so a true half, which goes to the even digit 2.
    EXPECT_EQ(RoundHalfEven(0.125, 2), 0.12);
}

TEST(Chance, KeepsItsBordersAndItsSeed) {
    // Equal seeds give equal numbers only while both are asked for the same things in the same
    // order, so every call on a is matched by one on b.
    Random a(5), b(5);
    bool reached[3] = {};
    for (int i = 0; i < 1000; ++i) {
        int whole = a.NextInt(-1, 2);
        ASSERT_TRUE(whole >= -1 && whole < 2);
        reached[whole + 1] = true;
        EXPECT_EQ(whole, b.NextInt(-1, 2));
        float part = a.NextFloat(2, 3);
        // The upper border may be returned here, unlike for NextInt and NextDouble.
        EXPECT_TRUE(part >= 2 && part <= 3);
        EXPECT_EQ(part, b.NextFloat(2, 3));
        double unit = a.NextDouble();
        EXPECT_TRUE(unit >= 0 && unit < 1);
        b.NextDouble();
    }
    EXPECT_TRUE(reached[0] && reached[1] && reached[2]);
    EXPECT_EQ(a.NextInt(4, 4), 4);
    EXPECT_EQ(a.NextFloat(7, 7), 7);
}
