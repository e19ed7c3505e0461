# Sprites with an outline. uv2: its colour, and how much of the sprite shows, from the left; uv3, uv4: the lower left and
# upper right corner of the sprite.
shader Orvane/Hud/VxSpriteMeshOutline
texture _MainTex white
float _UnitPerPixel 0.03125         # world units in one pixel of the texture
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
flat out float end;
void main() {
    vec2 outwards = vec2(equal(uv, uv4)) - vec2(equal(uv, uv3));    // a pixel more on each side for the outline
    place = uv + outwards / vec2(textureSize(_MainTex, 0));
    tint = color;
    float red = floor(uv2.x * 255.0 + 0.00002), rest = (uv2.x * 255.0 - red) * 255.0 + 0.005;
    outline = vec3(red / 255.0, floor(rest) / 254.0, min(fract(rest) * 260.0 / 255.0, 1.0));
    bounds = vec4(uv3, uv4);
    end = uv2.y < 1.0 ? mix(uv3.x, uv4.x, uv2.y) : 1e9;
    gl_Position = ToClip(position + vec3(outwards * _UnitPerPixel, 0.0));
}
end
fragment
in vec2 place;
in vec4 tint;
flat in vec3 outline;
flat in vec4 bounds;
flat in float end;
out vec4 result;
vec4 At(float x, float y) {    // transparent outside of this picture, where the texture has others
    vec2 at = place + vec2(x, y) / vec2(textureSize(_MainTex, 0));
    bool isInside = all(greaterThanEqual(at, bounds.xy)) && all(lessThanEqual(at, bounds.zw));
    return isInside ? texture(_MainTex, at) : vec4(0.0);
}
void main() {
    if (place.x > end) discard;
    vec4 inner = At(0.0, 0.0);
    float around = inner.a;
    around = max(around, max(max(At(1.0, 0.0).a, At(-1.0, 0.0).a), max(At(0.0, 1.0).a, At(0.0, -1.0).a)));
    around = max(around, max(max(At(0.7, 0.7).a, At(-0.7, 0.7).a), max(At(0.7, -0.7).a, At(-0.7, -0.7).a)));
    result = vec4(mix(outline, inner.rgb * tint.rgb, inner.a), around * tint.a);
}
end
