#pragma once
// Addresses that lead into the game: a message or a web page opens it with one. `./play --link ADDRESS` does the same.
//
//     if (!Links::First().empty()) Follow(Links::First());         // the one that started the program
//     links = Links::Opened.Subscribe([this](const std::string& link) { Follow(link); });      // those that come later

#include "Engine/Async/Event.h"

namespace Engine {

class Links {
public:
    static const std::string& First();
    static inline Event<const std::string&> Opened;

    // By the program, which hears of them from the device. They come from outside: trust nothing in them.
    static void SetFirst(std::string link);
    static void Open(const std::string& link);
};

} // namespace Engine
