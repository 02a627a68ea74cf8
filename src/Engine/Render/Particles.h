#pragma once
// Particle system: sparks, leaves, the glow of a portal.
// It is also simulated headless, so that code that waits for its end continues.

#include "Engine/Base/Random.h"
#include "Engine/Render/WorldGraphic.h"

namespace Engine {

class Particles final : public WorldGraphic {
public:
    bool PlayOnEnable = true, Looping = true, Unscaled = false;
    float Duration = 1; // seconds of each loop in which particles are emitted
    float Rate = 20;    // particles per second
    int Burst = 0;      // emitted at once at the start of each loop
    int MaxCount = 200;
    float Lifetime = 1, LifetimeSpread = 0.3f; // seconds; the spread is a share of it, up and down
    float Speed = 1, SpeedSpread = 0.3f;       // metres per second
    Vector3 Direction{0, 1, 0};
    float Cone = 25;     // half the opening angle of the emission, in degrees
    float Radius = 0.2f; // metres around the object within which particles start
    float Gravity = 0, Drag = 0;
    float StartSize = 0.15f, EndSize = 0; // metres
    Engine::Color EndColor{1, 1, 1, 0};   // Color is the start colour
    Name Sprite;                          // empty: a soft dot
    bool Local = false;                   // particles move with the object
    float Spin = 0;                       // degrees per second; half of the particles turn the other way round
    float Stretch = 0;                    // length along the flight: the distance covered in that many seconds
    float Bounce = -1;                    // share of the speed kept after touching the ground; below 0: no collision
    float Late = 1;                       // above 1 the changes of size and colour happen later in a particle's life
    std::vector<Engine::Color> Colors;    // particles take these in turn, multiplied with Color
    REFLECT_DERIVED(Particles, WorldGraphic, PlayOnEnable, Looping, Unscaled, Duration, Rate, Burst, MaxCount, Lifetime,
                    LifetimeSpread, Speed, SpeedSpread, Direction, Cone, Radius, Gravity, Drag, StartSize, EndSize,
                    EndColor, Sprite, Local, Spin, Stretch, Bounce, Late, Colors)

    // Includes the particle systems below this object.
    void Play();
    void Stop(bool clear = false); // stops emitting; `clear` removes existing particles
    void Emit(int count);
    bool IsPlaying() const { return playing; }
    bool IsAlive() const { return playing || !sparks.empty(); } // false when nothing is visible any more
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
    float time = 0, owed = 0; // seconds into the loop; fractions of particles still to be emitted
    bool playing = false;
    int number = 0;
};

} // namespace Engine
