#pragma once
// The container whose services are injected into components, and into others that no container creates: that of the
// newest scene, or the project's between scenes.

#include <cstdint>

namespace Engine {

class Container;

// Makes a container the current one until this is destroyed; then the one before it is current again.
class CurrentContainer {
public:
    explicit CurrentContainer(Container& container);
    ~CurrentContainer();
    CurrentContainer(const CurrentContainer&) = delete;

    static Container* Find(); // null if there is none
    // Grows whenever another container becomes the current one. An address can't tell them apart: it may be reused.
    static uint32_t Version();

private:
    Container* container;
};

} // namespace Engine
