shader Orvane/Effect/Glow
texture _MainTex white
color _Color 1 1 1 1
queue transparent
tag RenderType Transparent
pass
blend add
cull off
write off
vertex
out vec2 place;
out vec4 tint;
void main() {
    place = uv;
    tint = color * _Color;
    gl_Position = ToClip(position);
}
end
fragment
in vec2 place;
in vec4 tint;
out vec4 result;
void main() { result = texture(_MainTex, place) * tint; }
end
