#include "Game/WayfarWorld/View/View.h"

#include "Game/WayfarWorld/View/VisualController.h"

namespace Game {

void InstallViews(Container&) { RegisterComponents<VisualController>(); }

} // namespace Game
