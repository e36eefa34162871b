# Everything on a canvas that has no material of its own: pictures, texts and rounded boxes in one call.
shader UI
queue 3000
use Interface
property texture _MainTex white
property texture _GlyphTex clear

pass Main cull off write off blend alpha
varyings
    vec2 place;
    vec2 edge;
    flat vec2 kind;
    flat vec2 halfSize;
    vec4 tint;
vertex
    void main() {
        place = uv;
        edge = uv1;
        kind = uv2;
        halfSize = uv3;
        tint = color;
        gl_Position = toClip(toWorld(position));
    }
fragment
    void main() {
        result = tint;
        if (kind.x > 0.5)
            result.a *= clamp(glyphDistance(_GlyphTex, place, kind.x) / texelsPerPixel(place) + 0.5, 0.0, 1.0);
        else if (kind.x > -0.5)
            result *= texture(_MainTex, place);
        else if (kind.x < -1.5)
            result.a *= boxCover(place, edge, kind.y, halfSize);
    }
