# Draws a whole texture into a rectangle of the target, and leaves the rest alone.
shader Orvane/Unlit/HUDBlit
texture _MainTex white
vector _DrawRect 0 0 1 1            # left, bottom, right, top; from 0 to 1
pass
cull off
depth always
write off
vertex
out vec2 place;
void main() {
    place = uv * _MainTex_ST.xy + _MainTex_ST.zw;
    gl_Position = vec4(mix(_DrawRect.xy, _DrawRect.zw, uv) * 2.0 - 1.0, 0.0, 1.0);
}
end
fragment
in vec2 place;
out vec4 result;
void main() { result = texture(_MainTex, place); }
end
