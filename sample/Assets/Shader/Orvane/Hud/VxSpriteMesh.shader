# Sprites above something in the world. uv2.y: how much of them shows, from the left; where that is below 1, uv3 and uv4 are
# the lower left and upper right corner of the sprite.
shader Orvane/Hud/VxSpriteMesh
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
flat out float end;
void main() {
    place = uv;
    tint = color;
    end = uv2.y < 1.0 ? mix(uv3.x, uv4.x, uv2.y) : 1e9;
    gl_Position = ToClip(position);
}
end
fragment
in vec2 place;
in vec4 tint;
flat in float end;
out vec4 result;
void main() {
    if (place.x > end) discard;
    result = texture(_MainTex, place) * tint;
}
end
