# Spots and chalk on the cloth: the picture's alpha says how much of the cloth they hide.
shader Cloth Marks
queue 2440
use Light
property texture _MainTex clear

pass Main write off blend alpha offset -1
varyings
    vec3 world;
    vec2 place;
vertex
    void main() {
        world = toWorld(position);
        place = uv;
        gl_Position = toClip(world);
    }
fragment
    void main() {
        vec4 mark = texture(_MainTex, place);
        vec3 up = vec3(0.0, 1.0, 0.0);
        result = vec4(toScreen(toLinear(mark.rgb) * (lampLight(world) + ambientLight(up))), mark.a);
    }
