# The ring at the end of a preview line.
shader PreviewMark
queue 2951
use AimMark
pass Main cull off write off blend alpha offset -3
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
    void main() { result = mark(place, tint, 0.0, fwidth(length(place))); }
