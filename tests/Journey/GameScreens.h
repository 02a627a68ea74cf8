#pragma once
// The list of all screens, for Screens.cpp: each has a name and is opened as the game opens it.

#include "Engine/UI/Testing.h"
#include "Journey/Player.h"
#include "Kit/UIModule/ScreenManager.h"

struct GameScreen {
    std::string Name;
    std::function<void(Player& player)> Open;
    bool IsPage = false; // of a screen that is open
};

template<class P, class... Model> GameScreen Opens(std::string name, Model... model) {
    return {std::move(name),
            [=](Player& player) { player.Get<Kit::ScreenManager>().OpenScreen<P>(model...).Forget(); }};
}
// What it shows is the player's own.
template<class P, class F> GameScreen Shows(std::string name, F model) {
    return {std::move(name),
            [=](Player& player) { player.Get<Kit::ScreenManager>().OpenScreen<P>(model(player)).Forget(); }};
}
inline GameScreen Then(GameScreen screen, std::string name, std::string button) {
    return {std::move(name),
            [=](Player& player) {
                screen.Open(player);
                player.Tap(button);
            },
            true};
}

std::vector<GameScreen> ScreensOfTown();
std::vector<GameScreen> ScreensOfShop(); // and of passes and letters
