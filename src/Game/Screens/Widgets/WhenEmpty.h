#pragma once
// Placeholder text of an empty list:
//
//     friendAdapter inset=20  FriendAdapter ItemSize=150  Dressed  WhenEmpty Words=nobody
//         nobody < NothingHere  TextLocalizer Entry=friends_none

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
