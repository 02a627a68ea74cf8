#pragma once

namespace Engine {

// Once, before the first template is read: text files may name all controls, objects take `size`, `at`, `anchor` and
// `inset`, and views without a file get a plain layout.
void RegisterInterface();

} // namespace Engine
