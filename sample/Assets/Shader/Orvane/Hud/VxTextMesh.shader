# A line of text above something in the world.
shader Orvane/Hud/VxTextMesh
texture _MainTex white
keywords DYNAMIC_FONT               # the texture holds shapes without colours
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
    place = uv;
    tint = color;
    gl_Position = ToClip(position);
}
end
fragment
in vec2 place;
in vec4 tint;
out vec4 result;
void main() {
#ifdef DYNAMIC_FONT
    result = vec4(tint.rgb, tint.a * texture(_MainTex, place).a);
#else
    result = texture(_MainTex, place) * tint;
#endif
}
end
