# Copies what lies in a rectangle of a texture to the same place of a target of the same size.
shader Orvane/Unlit/HUDBlitRect
texture _MainTex white
vector _DrawRect 0 0 1 1            # left, bottom, right, top; from 0 to 1
pass
cull off
depth always
write off
vertex
out vec2 place;
void main() {
    place = mix(_DrawRect.xy, _DrawRect.zw, uv);
    gl_Position = vec4(place * 2.0 - 1.0, 0.0, 1.0);
}
end
fragment
in vec2 place;
out vec4 result;
void main() { result = texture(_MainTex, place); }
end
