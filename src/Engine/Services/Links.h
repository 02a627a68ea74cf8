#pragma once
// Deep links: addresses that open the game from a message or a web page. `./play --link ADDRESS` simulates one.
//
//     if (!Links::First().empty()) Follow(Links::First());         // the link that started the program
//     links = Links::Opened.Subscribe([this](const std::string& link) { Follow(link); });      // later links

#include "Engine/Async/Event.h"

namespace Engine {

class Links {
public:
    static const std::string& First();
    static inline Event<const std::string&> Opened;

    // Called by the application. Links come from outside: validate everything in them.
    static void SetFirst(std::string link);
    static void Open(const std::string& link);
};

} // namespace Engine
