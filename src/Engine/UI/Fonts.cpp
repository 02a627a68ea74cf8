/*
 * Supplies the measures for text layout: a built-in estimate by kind of character, until Install
 * puts other metrics in its place. Current returns the installed ones, and Version lets holders of
 * a finished layout notice the change.
 */
#include "Engine/UI/Fonts.h"

namespace Engine {

namespace {

// Average widths of a sans-serif font, accurate to a few percent.
class PlainMetrics final : public FontMetrics {
public:
    float Advance(Name, char32_t code, bool bold) const override {
        float width = Width(code);
        return bold && width > 0 ? width * 1.06f : width;
    }
    float Ascent(Name) const override { return 0.93f; }
    float Descent(Name) const override { return 0.24f; }
    float LineHeight(Name) const override { return 1.17f; }

private:
    static float Width(char32_t code) {
        // Control characters, combining marks, zero-width characters and the emoji variation
        // selector take no room.
        if (code < 0x20 || (code >= 0x300 && code < 0x370) || code == 0x200B || code == 0x200D || code == 0xFE0F)
            return 0;
        if (code >= 0x1100 &&
            (code <= 0x115F || (code >= 0x2E80 && code <= 0xD7A3) || (code >= 0xF900 && code <= 0xFAFF) ||
             (code >= 0xFE30 && code <= 0xFF60) || code >= 0x1F300)) {
            return 1;
        }
        // Must precede the casts to char below, which would cut larger codes down to unrelated
        // letters.
        if (code > 0x7E) return 0.58f;
        static constexpr std::string_view narrow = " !'(),-./:;I[\\]`fijlrt|", wide = "%@MWmw";
        if (narrow.find(static_cast<char>(code)) != std::string_view::npos) return 0.3f;
        if (wide.find(static_cast<char>(code)) != std::string_view::npos) return 0.86f;
        return code >= 'A' && code <= 'Z' ? 0.67f : 0.56f;
    }
};

const PlainMetrics plain;
const FontMetrics* installed = &plain;
uint32_t version = 1;

} // namespace

void FontMetrics::Install(const FontMetrics* metrics) {
    // Only the pointer is kept, so the metrics must outlive their installation.
    installed = metrics ? metrics : &plain;
    ++version;
}
const FontMetrics& FontMetrics::Current() { return *installed; }
uint32_t FontMetrics::Version() { return version; }

} // namespace Engine
