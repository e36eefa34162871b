# Lines of an even width that turn to the viewer, with smooth edges and soft ends. A vertex carries the line's direction as
# its normal, (metres from the start, side -1 or 1) in uv, (half its width, length of the line) in uv1.
shader Line
queue 3000
property color _Color 1 1 1 1 instanced
property texture _MainTex white
property float _SoftEnds 0

pass Main cull off write off blend alpha
varyings
    vec3 across;
    vec4 tint;
vertex
    void main() {
        vec3 world = toWorld(position), along = directionToWorld(normal);
        vec3 side = normalize(cross(along, toCamera(world)) + vec3(0.0, 0.0, 1e-6));
        // Half a pixel more on each side leaves room for the smooth edge, and thin lines don't break up.
        float pixel = 2.0 * _TargetSize.w * toClip(world).w / length(vec3(_ViewProjection[0].y, _ViewProjection[1].y, _ViewProjection[2].y));
        float width = uv1.x + pixel * 0.75;
        across = vec3(uv.y * width / max(uv1.x, 1e-6), uv.x, uv1.y);
        tint = color * _Color;
        gl_Position = toClip(world + side * (uv.y * width));
    }
fragment
    void main() {
        float edge = max(fwidth(across.x), 1e-5);
        float alpha = clamp((1.0 - abs(across.x)) / edge + 0.5, 0.0, 1.0);
        float end = min(across.y, across.z - across.y);
        if (_SoftEnds > 0.0) alpha *= smoothstep(0.0, _SoftEnds, end);
        result = vec4(tint.rgb * texture(_MainTex, vec2(across.y, across.x * 0.5 + 0.5)).rgb, tint.a * alpha);
    }
