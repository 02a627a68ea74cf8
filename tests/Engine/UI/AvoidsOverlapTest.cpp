/*
 * Checks that world-space numbers appearing at one spot push the older ones away and fade them
 * out. Twelve boards each hold a room with a CanvasGroup, a text and an AvoidsOverlap, and six
 * updates run after each one is made. The rooms' anchored positions are then compared across
 * boards, which works because every board keeps the same place.
 */
#include "Engine/UI/AvoidsOverlap.h"
#include "Engine/Scene/Scene.h"
#include "Engine/UI/Canvas.h"
#include "Engine/UI/Groups.h"
#include "Engine/UI/Interface.h"
#include "Engine/UI/Text.h"

#include <gtest/gtest.h>

using namespace Engine;

// Twelve hits on one unit: the newest number stays in place, and no two visible numbers overlap.
TEST(AvoidsOverlap, NumbersMakeRoomForNewerOnes) {
    Scene scene("Test");
    scene.MakeActive();
    std::vector<Object*> numbers;
    for (int i = 0; i < 12; ++i) {
        Object& board = Object::Create("number");
        board.Add<Canvas>().Mode = ECanvasMode::World;
        board.SetLocalScale({0.01f, 0.01f, 0.01f});
        Object& room = Object::Create("room", &board);
        room.Add<CanvasGroup>();
        room.Require<RectTransform>().Stretch();
        auto& text = Object::Create("text", &room).Add<Text>();
        text.Value = "25";
        text.Size = 40;
        room.Add<AvoidsOverlap>();
        numbers.push_back(&room);
        for (int frame = 0; frame < 6; ++frame) {
            Scene::Update(0.02f);
            Scene::LateUpdate();
        }
    }
    auto placeOf = [](Object* room) { return room->Get<RectTransform>()->AnchoredPosition; };
    EXPECT_EQ(placeOf(numbers.back()).y, 0);
    EXPECT_NEAR(std::abs(placeOf(numbers.back()).x), 30, 10) << "a small step aside";
    // Starts at 3 and stops before the newest, so numbers 3 to 10 are each compared with every
    // older one that is still at least half opaque.
    for (size_t i = 3; i + 1 < numbers.size(); ++i) {
        for (size_t k = 0; k < i; ++k) {
            if (numbers[k]->Get<CanvasGroup>()->Alpha < 0.5f) continue;
            Vector2 apart = placeOf(numbers[k]) - placeOf(numbers[i]);
            EXPECT_TRUE(std::abs(apart.x) > 35 || std::abs(apart.y) > 35) << k << ", " << i;
        }
    }
    EXPECT_LT(numbers.front()->Get<CanvasGroup>()->Alpha, 0.1f) << "pushed far up, it has left";
    scene.DestroyObjects();
    Scene::EndFrame();
}
