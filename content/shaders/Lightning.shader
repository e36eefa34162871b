# A jagged arc along a strip. Over its life it shoots out to the end and dies away from the start.
shader Lightning
queue 3100
property float _Life 0 instanced
property vector _Rng 0 0 0 0 instanced
pass Main cull off write off blend add
varyings
    vec2 place;
vertex
    void main() {
        place = vec2(uv.x * 2.0 - 1.0, uv.y);
        gl_Position = toClip(toWorld(position));
    }
fragment
    float zigzag(float x) { return abs(fract(x) * 4.0 - 2.0) - 1.0; }
    void main() {
        float along = place.y, flicker = floor(_Life * 6.0) * 0.37;
        float way = zigzag(along * 1.6 + _Rng.x) * 0.4 + zigzag(along * 4.3 + _Rng.y + flicker) * 0.2 + zigzag(along * 11.0 + _Rng.z - flicker) * 0.07;
        float away = abs(place.x - way * min(along * 4.0, 1.0));
        float alive = clamp((_Life * 3.0 - along) * 8.0, 0.0, 1.0) * clamp(along * 0.5 + (1.0 - _Life) * 2.0 - 0.5, 0.0, 1.0) * (1.0 - along * along);
        float core = clamp(1.4 - away * 26.0, 0.0, 1.0), halo = 0.45 / (1.0 + away * away * 90.0) * (1.0 - abs(place.x));
        result = vec4(vec3(0.9, 0.96, 1.0) * core + vec3(0.3, 0.55, 1.0) * halo, alive);
    }
