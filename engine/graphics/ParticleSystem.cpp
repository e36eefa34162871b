/*
 * Moves particles on the CPU and turns them into quads for drawing. `step` ages, moves and removes
 * the living ones first and emits after that, so a new particle stays at its birthplace until the
 * next step. Emission runs on `time`, how far the current round has come, and `owed`, the fraction
 * of a particle not yet emitted. The mesh is no part of this: `addDrawItems` builds it anew from
 * the particle list, so stepping works without drawing.
 */
#include "engine/graphics/ParticleSystem.h"

#include <algorithm>
#include <cmath>

#include "engine/graphics/Shader.h"
#include "engine/math/Numbers.h"
#include "engine/scene/Transform.h"
#include "engine/types/TypeDescription.h"

namespace {
constexpr Vec3 gravityOfEarth = {0, -9.81f, 0};
}

// The callers hand on `false`, so a called system doesn't search its own children in turn.
template<class F>
void ParticleSystem::forChildren(const F& call) {
    for (ParticleSystem* const system : object().getComponentsInChildren<ParticleSystem>())
        if (system != this) call(*system);
}

void ParticleSystem::onEnabled() {
    if (playOnStart) play(false);
}

// `time` and `owed` can stay as they are, because `play` resets them when it starts a system that
// doesn't emit.
void ParticleSystem::onDisabled() {
    if (object().isActive()) return;  // only hidden
    emitting = false;
    particles.clear();
}

void ParticleSystem::play(bool children) {
    if (!emitting) {
        emitting = true;
        time = owed = 0;
    }
    // Children are told even if this system was emitting already; each decides by its own state
    // whether it starts again.
    if (children) forChildren([](ParticleSystem& system) { system.play(false); });
}

void ParticleSystem::stop(bool children, bool andClear) {
    emitting = false;
    if (andClear) particles.clear();
    if (children) forChildren([&](ParticleSystem& system) { system.stop(false, andClear); });
}

void ParticleSystem::clear(bool children) {
    particles.clear();
    if (children) forChildren([](ParticleSystem& system) { system.clear(false); });
}

void ParticleSystem::emit(int count) {
    for (int i = 0; i < count; ++i) add();
}

// Drops the new particle silently when the system is full, so `emit` may add fewer than asked.
void ParticleSystem::add() {
    if (particleCount() >= maxParticles) return;
    // The two ends may stand in either order.
    const auto between = [this](Vec2 ends) { return random.range(std::min(ends.x, ends.y), std::max(ends.x, ends.y)); };
    Vec3 place, direction = Vec3::forward();
    // The root spreads places evenly over the disc: the inner half of the radius holds a quarter
    // of the area, and `share` is below 0.5 just when the random number is below 0.25.
    const float turn = random.range(0.0f, 2 * pi), share = std::sqrt(random.range(0.0f, 1.0f));
    const Vec3 onCircle = {std::cos(turn) * share, std::sin(turn) * share, 0};
    switch (shape.kind) {
        case EmissionKind::Point:
            break;
        case EmissionKind::Sphere:
            place = random.pointInUnitSphere();
            // A place right in the middle has no direction of its own.
            direction = squaredLength(place) > 0 ? normalize(place) : Vec3::up();
            place = place * shape.radius;
            break;
        case EmissionKind::Cone:
            place = onCircle * shape.radius;
            // Directions lean outwards more the further from the middle they start: with 25
            // degrees a particle on the rim leans by 25, one halfway by about 13. The limit of 89
            // keeps the tangent finite and positive.
            direction =
                normalize(Vec3::forward() + onCircle * std::tan(std::min(shape.angle, 89.0f) * degreesToRadians));
            break;
        case EmissionKind::Circle:
            direction = normalize(onCircle);
            place = onCircle * shape.radius;
            break;
        case EmissionKind::Box:
            place = {random.range(-0.5f, 0.5f) * shape.size.x, random.range(-0.5f, 0.5f) * shape.size.y,
                     random.range(-0.5f, 0.5f) * shape.size.z};
            break;
    }
    // The values follow the order of the fields in `Particle`. Life stays above zero because
    // `build` divides by it.
    Particle particle = {
        place,        direction * between(speed), 0, std::max(0.001f, between(lifetime)), between(size), between(angle),
        between(spin)};
    // Converted once, at birth: later movement of the object no longer reaches these particles.
    if (worldSpace) {
        particle.place = transform().toWorldPoint(place);
        particle.velocity = transform().toWorldDirection(particle.velocity);
    }
    particles.push_back(particle);
}

