#pragma once
// What the program was asked for when it was started.

#include "Engine/Base/Math.h"

namespace Engine {

struct Options {
    bool Headless = false;     // no window, no sound; frames of 1/60 s, one after the other as fast as they go
    int Frames = 0;            // ends after so many; 0: when the player ends it, or after some when there is no window
    std::string Shot;          // the last frame goes into this picture
    std::string Data;          // the player's folder, instead of the usual one
    std::string Cloud;         // the folder that stands for the cloud, when several devices share it
    std::string Scene;         // to begin with
    std::string Link;          // that opened the game (Engine/Services/Links.h)
    std::optional<Vector2> At; // x and z of whom its eye follows
    bool Profile = false;      // tells at the end what the time went into
    bool Help = false;

    // What makes no sense throws an Error of one line.
    static Options Read(std::span<const char* const> arguments);
    static std::string Usage();
};

} // namespace Engine
