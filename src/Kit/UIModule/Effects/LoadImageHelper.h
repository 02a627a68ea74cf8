#pragma once
// Icons whose addresses come from tables.
//
//     View->icon->Sprite = LoadImageHelper::LoadLocalSprite(record.Icon);
//
// A cell that was forgotten in the table is told in the log and shown as the picture "None_Texture". An address whose
// picture nobody has painted yet gets a drawn stand-in from the renderer.

#include "Engine/Base/Name.h"

namespace Kit::LoadImageHelper {

Name LoadLocalSprite(std::string_view address);

} // namespace Kit::LoadImageHelper
