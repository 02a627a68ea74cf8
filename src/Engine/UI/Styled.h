#pragma once
// Controls as the theme paints them, for everything that is made by code: the plain layout of screens without a file,
// lists that unfold, tools of developers.

#include "Engine/UI/Control.h"

namespace Engine {

class Button;
class Image;
class Text;

enum class ETone : uint8_t { Plain, Accent, Good, Danger, Quiet };

namespace Styled {

// New children of `parent`. The rectangle fills it until told otherwise.
RectTransform& Box(Object& parent, std::string_view name);
Image& Area(Object& parent, std::string_view name, Color color, float radius = 0);
// A panel that floats above its surroundings: its shadow lies behind everything else of the parent.
Image& Panel(Object& parent, Color color, float radius);
Text& Label(Object& parent, std::string_view name, std::string_view text, float size = 0, Color color = {});
Button& MakeButton(Object& parent, std::string_view name, std::string_view label, ETone tone = ETone::Plain);

// Gives a control what it needs to be seen and used: the parts that it has no references to yet.
void Dress(Object& object, std::string_view label, ETone tone = ETone::Plain);

// "txtEnemyCount" → "Enemy count", "mailListAdapter" → "Mail"
std::string ReadableName(std::string_view field);

} // namespace Styled

} // namespace Engine
