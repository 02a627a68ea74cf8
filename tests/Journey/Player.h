#pragma once
// Somebody who plays the game without a window, as a person does: he walks with the stick, taps what he sees, and waits.
// Time is driven, so ten minutes of play take seconds, and the same journey goes the same way every time.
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
    Player(); // his folder goes with him, and no other program has the same
    // His progress is kept in the folder; `isNew` forgets what is there.
    explicit Player(std::string folder, bool isNew = true);
    ~Player();

    void (*InstallTools)(Engine::Container&) = nullptr; // that the players' game does not have
    bool IsShownTheWay = false; // begins with the story, and is shown each thing once; else he wakes by the fire
    void Start();               // or again, as after closing the program; until he can play
    void Close();               // as whoever puts the phone away: it saves
    std::function<void()> OnOpen, OnStart, OnClose; // OnOpen: nothing has been read yet
    void Wait(float seconds);
    int FramesPerSecond = 60;        // half of it is enough for who only wants to know how it ends
    std::function<void()> EachFrame; // somebody who looks on, or helps
    std::string Language;            // of his phone, such as "vi"; English without
    template<class F> bool Until(F&& there, float seconds) {
        for (const float end = Minutes() * 60 + seconds; Minutes() * 60 < end;) {
            if (there()) return true;
            Frame();
        }
        return there();
    }

    void Push(Engine::Vector2 way); // the stick; nothing lets it go
    bool WalkTo(Engine::Vector3 place, float near = 1, float seconds = 60);
    void Tap(std::string_view control); // waits until it can be tapped
    void Tap(Engine::Object& control);
    void TapWhatLiesOn(std::string_view control);
    void Carry(Engine::Object& thing, Engine::Object& onto); // takes it up with a long touch, and puts it there
    bool Sees(std::string_view control) const;

    Engine::World& World() const;
    Engine::Entity Hero() const;
    Engine::Vector3 Place() const;
    template<class T> T& Get() { return Services().Resolve<T>(); }
    float Minutes() const { return seconds / 60; } // played, loading not counted; he looks before he taps
    void Picture(const std::string& file) {        // none before the game has begun
        if (game) game->SavePicture(file);
    }

private:
    void Frame();
    Engine::Container& Services() const;

    std::string folder;
    bool isKept = true; // the folder, when he goes
    std::unique_ptr<Engine::Application> game;
    float seconds = 0;
    static constexpr float Look = 1.5f; // seconds that a person needs to read and choose
};
