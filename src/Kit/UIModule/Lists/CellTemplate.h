#pragma once

#include "Engine/UI/RecycledList.h"

namespace Kit {

// Creates the inactive child of the list that its cells are copied from: the template of that address or, without such
// a file, a plain layout of the view.
Object& MakeCellTemplate(RecycledList& list, std::string_view address, const ComponentClass& view);

// Whether the list keeps its scroll position when it is filled again: true while it is visible, or on a screen that is
// covered by another.
bool KeepsPlace(const RecycledList& list);

} // namespace Kit
