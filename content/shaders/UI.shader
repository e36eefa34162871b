# Everything on a canvas that has no material of its own. A keyword leaves all but one kind out.
shader UI
queue 3000
use Interface
keyword _SHAPES
keyword _PICTURES
keyword _GLYPHS
property texture _MainTex white
property texture _GlyphTex clear

pass Main cull off write off blend premultiplied
varyings
    vec4 places;
    flat vec4 frame;
    flat vec3 finish;
    flat vec4 oval;
    vec4 tint;
vertex
    void main() {
        places = uv01;
        frame = uv23;
        finish = normal;
        oval = tangent;
        tint = color;
        gl_Position = toClip(toWorld(position));
    }
fragment
    vec4 shape() {
        vec2 place = places.zw;
        float pixel = perPixel(place);
        float inside = clamp(0.5 - boxDistance(place, frame.zw, frame.y) / max(finish.x, pixel), 0.0, 1.0);
        float cover = finish.x > 0.0 ? inside * inside * (3.0 - 2.0 * inside) : finish.x < 0.0 ? 1.0 : inside;
        cover *= clamp(0.5 + (boxDistance(place - places.xy, frame.zw, frame.y) + finish.y) / pixel, 0.0, 1.0);
        float glow = inOval(place, oval);
        cover *= glow * mix(1.0, glow, finish.z);
        return vec4(tint.rgb, frame.x < -2.5 ? 0.0 : 1.0) * (tint.a * (frame.z > 0.0 ? cover : 1.0));
    }

    vec4 picture() {
        vec4 texel = texture(_MainTex, places.xy);
        vec3 seen = mix(mix(texel.rgb, vec3(lightness(texel.rgb)), finish.x), vec3(1.0), finish.y);
        float inside = clamp(0.5 - boxDistance(places.zw, frame.zw, frame.y) / perPixel(places.zw), 0.0, 1.0);
        float cover = (frame.z > 0.0 ? inside : 1.0) * min(inOval(places.zw, oval) / (1.0 - finish.z), 1.0);
        return vec4(seen * tint.rgb, 1.0) * (texel.a * tint.a * cover);
    }

    vec4 glyph() {
        float distance = glyphDistance(_GlyphTex, places.xy, frame.x) + finish.y;
        return vec4(tint.rgb, 1.0) * (tint.a * clamp(distance / max(texelsPerPixel(places.xy), finish.x) + 0.5, 0.0, 1.0));
    }

    void main() {
    #if defined(_SHAPES)
        result = shape();
    #elif defined(_PICTURES)
        result = picture();
    #elif defined(_GLYPHS)
        result = glyph();
    #else
        vec4 kinds[3] = vec4[3](shape(), picture(), glyph());
        result = frame.x > 0.5 ? kinds[2] : frame.x > -0.5 ? kinds[1] : kinds[0];
    #endif
    }
