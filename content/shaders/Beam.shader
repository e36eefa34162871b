# The cone of a spotlight in hazy air, on a strip that begins at the lamp.
shader Beam
queue 3000
property color _TintColor 1 1 1 1 instanced
pass Main cull off write off blend add
varyings
    vec2 place;
vertex
    void main() {
        place = vec2(uv.x * 2.0 - 1.0, uv.y);
        gl_Position = toClip(toWorld(position));
    }
fragment
    void main() {
        float across = clamp(1.0 - abs(place.x) / (0.06 + 0.94 * place.y), 0.0, 1.0);
        result = vec4(_TintColor.rgb, across * (1.0 - place.y * place.y) * 0.3);
    }
