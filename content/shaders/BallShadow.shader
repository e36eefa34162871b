# What a ball takes from the cloth around it: the dark spot where it touches and the soft shadow of the long lamp. Drawn on
# a square of four radii to each side, with the ball's own position.
shader Ball Shadow
queue 2450
use Light
property float _Intensity 1 instanced
property float _Radius 0.0349

pass Main write off blend multiply offset -2
varyings
    vec3 world;
    flat vec3 middle;
    flat float radius;
vertex
    void main() {
        middle = objectPosition();
        radius = _Radius * length(vec3(objectRow0.x, objectRow1.x, objectRow2.x));
        world = vec3(middle.x + position.x * radius * 4.0, 0.0, middle.z + position.z * radius * 4.0);
        gl_Position = toClip(world);
    }
fragment
    void main() {
        vec3 way = middle - world;
        float squared = dot(way, way), size = radius * radius;
        float contact = clamp(way.y * inversesqrt(squared) * size / squared * 1.15 - 0.012, 0.0, 1.0);
        // The ball as a disc in front of the lamp, seen from here
        float scale = _LampShape.x / max(way.y, 0.001);
        vec2 place = world.xz + way.xz * scale;
        float disc = radius * scale, distance = length(place);
        float half_ = length(place * _LampShape.yz) / max(distance, 1e-4);
        float covered = 1.0 - smoothstep(disc - half_, disc + half_, distance);
        float light = (1.0 - 0.85 * covered) * (1.0 - contact);
        result = vec4(vec3(mix(1.0, sqrt(light), _Intensity)), 1.0);
    }
