# A soft dot of light, or a short streak where it flies fast: sparks, trails and flashes.
shader Spark
queue 3100
use Particle
property color _Color 1 1 1 1 instanced
property color _TintColor 1 1 1 1 instanced
property float _AnimatedFadeOpacity 1 instanced

pass Main cull off write off blend premultiplied
varyings
    vec2 place;
    vec4 tint;
    float height;
vertex
    void main() {
        place = uv * 2.0 - 1.0;
        tint = color * _Color * _TintColor;
        tint.a *= _AnimatedFadeOpacity;
        vec3 world = particleCorner(toWorld(position), directionToWorld(normal), uv1);
        height = world.y;
        gl_Position = toClip(world);
    }
fragment
    void main() {
        float light = clamp(1.0 - dot(place, place), 0.0, 1.0);
        // A large flash would end in a hard line where it meets the cloth.
        float alpha = tint.a * light * light * smoothstep(0.0, 0.09, height);
        // Covering what is behind keeps gold golden on a green cloth.
        result = vec4(tint.rgb, 0.85) * alpha;
    }
