#pragma once
// Queue of pictures that are rasterised on background threads. These aren't the threads of `Workers`: each frame waits for
// those, and none should wait for a picture.

#include "Engine/Render/Painter.h"

#include <future>

namespace Engine {

// Eight corners around the visible pixels of a picture, clockwise, in shares of its size. Drawing only what is inside
// saves many transparent pixels.
using Octagon = std::array<Vector2, 8>;

// The pixels of a picture, on their way into the atlas.
struct Raster {
    Pixels Picture; // with its border (Atlas::AddBorder)
    float Left = 0, Top = 0;
    Octagon Outline{};
};

class RasterQueue {
public:
    static RasterQueue& Shared();
    RasterQueue();
    ~RasterQueue(); // waits for the pictures that are being rasterised, and drops the others

    // `paint` owns its data: the scene and the texture atlas belong to the main thread.
    std::future<Raster> Add(std::function<Raster()> paint);
    // Frees a picture on a background thread: for a large one this takes up to a few milliseconds.
    void Free(Raster raster);
    void Help(); // rasterises on the calling thread until the queue is empty
    bool IsIdle() const;

private:
    struct State;
    std::unique_ptr<State> state;
};

} // namespace Engine