void ParticleSystem::step(float seconds) {
    const Vec3 fall = gravityOfEarth * gravity;
    for (Particle& particle : particles) {
        particle.age += seconds;
        // Particles in the object's space need gravity turned into that space, so that they fall
        // downwards in the world however the object is turned.
        particle.velocity += (worldSpace ? fall : transform().toLocalDirection(fall)) * seconds;
        // Without the lower limit a long step would turn particles round: drag 3 over 0.5 seconds
        // gives a factor of -0.5, which becomes 0.
        particle.velocity = particle.velocity * std::max(0.0f, 1 - drag * seconds);
        particle.place += particle.velocity * seconds;
        particle.angle += particle.spin * seconds;
    }
    // What remains is younger than its life, so the share that `build` computes stays below 1.
    std::erase_if(particles, [](const Particle& particle) { return particle.age >= particle.life; });
    if (!emitting) return;

    float until = time + seconds;
    // A step over the end of a round is split there. With a duration of 5, a time of 4.9 and a
    // step of 0.3, it emits up to 5, starts again at 0 and emits up to 0.2.
    if (looping && duration > 0 && until >= duration) {
        emitUntil(duration);
        time = 0;
        until = std::fmod(until, duration);
    }
    emitUntil(until);
    // A looping system without a duration gets this one step and then ends, as there is no round
    // to repeat.
    emitting = looping ? duration > 0 : time < duration;
}

void ParticleSystem::emitUntil(float until) {
    // The span includes `time` but not `until`, so a burst on the border of two steps fires once.
    // Times below zero count as 0.
    for (const ParticleBurst& burst : bursts)
        if (burst.time < until && std::max(burst.time, 0.0f) >= time) emit(burst.count);
    // Fractions are carried over: at 10 a second and steps of 0.016, each step owes 0.16, and the
    // seventh reaches 1.12, emits one and keeps 0.12. Nothing is owed for time beyond `duration`.
    owed += std::max(0.0f, std::min(until, duration) - time) * emissionRate;
    // The limit keeps a huge rate from looping for long. Whole particles that find no room are
    // given up, not owed further.
    const int due = std::min(saturatedInt(owed), maxParticles);
    owed -= std::floor(owed);
    emit(due);
    time = until;
}

// Four corners a particle, which the shader turns to the viewer: uv1 is the corner's way from the middle.
void ParticleSystem::build() {
    mesh.clear();
    for (const Particle& particle : particles) {
        const float share = particle.age / particle.life;
        const float half = particle.size / 2 * (sizeOverLife.keys().empty() ? 1 : sizeOverLife.evaluate(share));
        const Color32 color = toColor32(startColor * colorOverLife.evaluate(share));
        const int columns = std::max(1, saturatedInt(sheet.x)), rows = std::max(1, saturatedInt(sheet.y));
        // Pictures run from left to right and from the top row down. On a sheet of 4 by 2, half
        // the life gives cell 4, the first of the lower row, whose texture coordinates start at
        // (0, 0).
        const int cell = std::min(columns * rows - 1, saturatedInt(share * static_cast<float>(columns * rows)));
        const Vec2 cellSize = {1 / static_cast<float>(columns), 1 / static_cast<float>(rows)};
        const Vec2 cellStart = {static_cast<float>(cell % columns) * cellSize.x,
                                1 - static_cast<float>(cell / columns + 1) * cellSize.y};
        const float c = std::cos(particle.angle * degreesToRadians), s = std::sin(particle.angle * degreesToRadians);
        const auto first = static_cast<std::uint32_t>(mesh.vertices.size());
        for (const Vec2 corner : {Vec2{-1, -1}, Vec2{-1, 1}, Vec2{1, 1}, Vec2{1, -1}}) {
            mesh.vertices.push_back(particle.place);
            // No surface direction: the normal carries the way flown in `stretch` seconds.
            mesh.normals.push_back(particle.velocity * stretch);
            mesh.colors.push_back(color);
            mesh.uvs[0].push_back(cellStart + scale(cellSize, (corner + Vec2{1, 1}) / 2));
            mesh.uvs[1].push_back(Vec2{corner.x * c - corner.y * s, corner.x * s + corner.y * c} * half);
        }
        mesh.triangles().insert(mesh.triangles().end(), {first, first + 1, first + 2, first, first + 2, first + 3});
    }
    mesh.apply();
}

