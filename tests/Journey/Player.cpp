/*
 * Plays the game without a screen, the way somebody with one thumb would. Start builds the
 * application on the player's folder and runs it to the first screen; after that, touches go in as
 * pointer events and time passes in steps of a fixed length through Frame. Most methods need a
 * running game, so Start comes first. Starting again closes the old game and opens a new one on
 * the same folder, which ends the life of references into the old one.
 */
#include "Journey/Player.h"

#include "Engine/Async/KeepAwake.h"
#include "Engine/Data/Preferences.h"
#include "Engine/Entities/Transform.h"
#include "Engine/Entities/Worlds.h"
#include "Engine/Scene/SceneManager.h"
#include "Engine/UI/EventSystem.h"
#include "Engine/UI/Joystick.h"
#include "Engine/UI/Testing.h"
#include "Game/Start/Installers/GameProjectInstaller.h"
#include "Game/Start/Installers/GameSceneDirector.h"
#include "Game/World/CommonSystems/Components.h"
#include "Kit/Localization/LocalizationService.h"
#include "Kit/Utilities/InjectionUtils.h"

#include <filesystem>
#include <thread>
#include <unistd.h>

using namespace Engine;
using namespace Engine::Testing;

// The process id keeps test processes that run at the same time out of each other's folder, which
// is deleted at the end.
Player::Player() : Player((std::filesystem::temp_directory_path() / Format("wayfar-player-{0}", ::getpid())).string()) {
    isKept = false;
}

Player::Player(std::string folder, bool isNew) : folder(std::move(folder)) {
    // The parameter of the same name has been moved from, so the member must be named with this.
    if (isNew) std::filesystem::remove_all(this->folder);
}

Player::~Player() {
    // The game goes before its folder. Close is not called here, so OnClose and the wait for the
    // last save happen only if somebody calls it before.
    game.reset();
    if (!isKept) std::filesystem::remove_all(folder);
}

