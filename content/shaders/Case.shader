# A case on its stage, in a `ModelView`: a spotlight from the upper left, a cold rim, and the gleam of what is inside.
# The first texture coordinate names the finish: 0 enamel, 1 metal, 2 lining, 3 gloss, 4 planks, 5 enamel with rays.
shader Case
use Light

pass Main cull off
varyings
    vec3 facing;
    vec3 own;
    vec4 paint;
vertex
    void main() {
        own = position;
        facing = normalToWorld(normal);
        paint = vec4(toLinear(color.rgb), uv.x);
        vec3 world = toWorld(position);
        // The view itself has no perspective.
        float far = 1.0 + world.z / 2600.0;
        gl_Position = toClip(world);
        gl_Position.zw *= far;
    }
fragment
    // What a mirror shows there: the lamp, a bright band over a dark floor, a blue wall at the right.
    vec3 studio(vec3 r) {
        float sky = smoothstep(-0.75, 0.35, r.y), lamp = max(dot(r, vec3(-0.42, 0.62, -0.66)), 0.0);
        float band = 1.0 - smoothstep(0.0, 0.5, abs(r.y + 0.4 + 0.35 * r.x));
        return mix(vec3(0.10, 0.08, 0.07), vec3(0.62, 0.62, 0.66), sky) + vec3(0.5, 0.44, 0.36) * band +
               vec3(1.5, 1.35, 1.1) * pow(lamp, 10.0) + vec3(0.05, 0.14, 0.3) * smoothstep(0.3, 0.9, r.x);
    }

    float planks() {
        float row = (own.y + 0.55 * own.z) * 9.0, along = own.x + 0.6 * own.z;
        float seam = smoothstep(0.0, 0.09, abs(fract(row) - 0.5));
        float grain = sin(row * 31.0 + 2.5 * sin(along * 7.0 + floor(row + 0.5) * 4.0));
        return (0.45 + 0.55 * seam) * (0.92 + 0.09 * grain + 0.1 * sin(floor(row + 0.5) * 12.0));
    }

    float rays(vec2 from) { return smoothstep(-0.25, 0.25, sin(atan(from.y, from.x) * 18.0)); }

    void main() {
        vec3 n = normalize(gl_FrontFacing ? facing : -facing), view = normalize(vec3(-0.3 * own.x, 0.12 - 0.3 * own.y, -1.0));
        vec3 r = reflect(-view, n), body = paint.rgb;
        int finish = int(paint.a + 0.5);
        float lit = clamp(dot(n, vec3(-0.42, 0.68, -0.6)) * 0.62 + 0.38, 0.0, 1.0), edge = fresnel(abs(dot(n, view)));
        if (finish == 4) body *= planks();
        if (finish == 5) body *= 0.84 + 0.26 * rays(own.xy - vec2(0.0, 0.29));
        vec3 light = body * (vec3(1.15, 1.05, 0.9) * lit * lit * lit + vec3(0.1, 0.11, 0.15));
        if (finish == 1)
            light = body * (studio(r) * 0.85 + 0.3 * lit * lit) * (0.55 + 0.45 * lit) + edge * 0.1;
        else if (finish == 2)
            light = body * (0.4 + 0.28 * rays(own.xz)) + vec3(0.9, 0.55, 0.15) * 0.6 * exp(-9.0 * dot(own.xz, own.xz));
        else
            light += studio(r) * (finish == 4 ? 0.012 : 0.012 + 0.2 * edge) +
                     (finish == 4 ? 0.05 : 0.55) * pow(max(dot(r, vec3(-0.3, 0.62, -0.72)), 0.0), 26.0);
        result = vec4(toScreen(light), 1.0);
    }
