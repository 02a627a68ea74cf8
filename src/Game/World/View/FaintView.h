#pragma once
// The hero may fall soon: his bar beats and is red, and the edge of the screen glows in the same beat. On his view.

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
    float beat = 0; // seconds since the last one began
    bool isFaint = false;
};

} // namespace Game
