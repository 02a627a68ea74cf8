#pragma once
// Many small things that fly for a moment: sparks of a blow, leaves, the glow of a portal. They live their life
// headless, too, so that whoever waits for their end goes on.

#include "Engine/Base/Random.h"
#include "Engine/Render/WorldGraphic.h"

namespace Engine {

class Particles final : public WorldGraphic {
public:
    bool PlayOnEnable = true, Looping = true, Unscaled = false;
    float Duration = 1; // seconds of sending them out, of each loop
    float Rate = 20;    // a second
    int Burst = 0;      // at once, at the beginning of each loop
    int MaxCount = 200;
    float Lifetime = 1, LifetimeSpread = 0.3f; // seconds; the spread is a share of it, up and down
    float Speed = 1, SpeedSpread = 0.3f;       // metres a second
    Vector3 Direction{0, 1, 0};
    float Cone = 25;     // how far they fly off to the sides, in degrees
    float Radius = 0.2f; // around the object's place where they begin
    float Gravity = 0, Drag = 0;
    float StartSize = 0.15f, EndSize = 0; // metres
    Engine::Color EndColor{1, 1, 1, 0};   // Color is the one they begin with
    Name Sprite;                          // none is a soft dot
    bool Local = false;                   // they follow the object
    float Spin = 0;                       // degrees a second, half of them the other way round
    float Stretch = 0;                    // they lie along their way, as long as they fly in so many seconds
    float Bounce = -1;                 // what is left of their speed when they touch the ground; below 0 they fall on
    float Late = 1;                    // above 1 size and colour change later in their life
    std::vector<Engine::Color> Colors; // each takes the next one, times Color
    REFLECT_DERIVED(Particles, WorldGraphic, PlayOnEnable, Looping, Unscaled, Duration, Rate, Burst, MaxCount, Lifetime,
                    LifetimeSpread, Speed, SpeedSpread, Direction, Cone, Radius, Gravity, Drag, StartSize, EndSize,
                    EndColor, Sprite, Local, Spin, Stretch, Bounce, Late, Colors)

    // With those below this object.
    void Play();
    void Stop(bool clear = false); // sends no more; those that fly go on, or vanish at once
    void Emit(int count);
    bool IsPlaying() const { return playing; }
    bool IsAlive() const { return playing || !sparks.empty(); } // something can still be seen
    size_t Count() const { return sparks.size(); }

    void OnEnable() override;
    void OnDisable() override;
    void Update() override;
    bool LiesOnGround() const override { return false; }
    void Paint(WorldPainter& painter) override;

private:
    struct Spark {
        Vector3 Position, Velocity;
        float Age, Life;
        float Angle, Spin;
        int Number;
    };
    template<class F> void ForAll(F&& f);
    std::vector<Spark> sparks;
    Random random;
    float time = 0, owed = 0; // of the loop; parts of a particle that are due
    bool playing = false;
    int number = 0;
};

} // namespace Engine
