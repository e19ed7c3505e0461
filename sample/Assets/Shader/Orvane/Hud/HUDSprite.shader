# Sprites above heads. All corners of one lie on the same point; "uv2" says how far each stands from it, as the camera sees it.
shader Orvane/Unlit/HUDSprite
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
void main() { result = texture(_MainTex, place) * tint; }
end
