# Where the cue ball may lie for the break: a faint light on the cloth, up to a broken line at its +x side.
shader Break Area
queue 2460
pass Main cull off write off blend alpha offset -2
varyings
    vec2 place;
    float across;
vertex
    void main() {
        vec3 world = toWorld(position);
        place = position.xz;
        across = world.z;
        gl_Position = toClip(world);
    }
fragment
    void main() {
        float pixels = (0.5 - place.x) / max(fwidth(place.x), 1e-5);
        float line = clamp(2.5 - pixels, 0.0, 1.0) * step(0.35, fract(across * 16.0 + 0.675));
        result = vec4(1.0, 1.0, 1.0, max(line * 0.75, 0.05 + 0.06 * (place.x + 0.5)));
    }
