# One side of a globe's glass, on a square that faces the viewer. It glows where an arc strikes it.
shader PlasmaGlass
queue 3000
property float _Side 1
property float _AnimatedFadeOpacity 1
property vector _LineDir0 0 0 0 0
property vector _LineDir1 0 0 0 0
property vector _LineDir2 0 0 0 0
property vector _LineDir3 0 0 0 0
property vector _LineDir4 0 0 0 0
property vector _LineColor0 0 0 0 0
property vector _LineColor1 0 0 0 0
property vector _LineColor2 0 0 0 0
property vector _LineColor3 0 0 0 0
property vector _LineColor4 0 0 0 0
pass Main cull off write off blend premultiplied
varyings
    vec2 place;
    vec3 across;
    vec3 view;
vertex
    void main() {
        vec3 middle = objectPosition();
        view = toCamera(middle);
        vec3 side = normalize(cross(view, vec3(0.001, 1.0, 0.0)));
        place = position.xz * 2.0;
        across = side * place.x + cross(side, view) * place.y;
        gl_Position = toClip(middle + across * 0.5 * length(vec3(objectRow0.x, objectRow1.x, objectRow2.x)));
    }
fragment
    vec3 strike(vec3 outward, vec4 way, vec4 light) { return light.rgb * light.a * pow(max(dot(outward, way.xyz), 0.0), 24.0); }
    void main() {
        float far = length(place), depth = sqrt(max(1.0 - far * far, 0.0)), near = max(_Side, 0.0);
        vec3 outward = across + view * depth * _Side;
        vec3 light = strike(outward, _LineDir0, _LineColor0) + strike(outward, _LineDir1, _LineColor1) + strike(outward, _LineDir2, _LineColor2)
                   + strike(outward, _LineDir3, _LineColor3) + strike(outward, _LineDir4, _LineColor4);
        vec3 sheen = vec3(0.45, 0.7, 0.9) * pow(1.0 - depth, 3.0) + 0.6 * pow(max(outward.y, 0.0), 30.0) + vec3(0.03, 0.03, 0.1);
        result = vec4(light * 0.7 + sheen * near, 0.85 * near) * (1.0 - smoothstep(0.95, 1.0, far)) * _AnimatedFadeOpacity;
    }
