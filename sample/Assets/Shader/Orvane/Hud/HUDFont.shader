# Glyphs above heads: as HUDSprite, but only the opacity comes from the texture.
shader Orvane/Unlit/HUDFont
texture _MainTex white
queue transparent
tag RenderType Transparent
pass
blend alpha
cull off
depth always
write off
vertex
out vec2 place;
out vec4 tint;
void main() {
    place = uv * _MainTex_ST.xy + _MainTex_ST.zw;
    tint = color;
    gl_Position = projectionMatrix * (viewMatrix * vec4(ToWorld(position), 1.0) + vec4(uv2, 0.0, 0.0));
}
end
fragment
in vec2 place;
in vec4 tint;
out vec4 result;
void main() { result = vec4(tint.rgb, tint.a * texture(_MainTex, place).a); }
end
