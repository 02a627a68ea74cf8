#pragma once
// Automatic player: runs the whole game without a window and controls it with touches, as a person does. Frames have a
// fixed length, so ten minutes of play take seconds, and results are reproducible.
//
//     Player player("/tmp/journey");
//     player.Start();
//     player.WalkTo({0, 0, -27});
//     player.Tap("BtnInventory");
//     player.Picture("pack.png");

#include "Engine/Application/Application.h"
#include "Engine/Base/Math.h"
#include "Engine/Entities/World.h"
#include "Engine/Scene/Object.h"

#include <functional>

class Player {
public:
    Player(); // with a temporary folder of its own
    // Saves are kept in the folder; `isNew` deletes those that are there.
    explicit Player(std::string folder, bool isNew = true);
    ~Player();

    void (*InstallTools)(Engine::Container&) = nullptr; // adds services of the development build
    bool IsShownTheWay = false; // plays the opening story and tutorials; otherwise starts in town
    void Start();               // starts or restarts the program, and waits until the game can be played
    void Close();               // puts the program into the background, waits for the save, and ends it
    std::function<void()> OnOpen, OnStart, OnClose; // OnOpen: before the save is loaded
    void Wait(float seconds);
    int FramesPerSecond = 60;        // 30 is faster, and precise enough for balancing
    std::function<void()> EachFrame; // called after each frame
    std::string Language;            // code such as "vi"; empty: English
    template<class F> bool Until(F&& there, float seconds) {
        for (const float end = Minutes() * 60 + seconds; Minutes() * 60 < end;) {
            if (there()) return true;
            Frame();
        }
        return there();
    }

    void Push(Engine::Vector2 way); // moves the joystick; {} releases it
    bool WalkTo(Engine::Vector3 place, float near = 1, float seconds = 60);
    void Tap(std::string_view control); // waits until it can be tapped
    void Tap(Engine::Object& control);
    void TapWhatLiesOn(std::string_view control);            // touches its centre, whichever control is on top there
    void Carry(Engine::Object& thing, Engine::Object& onto); // drags `thing` after a long press, and drops it on `onto`
    bool Sees(std::string_view control) const;

    Engine::World& World() const;
    Engine::Entity Hero() const;
    Engine::Vector3 Place() const;
    template<class T> T& Get() { return Services().Resolve<T>(); }
    float Minutes() const { return seconds / 60; } // of play without loading; each tap counts 1.5 s for reading
    void Picture(const std::string& file) {        // nothing before Start
        if (game) game->SavePicture(file);
    }

private:
    void Frame();
    Engine::Container& Services() const;

    std::string folder;
    bool isKept = true; // the folder isn't deleted by the destructor
    std::unique_ptr<Engine::Application> game;
    float seconds = 0;
    static constexpr float Look = 1.5f; // seconds to read and choose before a tap
};
