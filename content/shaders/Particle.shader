# Particles that are pictures.
shader Particle
queue 3100
use Particle
property color _Color 1 1 1 1 instanced
property color _TintColor 1 1 1 1 instanced
property float _AnimatedFadeOpacity 1 instanced
property texture _MainTex white

pass Main cull off write off blend premultiplied
varyings
    vec2 place;
    vec4 tint;
vertex
    void main() {
        place = uv;
        tint = color * _Color * _TintColor;
        tint.a *= _AnimatedFadeOpacity;
        gl_Position = toClip(particleCorner(toWorld(position), directionToWorld(normal), uv1));
    }
fragment
    void main() {
        vec4 c = texture(_MainTex, place) * tint;
        result = vec4(c.rgb * c.a, c.a);
    }
