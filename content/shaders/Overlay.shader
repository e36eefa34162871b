# Lays the kept picture of the interface over the scene.
shader Overlay
queue 3000
property texture _MainTex clear

pass Main cull off write off test always blend premultiplied
varyings
    vec2 place;
vertex
    void main() {
        place = position.xy * 0.5 + 0.5;
        gl_Position = vec4(position.xy, 0.0, 1.0);
    }
fragment
    void main() { result = texture(_MainTex, place); }
