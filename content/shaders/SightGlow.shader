# Light that a table gives off itself: a round halo over a sight, or with _Round 0 an even gleam on its inlay.
shader SightGlow
queue 3000
property color _TintColor 0 0 0 1 instanced
property float _Round 1

pass Main cull off write off blend add offset -1
varyings
    vec2 place;
    vec3 tint;
vertex
    void main() {
        place = uv * 2.0 - 1.0;
        tint = _TintColor.rgb;
        gl_Position = toClip(toWorld(position));
    }
fragment
    void main() {
        float halo = max(1.0 - length(place), 0.0);
        result = vec4(tint * mix(1.0, 2.6 * halo * halo, _Round), 1.0);
    }
