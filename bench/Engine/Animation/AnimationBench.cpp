// Tweens and skeletal animation of a full battle, compared with plain loops that compute the same numbers.

#include "Engine/Animation/FigureBook.h"
#include "Engine/Animation/SkeletonPose.h"
#include "Engine/Animation/Tween.h"
#include "Ratio.h"

namespace Engine {
namespace {

RATIO("10,000 tweens against 10,000 eases", 6, [] {
    constexpr size_t count = 10000;
    auto values = std::make_shared<std::vector<float>>(count), times = std::make_shared<std::vector<float>>(count);
    // Each setter keeps a reference to one element of `values`, so the vector must neither grow
    // nor be freed while the tweens run. Both lambdas below hold it by shared pointer for that
    // reason.
    for (float& value : *values) Tween::Float(0, 1, 1, [&value](float v) { value = v; }).SetLoops(-1);
    auto tweens = [values] {
        Tweens::Update(0.016f, 0.016f);
        Bench::Use(values->data());
    };
    auto eases = [values, times] {
        // Each time starts at 0 and wraps at 1, as the looping tweens do: after 62 runs it is
        // 0.992, and the next gives 1.008, which wraps to 0.008.
        for (size_t i = 0; i < count; ++i) {
            (*times)[i] = std::fmod((*times)[i] + 0.016f, 1.0f);
            (*values)[i] = Evaluate(Ease::OutQuad, (*times)[i]);
        }
        Bench::Use(values->data());
    };
    return Ratio{tweens, eases};
});

RATIO("200 figures that walk against placing the corners of their shapes", 1.5, [] {
    struct Crowd {
        std::vector<SkeletonAnimation> Animations{200};
        std::vector<SkeletonPose> Poses{200};
        std::vector<Vector2> Corners, Placed;
    };
    auto crowd = std::make_shared<Crowd>();
    FigureBook book;
    std::shared_ptr<const SkeletonData> figures[] = {book.Make("Goblin"), book.Make("Wolf"), book.Make("Knight")};
    auto move = [crowd] {
        for (size_t i = 0; i < crowd->Poses.size(); ++i) {
            crowd->Animations[i].Update(0.016f);
            crowd->Poses[i].Update(crowd->Animations[i]);
        }
    };
    for (size_t i = 0; i < crowd->Animations.size(); ++i) {
        // The three figures take turns, so the crowd has 67 goblins, 67 wolves and 66 knights.
        crowd->Animations[i].SetData(figures[i % 3]);
        crowd->Animations[i].Set(0, "Walk", true);
    }
    // One step has to run before the loop below, which reads the parts that `SkeletonPose::Update`
    // puts into each pose.
    move();
    for (const SkeletonPose& pose : crowd->Poses) {
        for (const PosedPart& part : pose.Parts()) {
            for (const FigurePart::Piece& piece : part.Part->Pieces)
                crowd->Corners.insert(crowd->Corners.end(), piece.Points.begin(), piece.Points.end());
        }
    }
    // Sized once here, so that the timed loop only writes and doesn't allocate.
    crowd->Placed.resize(crowd->Corners.size());
    auto place = [crowd] {
        // The axes are perpendicular and of length 1 (0.64 + 0.36), so this is a rotation followed
        // by a shift. The corner (1, 1) becomes (0.2, 1.4) + (1, 2) = (1.2, 3.4).
        Vector2 x{0.8f, 0.6f}, y{-0.6f, 0.8f}, t{1, 2};
        for (size_t i = 0; i < crowd->Corners.size(); ++i) {
            crowd->Placed[i] = x * crowd->Corners[i].x + y * crowd->Corners[i].y + t;
        }
        Bench::Use(crowd->Placed.data());
    };
    return Ratio{move, place};
});

} // namespace
} // namespace Engine
