#pragma once

namespace Engine {

// Makes all controls known to templates, generates layouts for views without a file, and adds rectangle values, which
// stand before the components. Call it once, before the first template is loaded.
//
//     Panel  inset=40                                      fills its parent except for 40 units on each side
//     Panel  inset=10,20,10,20                             the same with left, top, right, bottom
//         btnOk  pin=1,0 at=-20,30 size=200,80  Button     attached to the lower right corner
void RegisterInterface();

} // namespace Engine
