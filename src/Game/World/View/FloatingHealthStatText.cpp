/*
 * Fills a floating text with a number or a word and picks its colour by target, counter result or
 * kind of event. The public variants end in the private Show, which also hides the crit sign and
 * the type icon, so a variant that needs one of them switches it on after that call. The colour
 * lists are prepared in Awake and looked up by tag and signed value.
 */
#include "Game/World/View/FloatingHealthStatText.h"

#include "Engine/Animation/Timeline.h"
#include "Kit/Localization/StringTables.h"

namespace Game {

void FloatingHealthStatText::Awake() {
    for (ObjectColor& object : colors) ListExtensions::Init(object.colors);
}

// One decimal below 1, none above.
std::string FloatingHealthStatText::GetValueString(float value) {
    // -0.4 keeps its decimal, while 25 goes through ToInt. Adding 0.f turns a negative zero into a
    // plain zero, which has no minus sign.
    return std::abs(value) < 1 ? Format("{0:f1}", value + 0.f) : Format("{0}", ToInt(value));
}

void FloatingHealthStatText::Show(std::string_view text, Color color) {
    tmpText->Value = text;
    tmpText->Color = color;
    // Texts are reused, so signs left on by an earlier use are hidden here.
    if (crit) crit->SetActive(false);
    if (counterTypeIcon) counterTypeIcon->Owner().SetActive(false);
}

void FloatingHealthStatText::Show(Name objectTag, float value) {
    // A tag that isn't listed, or has no colours, keeps the text's current colour. The colour is
    // looked up by the signed value even where the number is shown without its sign.
    auto object = std::ranges::find(colors, objectTag.View(), &ObjectColor::Object);
    const bool known = object != colors.end() && !object->colors.empty();
    // Only the hero's losses have a minus sign.
    Show(GetValueString(objectTag == "Character" ? value : std::abs(value)),
         known ? ListExtensions::Get(object->colors, value) : tmpText->Color);
}

void FloatingHealthStatText::ShowCounterHit(Name objectTag, float value, CounterType type, CounterHitResult result) {
    auto kind = std::ranges::find(counterTypeSprites, type, &CounterTypeSprite::CounterType);
    // A neutral hit, or a type without an entry in the list, looks like an ordinary one.
    if (result == CounterHitResult::Neutral || kind == counterTypeSprites.end()) return Show(objectTag, value);
    const bool isStrong = result == CounterHitResult::Strong;
    // A strong hit of -25 becomes "25" followed by the smaller power_up sprite.
    Show(Format("{0}<size=60%><sprite name=\"{1}\">", GetValueString(std::abs(value)),
                isStrong ? "power_up" : "power_down"),
         isStrong ? strongHitColor : weakHitColor);
    if (!counterTypeIcon) return;
    counterTypeIcon->Sprite = kind->Icon;
    counterTypeIcon->Owner().SetActive(true);
}

void FloatingHealthStatText::ShowCritical(float value) {
    Show(GetValueString(value), critColors);
    if (crit) crit->SetActive(true);
}

void FloatingHealthStatText::ShowStatusEffect(std::string_view name) {
    // The raw name serves as the fallback when there is no translation.
    auto color = statusEffectColors.find(name);
    Show(LocalizationHelper::GetLocalizedStringWithFallback(DefaultTable, Format("status_effect_{0}", name), name),
         color != statusEffectColors.end() ? color->second : Color::White());
}

void FloatingHealthStatText::JumpAgain() {
    if (auto* timeline = Owner().Get<TimelinePlayer>()) timeline->SetTime(0.03f);
}

} // namespace Game
