# The lines on the cloth that tell where a shot will go. They lie flat, run towards their end, and fade out there.
# A vertex carries what those of Line.shader do.
shader PreviewLine
queue 2950
property color _ShotLineColorTint 1 1 1 1
property color _ColorTint 1 1 1 1
property float _Bloom 0
property float _Intensity 1
property float _ShotLineSpeedOffset 0
# Slope and height of the fading end and slope of the start, over shares of the length.
property vector _ShotLineUVFadeParams -1000 1000 1000 0
# Where marks lie that the line leaves free: x, z, radius.
property vector _StartSpriteCenter 0 0 0 0
property vector _EndSpriteCenter 0 0 0 0
property float _CoreWidth 0.0065

pass Main cull off write off blend alpha offset -2
varyings
    vec3 line;
    vec2 place;
vertex
    void main() {
        vec3 world = toWorld(position), along = directionToWorld(normal);
        vec3 side = normalize(vec3(along.z, 0.0, -along.x) + vec3(0.0, 0.0, 1e-6));
        line = vec3(uv.y * uv1.x, uv.x, uv1.y);
        world += side * line.x;
        place = world.xz;
        gl_Position = toClip(world);
    }
fragment
    float outside(vec4 mark, float pixel) {
        return mark.w > 0.0 ? clamp((distance(place, mark.xy) - mark.z) / pixel + 0.5, 0.0, 1.0) : 1.0;
    }
    void main() {
        float across = abs(line.x), pixel = max(fwidth(line.x), 1e-5);
        float halfCore = max(_CoreWidth * 0.5, pixel * 0.85);
        float core = clamp((halfCore - across) / pixel + 0.5, 0.0, 1.0);
        float shade = exp(-across * across * 11000.0) * 0.42;
        float share = line.y / max(line.z, 1e-4);
        vec4 fade = _ShotLineUVFadeParams;
        float ends = clamp(fade.x * share + fade.y, 0.0, 1.0) * clamp(share * fade.z, 0.0, 1.0);
        float run = 0.86 + 0.14 * cos(6.2831853 * (line.y / 0.12 - _ShotLineSpeedOffset));
        vec4 tint = _ShotLineColorTint * _ColorTint;
        vec3 paint = tint.rgb + vec3(_Bloom * 0.4);
        float alpha = max(core * run, shade * (1.0 + _Bloom)) * ends * tint.a * _Intensity;
        alpha *= outside(_StartSpriteCenter, pixel) * outside(_EndSpriteCenter, pixel);
        result = vec4(mix(vec3(0.02, 0.05, 0.08) + vec3(_Bloom), paint, core), alpha);
    }
