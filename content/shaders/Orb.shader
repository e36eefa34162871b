# A sphere of light with slow veils in it, on a square that faces the viewer. A potted ball lends it its colour.
shader Orb
queue 3000
property color _Color 0.3 0.9 0.7 1
property color _SunkBallColor 1 1 1 1
property float _SunkBallIntensity 0
property float _AnimatedFadeOpacity 1
property float _Time 0
pass Main cull off write off blend premultiplied
varyings
    vec2 place;
vertex
    void main() {
        vec3 middle = objectPosition(), view = toCamera(middle), side = normalize(cross(view, vec3(0.001, 1.0, 0.0)));
        place = position.xz * 3.2;
        float size = length(vec3(objectRow0.x, objectRow1.x, objectRow2.x));
        gl_Position = toClip(middle + (side * position.x + cross(side, view) * position.z) * size);
    }
fragment
    void main() {
        float far = length(place), depth = sqrt(max(1.0 - far * far, 0.0)), body = 1.0 - smoothstep(0.95, 1.02, far);
        float veil = 0.5 + 0.5 * sin(place.y * 5.0 + sin(place.x * 3.0 + depth * 2.0 + _Time * 0.5) * 1.6);
        vec3 light = mix(_Color.rgb, _SunkBallColor.rgb * 1.5, _SunkBallIntensity);
        float halo = clamp((1.6 - far) / 0.6, 0.0, 1.0);
        result = vec4(light * mix(halo * halo * 0.3, 0.22 + 0.3 * veil * depth + 0.45 * (1.0 - depth), body), body * 0.85) * _AnimatedFadeOpacity;
    }
