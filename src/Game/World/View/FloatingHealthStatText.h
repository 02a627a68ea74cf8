#pragma once
// Floating combat text: damage, "Miss", collected gold. The template's timeline animates it;
// ShowFloatingHealthTextSystem moves it and returns it to the pool.

#include "Engine/UI/Image.h"
#include "Engine/UI/Text.h"
#include "Foundation/REDIzar/ViewSystems/Popups.h"
#include "Game/World/CommonSystems/Hits.h"

namespace Game {

class FloatingHealthStatText final : public Component {
public:
    // Colours by the target's tag and by value; damage is negative.
    struct ObjectColor {
        std::string Object;
        std::vector<Element<Color>> colors;
        REFLECT(ObjectColor, Object, colors)
    };
    struct CounterTypeSprite {
        Game::CounterType CounterType = Game::CounterType::Slash;
        Name Icon;
        REFLECT(CounterTypeSprite, CounterType, Icon)
    };

    Ref<Text> tmpText;
    Ref<Object> crit;           // sign of a critical hit
    Ref<Image> counterTypeIcon; // beside the number, for weapons with a damage type
    std::vector<ObjectColor> colors;
    std::vector<CounterTypeSprite> counterTypeSprites;
    OrderedMap<std::string, Color> statusEffectColors; // others are white
    Color critColors, missColors, goldColors, expColors, strongHitColor{0, 1, 0, 1}, weakHitColor{1, 0, 0, 1};
    REFLECT(FloatingHealthStatText, tmpText, crit, counterTypeIcon, colors, counterTypeSprites, statusEffectColors,
            critColors, missColors, goldColors, expColors, strongHitColor, weakHitColor)

    void Show(Name objectTag, float value);
    void ShowCounterHit(Name objectTag, float value, CounterType type, CounterHitResult result);
    void ShowCritical(float value);
    void ShowMiss(std::string_view text) { Show(text, missColors); }
    void ShowBlocked(std::string_view text) { Show(text, missColors); }
    void ShowExp(float value) { Show(Format("<sprite name=EXP> {0}", value), expColors); }
    void ShowGold(float value) { Show(Format("<sprite name=Gold> {0}", value), goldColors); }
    void ShowStatusEffect(std::string_view name);

    void JumpAgain(); // restarts the animation when the number has grown

    void Awake() override;

    static std::string GetValueString(float value);

private:
    void Show(std::string_view text, Color color);
};

} // namespace Game
