# A line of text with an outline. uv2.x: its colour; uv3, uv4: the lower left and upper right corner of the glyph.
shader Orvane/Hud/VxTextMeshOutline
texture _MainTex white
float _UnitPerPixel 0.03125         # world units in one pixel of the texture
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
flat out vec3 outline;
flat out vec4 bounds;
void main() {
    vec2 outwards = vec2(equal(uv, uv4)) - vec2(equal(uv, uv3));    // a pixel more on each side for the outline
    place = uv + outwards / vec2(textureSize(_MainTex, 0));
    tint = color;
    float red = floor(uv2.x * 255.0 + 0.00002), rest = (uv2.x * 255.0 - red) * 255.0 + 0.005;
    outline = vec3(red / 255.0, floor(rest) / 254.0, min(fract(rest) * 260.0 / 255.0, 1.0));
    bounds = vec4(uv3, uv4);
    gl_Position = ToClip(position + vec3(outwards * _UnitPerPixel, 0.0));
}
end
fragment
in vec2 place;
in vec4 tint;
flat in vec3 outline;
flat in vec4 bounds;
out vec4 result;
vec4 At(float x, float y) {    // transparent outside of this picture, where the texture has others
    vec2 at = place + vec2(x, y) / vec2(textureSize(_MainTex, 0));
    bool isInside = all(greaterThanEqual(at, bounds.xy)) && all(lessThanEqual(at, bounds.zw));
    return isInside ? texture(_MainTex, at) : vec4(0.0);
}
void main() {
    vec4 inner = At(0.0, 0.0);
    float around = inner.a;
    around = max(around, max(max(At(1.0, 0.0).a, At(-1.0, 0.0).a), max(At(0.0, 1.0).a, At(0.0, -1.0).a)));
    around = max(around, max(max(At(0.7, 0.7).a, At(-0.7, 0.7).a), max(At(0.7, -0.7).a, At(-0.7, -0.7).a)));
#ifdef DYNAMIC_FONT
    inner.rgb = vec3(1.0);
#endif
    result = vec4(mix(outline, inner.rgb * tint.rgb, inner.a), around * tint.a);
}
end
