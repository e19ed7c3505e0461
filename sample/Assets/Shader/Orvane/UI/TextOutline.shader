shader Orvane/UI/TextOutline
# Text with an outline in the colour and width of its ShaderOutline. Each glyph's quad is made larger by that width, and
# reads the texture only where its own glyph lies.
texture _MainTex white
color _Color 1 1 1 1
float _Stencil 0
float _StencilComp 7
float _StencilOp 0
float _StencilReadMask 255
float _StencilWriteMask 255
queue transparent
tag RenderType Transparent
pass
blend alpha
cull off
depth always
write off
stencil [_Stencil] [_StencilComp] [_StencilOp] [_StencilReadMask] [_StencilWriteMask]
vertex
out vec2 place;
out vec4 tint;
flat out vec4 area;
flat out vec4 outline;                       // colour, width in pixels
int SideOf(float at, float low, float high) {
    return at < low + 1e-5 ? -1 : at > high - 1e-5 ? 1 : 0;    // 0: where a mask has cut the quad
}
void main() {
    area = vec4(min(tangent.xy, tangent.zw), max(tangent.xy, tangent.zw));
    outline = vec4(normal, uv2.x);
    vec2 side = vec2(SideOf(uv.x, area.x, area.z), SideOf(uv.y, area.y, area.w));
    place = uv + side * outline.w * _MainTex_TexelSize.xy;
    if (tangent.y < tangent.w) side.y = -side.y;    // the glyph's upper edge comes first in the texture
    gl_Position = ToClip(position);
    gl_Position.xy += side * outline.w * 2.0 * screenSize.zw * gl_Position.w;
    tint = color * _Color;
}
end
fragment
in vec2 place;
in vec4 tint;
flat in vec4 area;
flat in vec4 outline;
out vec4 result;
float GlyphAt(vec2 at) {
    return all(greaterThanEqual(at, area.xy)) && all(lessThanEqual(at, area.zw)) ? texture(_MainTex, at).a : 0.0;
}
void main() {
    float glyph = GlyphAt(place), around = glyph;
    for (int i = 0; i < 12; ++i) {
        float angle = float(i) * 0.5235988;
        around = max(around, GlyphAt(place + vec2(cos(angle), sin(angle)) * outline.w * _MainTex_TexelSize.xy));
    }
    result = vec4(mix(outline.rgb, tint.rgb, glyph), around * tint.a);
}
end
