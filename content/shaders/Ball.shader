# A pool ball: coloured resin under a clear coat that mirrors lamp, cloth, room and the other balls.
shader Ball
queue 2500
use Light
# Cell of the ball's number in the texture, 1 for a stripe, 1 for a plain ball without a number
property vector _BallID 0 0 0 0 instanced
property color _BallColor 1 1 1 1 instanced
# Six small dots that show the spin, where alpha is above 0
property color _DotColor 0.7 0.03 0.03 0 instanced
property texture _MainTex white
# What is painted on a cue ball, seen from above and from below
property texture _Design clear
property float _Radius 0.0349
# Middle and radius of the balls on the table, for reflections and shade
property vector[16] _Balls 0 -100 0 0.001
property light[16] _BallColors 1 1 1
# 1 while the picture has one sample a pixel: the ball then smooths its outline itself
property float _FakeAA 0
pass Main blend alpha
varyings
    vec3 onDisc;
    flat vec4 middle;
    flat vec3 turnX;
    flat vec3 turnY;
    flat vec3 turnZ;
vertex
    // The mesh is a flat disc of radius 1. It becomes exactly what the viewer sees of the ball's outline, and each pixel then
    // finds its point on the round surface: no facets at any distance, and few triangles.
    void main() {
        vec3 center = objectPosition();
        float size = length(vec3(objectRow0.x, objectRow1.x, objectRow2.x)), radius = _Radius * size;
        vec3 way = _CameraPosition.xyz - center * _CameraPosition.w;
        float distance = length(way);
        vec3 view = way / distance;
        float nearer = _CameraPosition.w * radius / distance;
        vec3 side = normalize(cross(view, abs(view.y) > 0.99 ? vec3(0.0, 0.0, 1.0) : vec3(0.0, 1.0, 0.0)));
        vec3 up = cross(side, view);
        onDisc = center + (view * nearer + (side * position.x + up * position.y) * sqrt(1.0 - nearer * nearer)) * radius;
        middle = vec4(center, radius);
        turnX = vec3(objectRow0.x, objectRow1.x, objectRow2.x) / size;
        turnY = vec3(objectRow0.y, objectRow1.y, objectRow2.y) / size;
        turnZ = vec3(objectRow0.z, objectRow1.z, objectRow2.z) / size;
        gl_Position = toClip(onDisc);
    }
