#pragma once
// Every screen and popup of the game as a player sees it who has played for a while: each in all languages, on a small
// phone, a long one and a tablet.
//
//     LookAtAllScreens(player, [&](const std::string& name, Object&) { player.Picture(name + ".png"); });

#include "Journey/Player.h"

#include <functional>

void LookAtAllScreens(Player& player, const std::function<void(const std::string& name, Engine::Object& view)>& look,
                      std::string_view which = {}); // only those whose names have this in them

// Opens each of them once, in one language and at one size.
void OpenAllScreens(Player& player);

// As somebody in a hurry: asks for each of them twice, and goes back before it is there.
void RushThroughAllScreens(Player& player);
