/*
 * Empties SDL's event queue once a frame and passes the events on as the interface's pointer, key
 * and text input, in the renderer's pixels. The constructor brings up SDL video, the window and
 * the renderer in this order, and the destructor takes them down in reverse. After the events,
 * Update takes over a changed size and switches text input on or off. Touch ids become small
 * finger numbers that stay the same from press to release.
 */
#include "Engine/Render/Window.h"

#include "Engine/Base/Error.h"
#include "Engine/Scene/Camera.h"
#include "Engine/UI/EventSystem.h"
#include "Engine/UI/Interface.h"

#include <SDL2/SDL.h>

namespace Engine {

namespace {

// Marks a free slot in `fingers`, so that the slots after it keep their numbers.
constexpr int64_t NoFinger = INT64_MIN;

// As high as the desktop allows, with the proportions of a phone.
SDL_Point ChooseSize() {
    SDL_Rect room{0, 0, 1080, 1920};
    SDL_GetDisplayUsableBounds(0, &room);
    // A usable height of 1040 gives a height of 956 and a width of 537; integer division rounds
    // down.
    int height = std::min(room.h * 92 / 100, 1920), width = height * 9 / 16;
    // On a narrow desktop the width is limited first and the height follows from it: 400 x 1000
    // gives 400 x 711.
    if (width > room.w) width = room.w, height = width * 16 / 9;
    return {width, height};
}

} // namespace

Window::Window(const std::string& title) {
    // Without these two hints SDL can report a touch as a mouse press too, and the reverse, so one
    // press would arrive twice.
    SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
    SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0");
    // SDL reads this hint when a texture is created, so it is set before the renderer exists.
    SDL_SetHint(SDL_HINT_RENDER_SCALE_QUALITY, "linear");
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) throw Error("There is no display: {0}", SDL_GetError());
    SDL_Point size = ChooseSize();
    window = SDL_CreateWindow(title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, size.x, size.y,
                              SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI);
    if (!window) throw Error("No window can be opened: {0}", SDL_GetError());
    renderer = std::make_unique<Renderer>(*window);
    TakeSize();
}

Window::~Window() {
    // The renderer draws into the window, so it has to go first; left to the member's own
    // destruction, it would outlive the window.
    renderer.reset();
    SDL_DestroyWindow(window);
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
}

void Window::TakeSize() {
    Vector2 size = renderer->Size();
    int width = 0;
    SDL_GetWindowSize(window, &width, nullptr);
    // 750 pixels on 375 points give a density of 2. The lower limit avoids a division by zero.
    density = size.x / static_cast<float>(std::max(width, 1));
    if (size == Interface::ScreenSize() && size == Camera::Screen()) return;
    Interface::SetScreen(size);
    Camera::SetScreen(size);
}

// The mouse is finger 0, like the first finger.
int Window::FingerOf(int64_t id, bool isDown) {
    auto known = std::find(fingers.begin(), fingers.end(), id);
    if (known == fingers.end()) {
        // A move or release of an unknown finger is dropped; a press takes the first free slot.
        // With ids 7 and 9 in slots 0 and 1, lifting 7 frees slot 0 for the next finger, while 9
        // stays 1.
        if (!isDown) return -1;
        known = std::find(fingers.begin(), fingers.end(), NoFinger);
        if (known == fingers.end()) known = fingers.insert(known, id);
        *known = id;
    }
    return static_cast<int>(known - fingers.begin());
}

void Window::TakeKey(int key, bool withControl) {
    auto& events = EventSystem::Current();
    switch (key) {
    case SDLK_BACKSPACE: return events.FeedKey(EKey::Backspace);
    case SDLK_DELETE: return events.FeedKey(EKey::Delete);
    case SDLK_LEFT: return events.FeedKey(EKey::Left);
    case SDLK_RIGHT: return events.FeedKey(EKey::Right);
    case SDLK_HOME: return events.FeedKey(EKey::Home);
    case SDLK_END: return events.FeedKey(EKey::End);
    case SDLK_RETURN:
    case SDLK_KP_ENTER: return events.FeedKey(EKey::Enter);
    case SDLK_AC_BACK:
    case SDLK_ESCAPE: return events.FeedKey(EKey::Escape);
    case SDLK_v:
        if (!withControl) return;
        if (char* text = SDL_GetClipboardText()) {
            events.FeedText(text);
            SDL_free(text);
        }
    }
}

