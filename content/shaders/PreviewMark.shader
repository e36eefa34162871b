# Where the cue ball will meet its target: a ring of the ball's size, bolder on the side that touches. With _Foul it is
# crossed out.
shader PreviewMark
queue 2951
property color _Color 1 1 1 1 instanced
property color _ColorTint 1 1 1 1
property float _Bloom 0
property float _Intensity 1
property float _Foul 0
property texture _MainTex white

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
    void main() {
        float radius = length(place), pixel = max(fwidth(radius), 1e-5);
        float touching = smoothstep(0.6, 0.95, place.x / max(radius, 1e-4)) * (1.0 - _Foul);
        float halfWidth = max(mix(0.0016, 0.0032, touching), pixel * 0.6);
        float ring = clamp((halfWidth - abs(radius - 0.0325)) / pixel + 0.5, 0.0, 1.0);
        float bar = clamp((halfWidth * 1.3 - abs(place.x - place.y) * 0.7071) / pixel + 0.5, 0.0, 1.0) * step(radius, 0.0325);
        float shade = exp(-pow((radius - 0.0325) * 220.0, 2.0)) * 0.3 + step(radius, 0.0325) * 0.07;
        float core = max(ring, bar * _Foul);
        vec3 paint = mix(tint.rgb, vec3(1.0, 0.3, 0.25), _Foul) + vec3(_Bloom * 0.4);
        result = vec4(mix(vec3(0.02, 0.05, 0.08), paint, core), max(core, shade) * tint.a * _Intensity);
    }