Bounds ParticleSystem::bounds() const {
    if (particles.empty()) return {transform().position(), {}};
    Vec3 low = particles[0].place, high = low;
    for (const Particle& particle : particles) {
        low = min(low, particle.place);
        high = max(high, particle.place);
    }
    Bounds box = Bounds::fromMinMax(low, high);
    // The whole size, not half of it, leaves room for turned squares: at size 1 a corner lies
    // about 0.71 from the middle.
    box.extents += Vec3::one() * std::max({size.x, size.y, 0.001f});
    return worldSpace ? box : transformed(box, transform().toWorld());
}

void ParticleSystem::addDrawItems(std::vector<DrawItem>& items) {
    static const auto usual = std::make_shared<Material>(findShader("Particle"), "Particle");
    if (particles.empty()) return;
    build();
    DrawItem item = itemFor(mesh, 0, 0);
    if (!item.material) item.material = usual.get();
    // These places are in the world already; the object's matrix would move them a second time.
    if (worldSpace) item.world = Matrix4();
    items.push_back(item);
}

void describe(EnumDescription<EmissionKind>& type) {
    type.value("Point", EmissionKind::Point)
        .value("Sphere", EmissionKind::Sphere)
        .value("Cone", EmissionKind::Cone)
        .value("Circle", EmissionKind::Circle)
        .value("Box", EmissionKind::Box);
}

void EmissionShape::describe(TypeDescription<EmissionShape>& type) {
    type.field("kind", &EmissionShape::kind)
        .field("radius", &EmissionShape::radius)
        .field("angle", &EmissionShape::angle)
        .field("size", &EmissionShape::size);
}

void ParticleBurst::describe(TypeDescription<ParticleBurst>& type) {
    type.field("time", &ParticleBurst::time).field("count", &ParticleBurst::count);
}

void ParticleSystem::describe(TypeDescription<ParticleSystem>& type) {
    type.name("ParticleSystem")
        .base<Renderer>()
        .field("duration", &ParticleSystem::duration)
        .field("looping", &ParticleSystem::looping)
        .field("playOnStart", &ParticleSystem::playOnStart)
        .field("emissionRate", &ParticleSystem::emissionRate)
        .field("bursts", &ParticleSystem::bursts)
        .field("maxParticles", &ParticleSystem::maxParticles)
        .field("shape", &ParticleSystem::shape)
        .field("worldSpace", &ParticleSystem::worldSpace)
        .field("lifetime", &ParticleSystem::lifetime)
        .field("speed", &ParticleSystem::speed)
        .field("size", &ParticleSystem::size)
        .field("angle", &ParticleSystem::angle)
        .field("spin", &ParticleSystem::spin)
        .field("startColor", &ParticleSystem::startColor)
        .field("gravity", &ParticleSystem::gravity)
        .field("drag", &ParticleSystem::drag)
        .field("stretch", &ParticleSystem::stretch)
        .field("colorOverLife", &ParticleSystem::colorOverLife)
        .field("sizeOverLife", &ParticleSystem::sizeOverLife)
        .field("sheet", &ParticleSystem::sheet)
        .operation("play", taking<bool>(&ParticleSystem::play))
        .operation("clear", taking<bool>(&ParticleSystem::clear))
        .operation("emit", &ParticleSystem::emit);
}
