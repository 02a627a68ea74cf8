#pragma once
// Command line options of the program.

#include "Engine/Base/Math.h"

namespace Engine {

struct Options {
    bool Headless = false;     // no window and no sound; frames of 1/60 s, as fast as possible
    int Frames = 0;            // ends after this many; 0: when the player quits, headless after FramesWithoutWindow
    std::string Shot;          // file for a picture of the last frame
    std::string Data;          // profile folder with saves and preferences, instead of the default one
    std::string Cloud;         // folder that plays the cloud, for several devices to share
    std::string Scene;         // first scene, instead of the game's own
    std::string Link;          // deep link that opened the game (Engine/Services/Links.h)
    std::optional<Vector2> At; // ground position (x, z) at which the camera starts
    bool Profile = false;      // logs the average time of each step and system at the end
    bool Help = false;

    // Throws an Error of one line for invalid arguments.
    static Options Read(std::span<const char* const> arguments);
    static std::string Usage();
};

} // namespace Engine
