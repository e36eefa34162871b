# A picture on a canvas whose texture moves by a slot of the animation pool. uv1.x is the slot's number from 1, and the
# slot holds the offset in zw.
shader UIAnimated
queue 3000
use Interface
keyword _USE_ANIMATION_POOL
property texture _MainTex white

pass Main cull off write off blend alpha
varyings
    vec2 place;
    vec4 tint;
vertex
    uniform vec4 _Animated_UV_Pool_UI[50];
    void main() {
        place = uv01.xy;
    #ifdef _USE_ANIMATION_POOL
        if (uv01.z > 0.5) place += fract(_Animated_UV_Pool_UI[int(uv01.z - 0.5)].zw);
    #endif
        tint = color;
        gl_Position = toClip(toWorld(position));
    }
fragment
    void main() { result = tint * texture(_MainTex, place); }
