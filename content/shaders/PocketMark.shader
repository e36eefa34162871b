# A ring of light around a pocket that shines into the dark hole.
shader Pocket Mark
queue 2990
use Marker
property color _Color 1 0.79 0.36 1
property float _Intensity 1
property float _Glow 0
property float _IsFadingIn 1
property float _Radius 0.083
property float _Width 0.008
property float _Fill 0.3
property float _Halo 1

pass Main cull off write off blend premultiplied
varyings
    vec2 place;
vertex
    void main() {
        vec3 world = toWorld(position);
        place = world.xz - objectPosition().xz;
        gl_Position = toClip(world);
    }
fragment
    void main() {
        // It closes in on the pocket when it comes and simply fades when it goes.
        float radius = _Radius * (1.0 + 0.35 * _IsFadingIn * (1.0 - _Intensity) * (1.0 - _Intensity));
        float away = length(place) - radius;
        float ring = markLine(away, _Width * (1.0 + 0.5 * _Glow));
        float halo = markGlow(away, 0.016 + 0.012 * _Glow) * _Halo * (0.22 + 0.14 * breath() + 0.3 * _Glow);
        float hole = away < 0.0 ? _Fill * exp(away * 22.0) * (0.75 + 0.25 * breath()) : 0.0;
        float alpha = _Intensity * _Color.a * max(ring, halo + hole);
        result = vec4(_Color.rgb * alpha, alpha * (0.35 + 0.65 * ring));
    }
