// Rich text: tags and line breaking.
#include "Engine/UI/RichText.h"

#include <gtest/gtest.h>

using namespace Engine;

namespace {

// Feeds short strings to the tag reader and the line breaker. Pieces turns a text into styled
// pieces, one for each character, picture or spacing tag; Lines breaks them at a width and joins
// the characters of each line again. Both steps have to get the same style.
std::vector<TextPiece> Pieces(std::string_view text, TextStyle style = {}) {
    std::vector<TextPiece> pieces;
    ReadPieces(text, style, pieces);
    return pieces;
}

std::vector<std::string> Lines(std::string_view text, float width) {
    TextStyle style;
    auto pieces = Pieces(text, style);
    std::vector<TextLine> lines;
    BreakLines(pieces, style, width, lines);
    std::vector<std::string> texts;
    for (auto& line : lines) {
        std::string& words = texts.emplace_back();
        for (int i = line.First; i < line.Last; ++i) AppendCharacter(words, pieces[i].Code);
        // Only a line of a single piece may be too wide, since it can't be broken further. A width
        // of 0 or less sets no limit.
        EXPECT_TRUE(width <= 0 || line.Width <= width + 0.1f || line.Last - line.First == 1) << words;
    }
    return texts;
}

} // namespace

TEST(RichText, TagsStyleWhatTheyEnclose) {
    auto pieces =
        Pieces("a<b>b</b><color=#FF0000>r<color=white>w</color>r</color><size=50%>s</size><sprite name=\"boss\">");
    // Of the tags only the sprite makes a piece: a, b, r, w, r, s and the picture.
    ASSERT_EQ(pieces.size(), 7u);
    EXPECT_TRUE(!pieces[0].Bold && pieces[1].Bold && !pieces[2].Bold);
    EXPECT_EQ(pieces[2].Color, (Color{1, 0, 0, 1}));
    EXPECT_EQ(pieces[3].Color, Color::White());
    // The inner closing tag returns to red, not to the default color.
    EXPECT_EQ(pieces[4].Color, (Color{1, 0, 0, 1}));
    // Half of the default size, 36; the quarter em below is 9 for the same reason.
    EXPECT_FLOAT_EQ(pieces[5].Size, 18);
    EXPECT_EQ(pieces[6].Kind, TextPiece::Picture);
    EXPECT_EQ(pieces[6].Sprite, Name("boss"));

    pieces = Pieces("<pos=55%>x<space=0.25em>y");
    EXPECT_EQ(pieces[0].Kind, TextPiece::Position);
    // A position is kept as a fraction, a space as a finished width.
    EXPECT_FLOAT_EQ(pieces[0].Width, 0.55f);
    EXPECT_FLOAT_EQ(pieces[2].Width, 9);
}

// Unknown tags stay visible, so that a typing mistake loses no text.
TEST(RichText, WhatIsNoTagStaysVisible) {
    for (const char* text : {"1 < 2", "<smile>", "a <color=nonsense>b", "<size=>", "<", "<>"}) {
        EXPECT_EQ(PlainText(text), text);
    }
    // The byte FF is never valid in UTF-8 and becomes the replacement character U+FFFD.
    EXPECT_EQ(PlainText("<b>5</b>/10<br>\xFF!"), "5/10\n\xEF\xBF\xBD!");
    TextStyle plain;
    plain.Rich = false;
    EXPECT_EQ(Pieces("<b>x", plain).size(), 4u);
}

TEST(RichText, LinesBreakWhereReadersExpectIt) {
    using Words = std::vector<std::string>;
    EXPECT_EQ(Lines("one two three", 0), (Words{"one two three"}));
    // The space stays at the end of its line, as do the hyphen and the newlines below.
    EXPECT_EQ(Lines("one two three", 150), (Words{"one two ", "three"}));
    EXPECT_EQ(Lines("well-known words", 130), (Words{"well-", "known ", "words"}));
    // A newline at the end opens one more, empty line.
    EXPECT_EQ(Lines("a\n\nb\n", 500), (Words{"a\n", "\n", "b\n", ""}));
    EXPECT_EQ(Lines("冒険冒険", 80), (Words{"冒険", "冒険"}));
    EXPECT_EQ(Lines("mmmmmmmm", 100).size(), 3u); // one long word
    EXPECT_EQ(Lines("wide", 1).size(), 4u);       // narrower than any character: must still terminate
    EXPECT_EQ(Lines("", 100).size(), 1u);
}
