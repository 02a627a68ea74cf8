#pragma once
// A number or a word that springs from somebody in a fight: what a blow took, "Miss", gold that was picked up. The
// template's timeline lets it jump in and fade; who shows it moves it and takes it back.

#include "Engine/UI/Image.h"
#include "Engine/UI/Text.h"
#include "Foundation/REDIzar/ViewSystems/Popups.h"
#include "Game/World/CommonSystems/Hits.h"

namespace Game {

class FloatingHealthStatText final : public Component {
public:
    // By the tag of who is hurt or healed, from a number on: losses are negative.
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
    Ref<Object> crit;           // the mark of a critical blow
    Ref<Image> counterTypeIcon; // beside the number of a weapon whose kind matters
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

    void JumpAgain(); // it has grown

    void Awake() override;

    static std::string GetValueString(float value);

private:
    void Show(std::string_view text, Color color);
};

} // namespace Game
