#pragma once
// Opens all screens and popups with the data of an advanced player: in all languages, on a small phone, a long one and a
// tablet.
//
//     LookAtAllScreens(player, [&](const std::string& name, Object&) { player.Picture(name + ".png"); });

#include "Journey/Player.h"

#include <functional>

void LookAtAllScreens(Player& player, const std::function<void(const std::string& name, Engine::Object& view)>& look,
                      std::string_view which = {}); // only screens whose names contain this

// Opens each of them once, in one language and at one size.
void OpenAllScreens(Player& player);

// Requests each of them twice, and goes back before it is open.
void RushThroughAllScreens(Player& player);
