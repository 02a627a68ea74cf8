/*
 * Pins down the text made from numbers, dates and spans, both for single values with a pattern and
 * for whole texts with placeholders. Each table pairs a pattern with its exact result, so a change
 * in rounding, signs or padding shows up here.
 */
#include "Engine/Base/Clock.h"
#include "Engine/Base/Error.h"

#include <gtest/gtest.h>

using namespace Engine;

// Number patterns as used in tables and screens.
TEST(Format, NumbersByPattern) {
    struct {
        // The argument remembers its type: 0.1f prints as 0.1 and not with the further digits it
        // would show as a double, and -1 in hexadecimal has the eight digits of a 32-bit number.
        FormatArg value;
        // Halves round away from zero, 2.5 to 3, and a negative number that rounds to zero loses
        // its sign. Patterns split by semicolons apply to positive, negative and zero values in
        // turn.
        std::string_view pattern, expected;
    } cases[] = {
        {12.345f, "0.##", "12.35"},
        {12.0, "0.##", "12"},
        {0.004, "0.##", "0"},
        {-0.004, "0.##", "0"},
        {-1.5, "0.#", "-1.5"},
        {7, "00", "07"},
        {123, "00", "123"},
        {1234567, "#,0", "1,234,567"},
        {0, "#,0", "0"},
        {0.5, "#.##", ".5"},
        {0.256, "0.0%", "25.6%"},
        {-3, "+0;-0;none", "-3"},
        {3, "+0;-0;none", "+3"},
        {0, "+0;-0;none", "none"},
        {2.5, "0", "3"},
        {99.995, "0.##", "100"},
        {1.25, "F1", "1.3"},
        {3.14159, "f0", "3"},
        {-0.001, "F1", "0.0"},
        {1234.5, "N0", "1,235"},
        {999999.5, "N0", "1,000,000"},
        {-1234.567, "N1", "-1,234.6"},
        {0.125, "P1", "12.5 %"},
        {5, "D2", "05"},
        {-5, "D2", "-05"},
        {255, "X2", "FF"},
        {10, "X2", "0A"},
        {-1, "X2", "FFFFFFFF"},
        {1234.5, "C", "¤1,234.50"},
        {0.1f, "", "0.1"},
        {0.1, "", "0.1"},
        {1e20, "", "1E+20"},
        {uint64_t(18446744073709551615ull), "", "18446744073709551615"},
        {std::numeric_limits<int64_t>::min(), "D2", "-9223372036854775808"},
        {std::numeric_limits<double>::infinity(), "0.##", "Infinity"},
    };
    for (auto& c : cases) EXPECT_EQ(FormatValue(c.value, c.pattern), c.expected) << c.pattern;
}

TEST(Format, TextsWithArguments) {
    // Doubled braces stand for literal ones, so {{{0}}} is a brace, the argument and another
    // brace.
    EXPECT_EQ(Format("{1} of {0:0.##}, {{{0}}}", 2.50f, "one"), "one of 2.5, {2.5}");
    EXPECT_EQ(Format("#{0:X2}{1:X2}{2:X2}", 255, 0, 16), "#FF0010");
    // The number after the comma is the least width: positive aligns right, negative left.
    EXPECT_EQ(Format("[{0,4}|{0,-4}]", 12), "[  12|12  ]");
    EXPECT_EQ(Format("{0} {1}", true, 'x'), "True x");
    // Invalid format strings are returned unchanged.
    for (auto wrong : {"{0", "0}", "{1}", "{a}", "{-1}", "{}", "{99999999999999999999}", "{0,99999999999}", "{0"})
        EXPECT_EQ(Format(wrong, 5), wrong);
}

TEST(Format, DatesAndSpans) {
    DateTime date(2025, 1, 5, 15, 4, 9, DateKind::Utc);
    struct {
        std::string_view pattern, expected;
    } dates[] = {{"yyyy-MM-dd HH:mm", "2025-01-05 15:04"},
                 {"MM/dd/yyyy HH:mm:ss", "01/05/2025 15:04:09"},
                 {"yyyyMMdd", "20250105"},
                 {"d MMM yy, h:mm tt", "5 Jan 25, 3:04 PM"},
                 {"dddd", "Sunday"},
                 {"yyyy-MM-ddTHH:mm:ssK", "2025-01-05T15:04:09Z"}};
    for (auto& c : dates) EXPECT_EQ(FormatValue(date, c.pattern), c.expected);

    // 26 hours and 65 seconds are 1 day, 2 hours, 1 minute and 5 seconds, so hh shows 02 and not
    // 26.
    TimeSpan span = TimeSpan::Hours(26) + TimeSpan::Seconds(65);
    struct {
        std::string_view pattern, expected;
    } spans[] = {
        {"hh\\:mm\\:ss", "02:01:05"}, {"mm\\m\\ ss\\s", "01m 05s"}, {"d' days'", "1 days"}, {"", "1.02:01:05"}};
    for (auto& c : spans) EXPECT_EQ(FormatValue(span, c.pattern), c.expected);
}
