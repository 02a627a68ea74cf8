#pragma once
// Placeholder text of an empty list:
//
//     dropItemAdapter inset=14  StorageItemAdapter ItemSize=196  WhenEmpty Words=nothing
//         nothing < NothingHere  TextLocalizer Entry=revive_loses_none

#include "Engine/UI/RecycledList.h"

namespace Game {

class WhenEmpty final : public Component {
public:
    Ref<Object> Words;
    REFLECT(WhenEmpty, Words)

    void Awake() override {
        auto& list = Owner().Require<RecycledList>();
        Words->SetActive(list.Count() == 0);
        counted = list.OnCountChanged.Subscribe([this](int, int now) { Words->SetActive(now == 0); });
    }

private:
    Subscription counted;
};

} // namespace Game
