# What a cue takes from the cloth below it: a line that widens and fades where the cue is higher.
shader Cue Shadow
queue 2450
use Light
property vector _ObjectPos 0 0 0 0
property vector _ObjectEnd 0 0 1 0

pass Main cull off write off blend multiply offset -2
varyings
    vec4 place;
code
    vec2 shadowOf(vec3 p) {
        vec2 lamp = vec2(clamp(p.x, -_LampShape.y, _LampShape.y) * 0.6, 0.0);
        return p.xz + (p.xz - lamp) * (p.y / max(_LampShape.x - p.y, 0.2));
    }
vertex
    void main() {
        vec3 start = _ObjectPos.xyz, end = _ObjectEnd.xyz;
        vec2 from = shadowOf(start), to = shadowOf(end), along = normalize(to - from);
        vec3 here = mix(start, end, position.z);
        float radius = mix(0.0065, 0.015, position.z), soft = 0.004 + 0.28 * here.y;
        float width = radius + soft;
        vec2 ground = mix(from, to, position.z) + along * (position.z * 2.0 - 1.0) * soft * 0.5 + vec2(-along.y, along.x) * position.x * width;
        place = vec4(position.x * width, radius / width, width, position.z);
        gl_Position = toClip(vec3(ground.x, 0.0, ground.y));
    }
fragment
    void main() {
        float away = abs(place.x) / place.z;
        float dark = (1.0 - smoothstep(0.0, 1.0, away)) * min(1.0, place.y * 1.7) * smoothstep(0.0, 0.025, place.w);
        result = vec4(vec3(1.0 - 0.62 * dark), 1.0);
    }