bool Window::Update() {
    auto& events = EventSystem::Current();
    auto mouse = [&](PointerInput::EPhase phase, int x, int y) {
        events.Feed({phase, 0, Vector2{static_cast<float>(x), static_cast<float>(y)} * density});
    };
    SDL_Event event;
    while (SDL_PollEvent(&event)) {
        switch (event.type) {
        case SDL_QUIT: return false;
        case SDL_MOUSEBUTTONDOWN:
        case SDL_MOUSEBUTTONUP:
            if (event.button.button != SDL_BUTTON_LEFT) break;
            mouse(event.type == SDL_MOUSEBUTTONDOWN ? PointerInput::Down : PointerInput::Up, event.button.x,
                  event.button.y);
            break;
        case SDL_MOUSEMOTION: mouse(PointerInput::Move, event.motion.x, event.motion.y); break;
        case SDL_MOUSEWHEEL: {
            int x = 0, y = 0;
            SDL_GetMouseState(&x, &y);
            events.Feed({PointerInput::Wheel,
                         0,
                         Vector2{static_cast<float>(x), static_cast<float>(y)} * density,
                         {event.wheel.preciseX, event.wheel.preciseY}});
            break;
        }
        case SDL_FINGERDOWN:
        case SDL_FINGERMOTION:
        case SDL_FINGERUP: {
            int finger = FingerOf(event.tfinger.fingerId, event.type == SDL_FINGERDOWN);
            if (finger < 0) break;
            auto phase = event.type == SDL_FINGERDOWN ? PointerInput::Down
                         : event.type == SDL_FINGERUP ? PointerInput::Up
                                                      : PointerInput::Move;
            // Touch positions are shares of the window from 0 to 1, hence the full size here and
            // the density for the mouse.
            events.Feed({phase, finger, Vector2{event.tfinger.x, event.tfinger.y} * renderer->Size()});
            // Freed only after the release was fed, which still carries the number.
            if (phase == PointerInput::Up) fingers[static_cast<size_t>(finger)] = NoFinger;
            break;
        }
        case SDL_KEYDOWN: TakeKey(event.key.keysym.sym, event.key.keysym.mod & KMOD_CTRL); break;
        case SDL_TEXTINPUT: events.FeedText(event.text.text); break;
        case SDL_DROPFILE: // the way in which phones pass the link that opened the app
        case SDL_DROPTEXT:
            OnLink(event.drop.file);
            SDL_free(event.drop.file);
            break;
        case SDL_WINDOWEVENT:
            if (event.window.event == SDL_WINDOWEVENT_MINIMIZED) OnBackground(true);
            if (event.window.event == SDL_WINDOWEVENT_RESTORED) OnBackground(false);
            break;
        case SDL_RENDER_TARGETS_RESET:
        case SDL_RENDER_DEVICE_RESET: renderer->PaintAnew(); break;
        case SDL_APP_WILLENTERBACKGROUND: OnBackground(true); break;
        case SDL_APP_DIDENTERFOREGROUND: OnBackground(false); break;
        }
    }
    TakeSize();
    // Shows the phone's keyboard while a text field is selected.
    if (bool wanted = events.Selected() != nullptr; wanted != typing) {
        typing = wanted;
        wanted ? SDL_StartTextInput() : SDL_StopTextInput();
    }
    return true;
}

void Window::Draw() {
    renderer->Draw();
    EventSystem::Current().OnDrawn(renderer->IsInterfaceComplete());
}

} // namespace Engine
