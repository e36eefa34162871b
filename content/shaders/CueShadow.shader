# What a cue takes from the table below it: a line that widens and fades where the cue is higher. It lies on the cloth and,
# where the vertices stand at a height of 1, on the rails.
shader Cue Shadow
queue 2450
use Light
property vector _ObjectPos 0 0 0 0
property vector _ObjectEnd 0 0 1 0

pass Main cull off write off blend multiply offset -2
varyings
    vec4 place;
    vec3 ground;
code
    const float railHeight = 0.0505, railWidth = 0.2;

    vec2 shadowOf(vec3 p, float height) {
        vec2 lamp = vec2(clamp(p.x, -_LampShape.y, _LampShape.y) * 0.6, 0.0);
        return p.xz + (p.xz - lamp) * (max(p.y - height, 0.0) / max(_LampShape.x - p.y, 0.2));
    }
vertex
    void main() {
        vec3 start = _ObjectPos.xyz, end = _ObjectEnd.xyz;
        float height = position.y * railHeight;
        vec2 from = shadowOf(start, height), to = shadowOf(end, height), along = normalize(to - from);
        float radius = mix(0.0065, 0.015, position.z);
        float soft = 0.004 + 0.28 * max(mix(start.y, end.y, position.z) - height, 0.0), width = radius + soft;
        vec2 point = mix(from, to, position.z) + along * (position.z * 2.0 - 1.0) * soft * 0.5 + vec2(-along.y, along.x) * position.x * width;
        place = vec4(position.x * width, radius / width, width, position.z);
        ground = vec3(point.x, height, point.y);
        gl_Position = toClip(ground);
    }
fragment
    void main() {
        float away = abs(place.x) / place.z;
        float dark = (1.0 - smoothstep(0.0, 1.0, away)) * min(1.0, place.y * 1.7) * smoothstep(0.0, 0.025, place.w);
        vec2 beyond = abs(ground.xz) - _ClothSize.xy;
        float outside = max(beyond.x, beyond.y);
        if (ground.y > 0.0) dark *= smoothstep(0.0, 0.006, outside) * step(outside, railWidth - 0.004);
        result = vec4(vec3(1.0 - 0.62 * dark), 1.0);
    }
