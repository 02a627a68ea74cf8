#pragma once
// Low-health warning below 20 %: pulsing red bar, glowing edge of the screen. On the hero's view.

#include "Engine/UI/Image.h"
#include "Foundation/REDIzar/ViewSystems/StatView.h"

namespace Game {

class FaintView final : public OnStatChangeExecutor {
public:
    REFLECT(FaintView)

    std::span<const Name> StatNames() const override;
    void InitStatView(const StatDataElement& stat) override;
    void UpdateStatView(const StatDataElement& stat, float) override { InitStatView(stat); }
    void Update() override;
    void OnDisable() override;

private:
    void Show(bool isNow);

    Ref<Image> bar;
    Color healthy;
    Vector3 plainScale;
    float health = 0, most = 0;
    float beat = 0; // seconds since the last pulse began
    bool isFaint = false;
};

} // namespace Game
