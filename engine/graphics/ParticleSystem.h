// Many small pictures that are born, fly and fade. They keep time without a screen too, so that effects end. As a
// renderer it also carries the blocks and materials of its particles.
#pragma once
#include "engine/base/Random.h"
#include "engine/graphics/Renderer.h"
#include "engine/math/Curve.h"
#include "engine/math/Gradient.h"

enum class EmissionKind { Point, Sphere, Cone, Circle, Box };

struct EmissionShape {
    EmissionKind kind = EmissionKind::Cone;  // cones, circles and points look along the object's z
    float radius = 0.1f;
    float angle = 25;       // of a cone, in degrees
    Vec3 size = {1, 1, 1};  // of a box
    static void describe(TypeDescription<EmissionShape>& type);
};

struct ParticleBurst {
    float time = 0;
    int count = 10;
    static void describe(TypeDescription<ParticleBurst>& type);
};

class ParticleSystem : public Renderer {
public:
    static void describe(TypeDescription<ParticleSystem>& type);

    float duration = 5;  // of the emission
    bool looping = false, playOnStart = false;
    float emissionRate = 10;  // a second
    std::vector<ParticleBurst> bursts;
    int maxParticles = 1000;
    EmissionShape shape;
    bool worldSpace = true;  // else particles move with the object
    // Each particle gets a number between the two.
    Vec2 lifetime = {1, 1}, speed = {1, 1}, size = {0.05f, 0.05f}, angle = {0, 0}, spin = {0, 0};
    Color startColor = Color::white();
    float gravity = 0;       // 1 falls as on Earth
    float drag = 0;          // share of the speed lost in a second
    float stretch = 0;       // longer by this many seconds of flight
    Gradient colorOverLife;  // none: as they were born
    Curve sizeOverLife;      // none: as they were born
    Vec2 sheet = {1, 1};     // columns and rows of pictures in the texture, shown one after the other over the life

    // Does nothing while the system emits, else starts it again beside the particles that still live.
    void play(bool children = true);
    // Without `clear` living particles run out.
    void stop(bool children = true, bool clear = false);
    void clear(bool children = true);
    void emit(int count);
    bool isEmitting() const { return emitting; }
    bool isPlaying() const { return emitting || !particles.empty(); }
    int particleCount() const { return static_cast<int>(particles.size()); }

    void step(float seconds);
    Bounds bounds() const override;
    void addDrawItems(std::vector<DrawItem>& items) override;

protected:
    void onEnabled() override;
    void onDisabled() override;  // an inactive object takes its particles along

private:
    struct Particle {
        Vec3 place, velocity;
        float age, life, size, angle, spin;
    };
    void add();
    void emitUntil(float until);
    void build();
    template<class F>
    void forChildren(const F& call);

    std::vector<Particle> particles;
    Mesh mesh{"Particles"};
    Random random{1};  // looks only: the shared source's order is a rule of the game
    bool emitting = false;
    float time = 0, owed = 0;
};
