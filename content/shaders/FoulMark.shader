# The crossed ring of a shot that must not be played. No ball hides it.
shader FoulMark
queue 2951
use AimMark
pass Main cull off write off blend alpha test always
varyings
    vec2 place;
    vec4 tint;
vertex
    void main() {
        place = position.xy;
        tint = color * _Color * _ColorTint;
        gl_Position = toClip(toWorld(position));
    }
fragment
    void main() { result = mark(place, tint, 1.0, fwidth(length(place))); }
