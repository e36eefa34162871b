# Small pictures that always face the viewer, longer in the direction in which they fly fast.
shader Particle
queue 3100
keyword _ADDITIVE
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
        vec3 world = toWorld(position), view = toCamera(world), flight = directionToWorld(normal);
        vec3 side = normalize(cross(view, abs(view.y) > 0.99 ? vec3(0.0, 0.0, 1.0) : vec3(0.0, 1.0, 0.0)));
        vec3 up = cross(side, view);
        vec2 along = vec2(dot(flight, side), dot(flight, up));
        vec2 corner = uv1 + along * sign(dot(uv1, along) + 1e-9) * 0.5;
        place = uv;
        tint = color * _Color * _TintColor;
        tint.a *= _AnimatedFadeOpacity;
        gl_Position = toClip(world + side * corner.x + up * corner.y);
    }
fragment
    void main() {
        vec4 c = texture(_MainTex, place) * tint;
        c.rgb *= c.a;
    #ifdef _ADDITIVE
        c.a = 0.0;
    #endif
        result = c;
    }
