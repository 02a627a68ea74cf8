#pragma once

#include "Engine/UI/RecycledList.h"

namespace Kit {

// A sleeping child of the list that its cells are copied from: the template of that address, or, where there is no
// file, a plain layout of the view.
Object& MakeCellTemplate(RecycledList& list, std::string_view address, const ComponentClass& view);

// Does a list that is filled anew stay where it was scrolled to: in sight, and on a screen that another one covers.
bool KeepsPlace(const RecycledList& list);

} // namespace Kit
