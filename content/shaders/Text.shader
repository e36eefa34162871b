# Texts with an outline, a shadow or a weight of their own. Widths and offsets are shares of the distance that the glyph
# textures reach, an eighth of the font size.
shader Text
queue 3000
use Interface
property texture _MainTex white
property texture _GlyphTex clear
property color _FaceColor 1 1 1 1
property float _FaceDilate 0
property color _OutlineColor 0 0 0 1
property float _OutlineWidth 0
property color _UnderlayColor 0 0 0 0.5
property float _UnderlayOffsetX 0
property float _UnderlayOffsetY 0
property float _UnderlayDilate 0
property float _UnderlaySoftness 0

pass Main cull off write off blend premultiplied
varyings
    vec2 place;
    flat vec2 kind;
    vec4 tint;
vertex
    void main() {
        place = uv;
        kind = uv2;
        tint = color;
        gl_Position = toClip(toWorld(position));
    }
fragment
    vec4 premultiplied(vec4 c, float cover) { return vec4(c.rgb, 1.0) * (c.a * clamp(cover, 0.0, 1.0)); }

    void main() {
        if (kind.x < 0.5) {
            result = premultiplied(tint * (kind.x > -0.5 ? texture(_MainTex, place) : vec4(1.0)), 1.0);
            return;
        }
        float pixel = texelsPerPixel(place);
        float distance = glyphDistance(_GlyphTex, place, kind.x) + _FaceDilate * 4.0;
        float line = _OutlineWidth * 4.0;
        vec4 face = premultiplied(tint * _FaceColor, (distance - line) / pixel + 0.5);
        vec4 outline = premultiplied(vec4(_OutlineColor.rgb, _OutlineColor.a * tint.a), (distance + line) / pixel + 0.5);
        result = line > 0.0 ? face + outline * (1.0 - face.a) : face;
        if (_UnderlayOffsetX != 0.0 || _UnderlayOffsetY != 0.0 || _UnderlayDilate != 0.0) {
            vec2 offset = clamp(vec2(_UnderlayOffsetX, _UnderlayOffsetY), -1.0, 1.0) * (6.0 / 1024.0);
            float under = glyphDistance(_GlyphTex, place - offset, kind.x) + _UnderlayDilate * 4.0 + line;
            vec4 shade = vec4(_UnderlayColor.rgb, _UnderlayColor.a * tint.a);
            result += premultiplied(shade, under / max(pixel, _UnderlaySoftness * 8.0) + 0.5) * (1.0 - result.a);
        }
    }
