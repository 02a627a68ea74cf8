#pragma once
// Factory for controls in the theme's style, for interfaces built in code: generated layouts, dropdown lists, developer
// tools.

#include "Engine/UI/Control.h"

namespace Engine {

class Button;
class Image;
class Text;

enum class ETone : uint8_t { Plain, Accent, Good, Danger, Quiet };

namespace Styled {

// These add a child to `parent`. Its rectangle fills the parent by default.
RectTransform& Box(Object& parent, std::string_view name);
Image& Area(Object& parent, std::string_view name, Color color, float radius = 0);
// A floating panel. Its shadow is drawn behind all other children of the parent.
Image& Panel(Object& parent, Color color, float radius);
Text& Label(Object& parent, std::string_view name, std::string_view text, float size = 0, Color color = {});
Button& MakeButton(Object& parent, std::string_view name, std::string_view label, ETone tone = ETone::Plain);

// Adds the visible parts that a control has no references to yet.
void Dress(Object& object, std::string_view label, ETone tone = ETone::Plain);

// "txtEnemyCount" → "Enemy count", "mailListAdapter" → "Mail"
std::string ReadableName(std::string_view field);

} // namespace Styled

} // namespace Engine
