/*
 * Reads the localization table character by character and collects each one that none of the fonts
 * in the assets folder can draw.
 */
#include "Engine/Render/Lettering.h"
#include "Engine/Data/Files.h"
#include "Engine/UI/RichText.h"

#include <filesystem>
#include <gtest/gtest.h>
#include <SDL2/SDL_ttf.h>

using namespace Engine;

// A machine without font packages shows all texts of the game.
TEST(Lettering, ShippedFontsCoverEveryText) {
    InstallFonts();
    std::vector<TTF_Font*> fonts;
    for (const auto& file : std::filesystem::directory_iterator("assets/fonts")) {
        // Files that SDL_ttf can't open are passed over.
        if (TTF_Font* font = TTF_OpenFont(file.path().c_str(), 20)) fonts.push_back(font);
    }
    std::set<char32_t> missing;
    const std::string texts = ReadFile("assets/localization/Default Table.csv");
    for (size_t at = 0; at < texts.size();) {
        const char32_t code = NextCharacter(texts, at);
        const bool isShown = std::ranges::any_of(fonts, [&](auto* font) { return TTF_GlyphIsProvided32(font, code); });
        // Line breaks and other control characters need no glyph. Without any font every other
        // character would count as missing.
        if (code >= ' ' && !isShown) missing.insert(code);
    }
    EXPECT_EQ(missing, std::set<char32_t>());
    for (TTF_Font* font : fonts) TTF_CloseFont(font);
}
