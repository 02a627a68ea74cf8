/*
 * Keeps one shared theme, with the header's defaults until Install overwrites it.
 */
#include "Engine/UI/Theme.h"

namespace Engine {

namespace {
Theme current;
}

const Theme& Theme::Current() { return current; }
void Theme::Install(const Theme& theme) { current = theme; }

} // namespace Engine