void Player::Close() {
    if (!game) return;
    if (OnClose) OnClose();
    Application::SetInBackground(true);
    // Frames of length 0 let pending work go on without game time passing, and the sleep gives
    // other threads real time. The limit keeps a save that never ends from hanging the run.
    for (int i = 0; KeepAwake::IsNeeded() && i < 5000; ++i) { // the last save
        game->Frame(0);
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    game.reset();
}

void Player::Start() {
    Close();
    Options options;
    options.Headless = true;
    options.Data = folder;
    game = std::make_unique<Application>(options);
    Preferences::Shared().Set("EnableFTUE", IsShownTheWay ? 1 : 0);
    Game::InstallGame(game->Services());
    // After the game's own services are installed and before they start.
    if (InstallTools) InstallTools(game->Services());
    game->Services().Start();
    if (OnOpen) OnOpen();
    SceneManager::Load(Game::GameSceneDirector::LoadingScene).Forget();
    // Loading runs frames too, but is not to count as time played, so the clock is put back
    // afterwards.
    const float before = seconds;
    if (!Until([this] { return Sees("MainScreenView") || Sees("MainStoryFTUEScreenView"); }, 60))
        throw Error("The game does not begin");
    seconds = before;
    auto& localization = Get<Kit::LocalizationService>();
    for (const auto& language : localization.GetAvailableLanguages()) {
        // A Language that is not among the available ones leaves the game's choice as it is.
        if (language.LanguageCode == Language) localization.SetLocaleAsync(language);
    }
    if (OnStart) OnStart();
}

void Player::Frame() {
    const float frame = 1 / static_cast<float>(FramesPerSecond);
    game->Frame(frame);
    seconds += frame;
    if (EachFrame) EachFrame();
}

void Player::Wait(float seconds) {
    // Rounds up to whole frames: at 60 a second, 0.5 takes 30 frames and 0.01 takes one.
    for (int i = 0; i < seconds * static_cast<float>(FramesPerSecond); ++i) Frame();
}

void Player::Push(Vector2 way) {
    Object* touched = nullptr;
    // The first joystick that is shown wins, so the plain name comes last.
    for (const char* path : {"CombatBossScreenView/floatingJoystick", "DungeonScreenView/Joystick",
                             "MainScreenView/Joystick", "MainStoryFTUEScreenView/floatingJoystick", "Joystick"}) {
        if ((touched = FindShown(path))) break;
    }
    auto& stick = touched ? *touched->GetInChildren<Joystick>(true) : Find<Joystick>("Joystick");
    PointerEvent thumb;
    thumb.Position = {540, 1500};
    // No direction means letting go; it also keeps the division by the length below from meeting
    // zero.
    if (way == Vector2()) return stick.OnPointerUp(thumb);
    // The thumb goes down once, and later calls drag the same touch on.
    if (!stick.IsTouched()) stick.OnPointerDown(thumb);
    // Only the direction counts, as the thumb always moves 400 away: (3, 4) has length 5 and
    // becomes (240, -320).
    thumb.Position += Vector2{way.x, -way.y} * (400 / Length(way));
    stick.OnDrag(thumb);
}

// Walks straight at the place, taking aim anew at each check and ignoring height; it does not look
// for a way round obstacles.
bool Player::WalkTo(Vector3 place, float near, float seconds) {
    const bool arrived = Until(
        [&] {
            const Vector3 way = place - Place();
            const Vector2 flat{way.x, way.z};
            if (Length(flat) <= near) return true;
            Push(flat);
            return false;
        },
        seconds);
    // Lets go of the stick after a timeout as well, or the hero would walk on.
    Push({});
    return arrived;
}

void Player::Tap(std::string_view control) {
    Object* shown = nullptr;
    // Being shown is not enough: the tap also waits until the event system listens, for up to 10
    // seconds.
    if (!Until([&] { return (shown = FindShown(control)) && EventSystem::Current().IsListening(); }, 10))
        throw Error("There is no {0} to be tapped", control);
    Tap(*shown);
}

void Player::Tap(Object& control) {
    Press(control);
    Wait(0.5f);
    // Adds to the time played without running frames.
    seconds += Look;
}

static Vector2 MiddleOf(Object& object) { return object.Get<RectTransform>()->ScreenRect().Center(); }

void Player::TapWhatLiesOn(std::string_view control) {
    const Vector2 at = MiddleOf(FindControl(control));
    // The touch goes to a point on the screen, so it reaches what covers the control there.
    for (auto phase : {PointerInput::Down, PointerInput::Up}) EventSystem::Current().Feed({phase, 0, at});
    Wait(0.5f);
}

void Player::Carry(Object& thing, Object& onto) {
    const Vector2 from = MiddleOf(thing), to = MiddleOf(onto);
    EventSystem& touches = EventSystem::Current();
    touches.Feed({PointerInput::Down, 0, from});
    // Holds still before moving, then goes in ten steps with a frame after each, so that the game
    // sees a drag and not a jump.
    Wait(0.4f);
    for (int i = 1; i <= 10; ++i) {
        touches.Feed({PointerInput::Move, 0, from + (to - from) * (static_cast<float>(i) / 10)});
        Frame();
    }
    touches.Feed({PointerInput::Up, 0, to});
    Wait(0.5f);
}

bool Player::Sees(std::string_view control) const { return FindShown(control) != nullptr; }

World& Player::World() const { return *DefaultWorld(); }
Entity Player::Hero() const { return World().SingleOrNone<With<Game::CharacterTag>>(); }

// Without a hero this gives the origin, which callers cannot tell from a hero who stands there.
Vector3 Player::Place() const {
    const auto* place = World().Find<WorldTransform>(Hero());
    return place ? place->Value.T : Vector3();
}

Container& Player::Services() const { return Kit::InjectionUtils::GetCurrentContainer(); }
