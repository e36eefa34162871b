# A soft dot of light, or a short streak where it flies fast: sparks, dust and flashes.
shader Spark
queue 3100
property color _Color 1 1 1 1 instanced
property color _TintColor 1 1 1 1 instanced
property float _AnimatedFadeOpacity 1 instanced
property float _Solid 0

pass Main cull off write off blend premultiplied
varyings
    vec2 place;
    vec4 tint;
    float height;
vertex
    void main() {
        vec3 world = toWorld(position), view = toCamera(world), flight = directionToWorld(normal);
        vec3 side = normalize(cross(view, abs(view.y) > 0.99 ? vec3(0.0, 0.0, 1.0) : vec3(0.0, 1.0, 0.0)));
        vec3 up = cross(side, view);
        vec2 along = vec2(dot(flight, side), dot(flight, up));
        vec2 corner = uv1 + along * sign(dot(uv1, along) + 1e-9) * 0.5;
        place = uv * 2.0 - 1.0;
        tint = color * _Color * _TintColor;
        tint.a *= _AnimatedFadeOpacity;
        world += side * corner.x + up * corner.y;
        height = world.y;
        gl_Position = toClip(world);
    }
fragment
    void main() {
        float light = clamp(1.0 - dot(place, place), 0.0, 1.0);
        // A large flash would end in a hard line where it meets the cloth.
        float alpha = tint.a * light * light * smoothstep(0.0, 0.09, height);
        result = vec4(tint.rgb * alpha, alpha * _Solid);
    }