fragment
    const vec3 ivory = vec3(0.93, 0.87, 0.74);

    float inside(float border, float x) {
        float edge = fwidth(x) * 0.7 + 1e-5;
        return clamp((border - x) / edge * 0.5 + 0.5, 0.0, 1.0);
    }

    // Unturned, a ball shows number and band to who looks down on it from the end where the break is played.
    vec3 body(vec3 d) {
        vec3 paint = toLinear(_BallColor.rgb);
        // The painted poles tell a stripe from the cue ball when its band lies flat.
        float band = max(inside(0.6, abs(d.z)), inside(0.32, length(d.xy)));
        vec3 c = mix(paint, mix(ivory, paint, band), _BallID.z);
        float disc = inside(0.42, length(d.xz)) * (1.0 - _BallID.w);
        vec2 digit = vec2(d.y > 0.0 ? -d.z : d.z, d.x) / 0.42 * 0.5 + 0.5;
        float ink = texture(_MainTex, (clamp(digit, 0.01, 0.99) + _BallID.xy) * 0.25).r;
        c = mix(c, mix(vec3(0.012), ivory, ink), disc);
        vec4 design = texture(_Design, vec2(-d.z, d.x) * 0.5 + 0.5);
        c = mix(c, toLinear(design.rgb), design.a);
        vec3 side = abs(d);
        float dot_ = inside(-0.988, -max(side.x, max(side.y, side.z)));
        return mix(c, toLinear(_DotColor.rgb), dot_ * _DotColor.a);
    }

    // Light on the cloth as the underside of a ball and its coat see it.
    vec3 clothLight(vec2 place) {
    #ifdef _UI_LIGHT_RIG
        return vec3(0.05, 0.045, 0.05);
    #endif
        vec2 beyond = abs(place) - _ClothSize.xy;
        vec3 p = vec3(place.x, 0.0, place.y);
        float outside = clamp(max(beyond.x, beyond.y) * 40.0, 0.0, 1.0);
        vec3 cloth = _ClothColor.rgb * lampLight(p), wood = vec3(0.05, 0.022, 0.01) * lampLight(p);
        return mix(cloth, wood, outside) * clamp(1.0 - max(beyond.x, beyond.y) * 3.0, 0.0, 1.0);
    }

    void main() {
        vec3 view = toCamera(onDisc), way = onDisc - middle.xyz;
        float radius = middle.w, along = dot(way, view);
        vec3 world = onDisc + view * (sqrt(max(along * along - dot(way, way) + radius * radius, 0.0)) - along);
        vec3 n = normalize(world - middle.xyz), r = reflect(-view, n), d = vec3(dot(turnX, n), dot(turnY, n), dot(turnZ, n));

        // Neighbours hide light and show in the coat; so does the contact with the cloth.
        float open = 1.0, nearest = 1e9;
        vec3 neighbour = vec3(0.0);
    #if !defined(_LITE) && !defined(_UI_LIGHT_RIG)
        for (int i = 0; i < 16; ++i) {
            vec4 ball = _Balls[i];
            vec3 there = ball.xyz - world;
            float squared = dot(there, there), along = dot(there, r);
            float isOther = step(ball.w * 0.5, distance(ball.xyz, middle.xyz));
            float hidden = max(dot(n, there), 0.0) * inversesqrt(squared) * ball.w * ball.w / squared;
            open *= 1.0 - isOther * clamp(hidden, 0.0, 1.0);
            float hit = ball.w * ball.w - (squared - along * along);
            float depth = along - sqrt(max(hit, 0.0));
            bool shows = isOther > 0.5 && hit > 0.0 && along > 0.0 && depth < nearest;
            nearest = shows ? depth : nearest;
            float height = (world.y + r.y * depth - ball.y) / ball.w;
            neighbour = shows ? _BallColors[i].rgb * (0.12 + 0.88 * clamp(height * 0.7 + 0.3, 0.0, 1.0)) : neighbour;
        }
    #endif
        // What drops into a pocket leaves the light.
        vec3 lamp = lampLight(middle.xyz) * smoothstep(-0.1, 0.005, world.y);
        vec3 albedo = body(d);

        float under = clamp(0.5 - 0.5 * n.y, 0.0, 1.0), contact = clamp((world.y + 0.15 * radius) / radius, 0.0, 1.0);
        vec3 bounce = clothLight(world.xz + n.xz * radius * 1.5) * (under * contact * 1.15);
        vec3 light = albedo * (lamp * lampAngle(world, n) + ambientLight(n) + bounce) * (0.25 + 0.75 * open);

        float strength = _GlobalReflectionSettings.z * _CameraState.x + _GlobalReflectionSettings.w;
        vec3 mirrored;
        if (nearest < 1e8)
            mirrored = neighbour * lamp;
        else if (r.y < 0.0)
            mirrored = clothLight(world.xz + r.xz * (world.y / max(-r.y, 0.02))) * clamp(world.y / radius, 0.0, 1.0);
        else {
            // From above the lamp would lie on the numbers, which are to be read.
            float glare = mix(16.0, 5.0, smoothstep(0.9, 1.0, view.y));
            mirrored = roomMirrored(r, 1.0) + lamp * (lampMirrored(world, r, 0.0) * glare);
        }
        float coat = fresnel(dot(n, view)) * strength;
        float aside = length(way - view * along), covered = clamp((radius - aside) / max(fwidth(aside), 1e-6), 0.0, 1.0);
        result = vec4(toScreen(light * (1.0 - coat) + mirrored * coat), mix(1.0, covered, _FakeAA));
    }
