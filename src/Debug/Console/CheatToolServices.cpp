/*
 * Connects the console to the running game. Key events from SDL leave one key code in an atomic,
 * and Tick takes it once a frame to open, hide or drive the view. Tick also renews the hero's
 * health override while immortality is on. Signals about scene loading end immortality and keep
 * IsLoading up to date, which the console consults before it runs a command.
 */
#include "Debug/Console/CheatToolServices.h"

#include "Debug/Console/Commands.h"
#include "Debug/Console/ConsoleView.h"
#include "Engine/Entities/Worlds.h"
#include "Engine/UI/EventSystem.h"
#include "Foundation/REDIzar/StatSystems/Stats.h"
#include "Game/Rules/EventPasses/EventPassProvider.h"
#include "Game/World/CommonSystems/Components.h"
#include "Kit/UIModule/ScreenSignals.h"

#include <SDL2/SDL_events.h>

namespace Debug {

CheatToolServices::CheatToolServices(SignalBus& signals) {
    following += signals.Subscribe<StartLoadingNewSceneSignal>([this] {
        playerImmortalEnabled = false;
        IsLoading = true;
    });
    following += signals.Subscribe<FinishLoadingNewSceneSignal>([this] { IsLoading = false; });
    SDL_AddEventWatch(&HearKey, this);
}

// Takes the same function and pointer as the registration, since SDL finds the watch by this pair.
void CheatToolServices::Dispose() { SDL_DelEventWatch(&HearKey, this); }

// SDL may call this on another thread, so it only stores the key. A second key in the same frame
// replaces the first.
int CheatToolServices::HearKey(void* self, SDL_Event* event) {
    if (event->type != SDL_KEYDOWN) return 0;
    const int pressed = event->key.keysym.sym;
    if (pressed == SDLK_F1 || pressed == SDLK_UP || pressed == SDLK_DOWN || pressed == SDLK_TAB)
        static_cast<CheatToolServices*>(self)->key = pressed;
    return 0;
}

void CheatToolServices::Tick() {
    if (playerImmortalEnabled) SyncPlayerImmortalState();
    const auto& touches = EventSystem::Current().Touches();
    const auto down = std::ranges::count_if(
        touches, [](const Touch& touch) { return touch.Phase != Touch::Ended && touch.Phase != Touch::Canceled; });
    const int pressed = key.exchange(0);
    // The third finger toggles in the frame it lands; fingers held down afterwards don't toggle
    // again.
    if (pressed == SDLK_F1 || (down == 3 && EventSystem::Current().PressedThisFrame())) Toggle();
    if (!view || !view->Owner().IsActive()) return;
    if (pressed == SDLK_TAB) view->Complete();
    if (pressed == SDLK_UP) view->Recall(-1);
    if (pressed == SDLK_DOWN) view->Recall(1);
}

void CheatToolServices::Toggle() {
    if (!view)
        view = ConsoleView::Create();
    else
        view->Owner().SetActive(!view->Owner().IsActive());
}

void CheatToolServices::PlayerImmortal(bool enabled) {
    playerImmortalEnabled = enabled;
    SyncPlayerImmortalState();
    Log::Info("[CheatTool] Player immortal {0}.", enabled ? "enabled" : "disabled");
}

// Writes only on a change: with a maximum of 500 and no override, -1 differs from 500 and 500 is
// set; the next frame finds 500 and edits nothing. When disabled, -1 ends the override.
void CheatToolServices::SyncPlayerImmortalState() const {
    World* world = DefaultWorld();
    const Entity hero = world ? world->SingleOrNone<With<CharacterTag>>() : Entity();
    const StatHashMap* stats = hero ? world->Find<StatHashMap>(hero) : nullptr;
    const StatDataElement* health = stats ? stats->Find(StatName::Health) : nullptr;
    const StatDataElement* most = stats ? stats->Find(StatName::MaxHealth) : nullptr;
    if (!health) return;
    if (playerImmortalEnabled && (!most || health->CurrentValue() <= 0)) return; // a dead hero has to be revived first
    const float wanted = playerImmortalEnabled ? most->CurrentValue() : -1;
    if (health->OverrideValue.value_or(-1) != wanted)
        world->Edit<StatHashMap>(hero).Find(StatName::Health)->SetOverrideValue(wanted);
}

void CheatToolServices::RefreshAllEventPasses() {
    Get<NewbieEventProvider>().RefreshQuests();
    Fire<RefreshNewbieEventButtonSignal>();
    Get<ElitePassProvider>().RefreshQuests();
    Fire<RefreshElitePassSignal>();
}

} // namespace Debug
