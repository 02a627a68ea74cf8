/*
 * Hands text to SDL's clipboard once its video subsystem is running.
 */
#include "Engine/Render/Clipboard.h"

#include <SDL2/SDL.h>

namespace Engine {

void CopyToClipboard(const std::string& text) {
    if (SDL_WasInit(SDL_INIT_VIDEO)) SDL_SetClipboardText(text.c_str());
}

} // namespace Engine
