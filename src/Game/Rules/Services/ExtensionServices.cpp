/*
 * Stateless helpers that turn raw values into colours, texts and positions for display, and
 * replace input out of range with a usable value.
 */
#include "Game/Rules/Services/ExtensionServices.h"

#include "Engine/Base/Clock.h"
#include "Kit/Localization/StringTables.h"

namespace Game {

Color ExtensionServices::ConvertStringToColor(std::string_view code) {
    return ParseColor(code).value_or(Color{1, 1, 1, 1});
}

std::string ExtensionServices::UpdateTimerText(float seconds) {
    const TimeSpan left = TimeSpan::Seconds(std::max(seconds, 0.f));
    // Just the minute and second parts are printed, so 3700 seconds give 01:40.
    return Format("{0:D2}:{1:D2}", left.Minute(), left.Second());
}

std::string ExtensionServices::RarityName(Rarity rarity) {
    return Localized(Format("rarity_name_{0}", EnumText(rarity)));
}

Vector3 ExtensionServices::GetSurroundObjectPosition(Vector3 center, float radius, int order, int total) {
    // Order 1 of 4 is a quarter turn, towards +Z. A total of 0 counts as 1 to avoid dividing by
    // zero.
    const float angle = static_cast<float>(order) * 2 * Pi / static_cast<float>(std::max(total, 1));
    return center + Vector3{std::cos(angle), 0, std::sin(angle)} * radius;
}

} // namespace Game
