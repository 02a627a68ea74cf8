#pragma once

namespace Engine {

// Once, before the first template is read: text files may name all controls, views without a file get a plain layout,
// and objects take values for their rectangles, which stand before the components:
//
//     Panel  inset=40                                  fills its parent but for 40 units; or
//     inset=left,top,right,bottom
//         btnOk  pin=1,0 at=-20,30 size=200,80  Button     hangs on the lower right corner
void RegisterInterface();

} // namespace Engine
