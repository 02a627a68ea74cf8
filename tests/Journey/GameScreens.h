#pragma once
// List of all screens and popups, and how to open them, for Screens.cpp.

#include "Engine/UI/Testing.h"
#include "Journey/Player.h"
#include "Kit/UIModule/ScreenManager.h"

struct GameScreen {
    std::string Name;
    std::function<void(Player& player)> Open;
    bool IsPage = false; // a tab or popup within another screen
};

template<class P, class... Model> GameScreen Opens(std::string name, Model... model) {
    return {std::move(name),
            [=](Player& player) { player.Get<Kit::ScreenManager>().OpenScreen<P>(model...).Forget(); }};
}
// A screen whose model depends on the player's data.
template<class P, class F> GameScreen Shows(std::string name, F model) {
    return {std::move(name),
            [=](Player& player) { player.Get<Kit::ScreenManager>().OpenScreen<P>(model(player)).Forget(); }};
}
// A screen or popup that opens when `button` of another screen is pressed.
inline GameScreen Then(GameScreen screen, std::string name, std::string button) {
    return {std::move(name),
            [=](Player& player) {
                screen.Open(player);
                player.Wait(0.3f); // an earlier tap in the same place would make this one a double tap
                player.Tap(button);
            },
            true};
}

std::vector<GameScreen> ScreensOfTown();
std::vector<GameScreen> ScreensOfShop(); // includes passes and mails
