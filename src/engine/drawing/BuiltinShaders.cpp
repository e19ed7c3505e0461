#include "engine/drawing/BuiltinShaders.h"

namespace Orvane {

namespace {
    // What both stages of every shader know, beside the properties that the shader declares.
    constexpr std::string_view COMMON = R"(
layout(std140) uniform View {
    mat4 viewMatrix, projectionMatrix, viewProjection;
    vec4 cameraPosition;                     // w: 1 when orthographic
    vec4 screenSize;                         // of the target: width, height, 1 / width, 1 / height
    vec4 clipRange;                          // near, far
    vec4 frameTime;                          // game time modulo 7100, its sine and cosine, the length of the frame
    vec4 ambientLight;
    vec4 fogColor;
    vec4 fogRange;                           // start, end
    vec4 lightPositions[8];                  // w = 0: xyz is the direction to the light; else its range
    vec4 lightColors[8];
    uvec4 lightMasks[2];
    int lightCount, shadowLight, softShadows;
    mat4 worldToShadowMap;
};
)";

    constexpr std::string_view VERTEX = R"(
layout(location = 0) in vec3 position;
layout(location = 1) in vec3 normal;
layout(location = 2) in vec4 tangent;
layout(location = 3) in vec4 color;          // white where the mesh has none
layout(location = 4) in vec2 uv;
layout(location = 5) in vec2 uv2;
layout(location = 6) in vec2 uv3;
layout(location = 7) in vec2 uv4;
layout(location = 8) in mat4 instancePlacement;
layout(location = 12) in uvec4 boneIndices;  // up to four bones pull at the vertex
layout(location = 13) in vec4 boneWeights;
layout(location = 14) in vec4 lightmapScaleOffset;
layout(location = 15) in ivec2 instanceNumbers;
flat out int objectLayer;
mat4 objectToWorld;                          // for this vertex, its bones included
#ifdef SKINNED
uniform samplerBuffer boneMatrices;          // three rows each
vec4 BoneRow(int row) { return texelFetch(boneMatrices, row); }
#elif defined GPUSKIN                        // one of a crowd, in poses that ClipBaker has painted
vec4 BoneRow(int pixel) {
    int width = int(_GPUSkinning_TextureSize_NumPixelsPerFrame.x);
    return texelFetch(_GPUSkinning_TextureMatrix, ivec2(pixel % width, pixel / width), 0);
}
#endif
#if defined SKINNED || defined GPUSKIN
mat3x4 PoseFrom(int firstRow) {              // the rows of what the bones make together
    mat3x4 rows = mat3x4(0.0);
    vec4 pull = max(boneWeights, 0.0);
    for (int i = 0; i < 4; ++i) {
        int row = firstRow + int(boneIndices[i]) * 3;
        if (pull[i] > 0.0) rows += pull[i] * mat3x4(BoneRow(row), BoneRow(row + 1), BoneRow(row + 2));
    }
    return rows / (pull.x + pull.y + pull.z + pull.w);
}
#endif
mat4 Pulled() {
#if defined SKINNED || defined GPUSKIN
    if (all(lessThanEqual(boneWeights, vec4(0.0)))) return instancePlacement;
#endif
#ifdef SKINNED
    return mat4(transpose(PoseFrom(instanceNumbers.y * 3)));
#elif defined GPUSKIN
    int frameSize = int(_GPUSkinning_TextureSize_NumPixelsPerFrame.z);
    vec4 now = _GPUSkinning_FrameIndex_PixelSegmentation;
    vec4 last = _GPUSkinning_FrameIndex_PixelSegmentation_Blend_CrossFade;
    mat3x4 rows = PoseFrom(int(now.y) + int(now.x) * frameSize);
    if (last.xy != now.xy) rows = PoseFrom(int(last.y) + int(last.x) * frameSize) * (1.0 - last.z) + rows * last.z;
    return instancePlacement * mat4(transpose(rows));
#else
    return instancePlacement;
#endif
}
vec3 ToWorld(vec3 local) { return (objectToWorld * vec4(local, 1.0)).xyz; }
vec4 ToClip(vec3 local) { return viewProjection * vec4(ToWorld(local), 1.0); }
vec3 NormalToWorld(vec3 local) { return normalize(transpose(inverse(mat3(objectToWorld))) * local); }
)";

    // The main function of a shader's text runs inside this one.
    constexpr std::string_view VERTEX_MAIN = R"(
#undef main
void main() {
#ifdef GPUSKIN
    objectLayer = int(_GPUSkinning_FrameIndex_PixelSegmentation.z);
#else
    objectLayer = instanceNumbers.x;
#endif
    objectToWorld = Pulled();
    ShadeVertex();
}
)";

    constexpr std::string_view FRAGMENT = R"(
flat in int objectLayer;
vec3 Fogged(vec3 color, vec3 world) {
    float share = clamp((distance(world, cameraPosition.xyz) - fogRange.x) / max(fogRange.y - fogRange.x, 1e-4), 0.0, 1.0);
    return mix(color, fogColor.rgb, share);
}
#ifdef SHADOWS
uniform sampler2D shadowMap;
float ShadowAt(vec3 world, float slope) {    // 0: in full shadow
    if (objectLayer >= 32) return 1.0;       // it receives none
    vec3 place = (worldToShadowMap * vec4(world, 1.0)).xyz;
    if (any(lessThan(place, vec3(0.0))) || any(greaterThan(place, vec3(1.0)))) return 1.0;
    vec2 pixel = 1.0 / vec2(textureSize(shadowMap, 0));
    mat3 axes = transpose(mat3(worldToShadowMap));
    float rise = min(sqrt(1.0 - slope * slope) / slope, 5.0) * pixel.x * length(axes[2]) / length(axes[0]);
    float depth = place.z - rise * (1.0 + float(softShadows)) - 0.0001, lit = 0.0;    // not shaded by its own surface
    int reach = softShadows;
    for (int x = -reach; x <= reach; ++x)
        for (int y = -reach; y <= reach; ++y) lit += step(depth, texture(shadowMap, place.xy + vec2(x, y) * pixel).r);
    return lit / float((2 * reach + 1) * (2 * reach + 1));
}
#endif
vec3 LightAt(vec3 world, vec3 normal) {      // all lights of this object's layer, without the ambient one
    vec3 sum = vec3(0.0);
    for (int i = 0; i < lightCount; ++i) {
        if ((lightMasks[i / 4][i % 4] & (1u << uint(objectLayer % 32))) == 0u) continue;
        vec4 light = lightPositions[i];
        vec3 way = light.w > 0.0 ? light.xyz - world : light.xyz;
        float fade = light.w > 0.0 ? max(1.0 - dot(way, way) / (light.w * light.w), 0.0) : 1.0;
        float slope = max(dot(normal, normalize(way)), 0.0), seen = 1.0;
#ifdef SHADOWS
        if (i == shadowLight && slope > 0.0) seen = ShadowAt(world, slope);
#endif
        sum += lightColors[i].rgb * slope * fade * fade * seen;
    }
    return sum;
}
)";

    // The world position as "worldPosition", the texture's place as "place", the vertex colour times _Color as "tint".
#define PLAIN \
    R"(
vertex
out vec3 worldPosition;
out vec2 place;
out vec4 tint;
void main() {
    worldPosition = ToWorld(position);
    place = uv * _MainTex_ST.xy + _MainTex_ST.zw;
    tint = color * _Color;
    gl_Position = ToClip(position);
}
end
fragment
in vec3 worldPosition;
in vec2 place;
in vec4 tint;
out vec4 result;
void main() {
    result = texture(_MainTex, place) * tint;
#ifdef CLIP
    if (any(lessThan(worldPosition.xy, _ClipRect.xy)) || any(greaterThanEqual(worldPosition.xy, _ClipRect.zw))) discard;
#endif
#ifdef ALPHACLIP
    if (result.a < 0.001) discard;
#endif
#ifdef FOG
    result.rgb = Fogged(result.rgb, worldPosition);
#endif
}
end
)"

    constexpr std::string_view SOURCES[] = {
        R"(shader Orvane/Unlit/Color
texture _MainTex white
color _Color 1 1 1 1
keywords FOG
pass
)" PLAIN,

        R"(shader Orvane/Unlit/Texture
texture _MainTex white
color _Color 1 1 1 1
keywords FOG
pass
)" PLAIN,

        R"(shader Orvane/Unlit/Transparent
texture _MainTex white
color _Color 1 1 1 1
keywords FOG
queue transparent
tag RenderType Transparent
pass
blend alpha
write off
)" PLAIN,

        R"(shader Orvane/Sprite
texture _MainTex white
color _Color 1 1 1 1
queue transparent
tag RenderType Transparent
pass
blend alpha
cull off
write off
)" PLAIN,

        // Widgets: cut off at a rectangle of the world with CLIP, and by what masks have left in the stencil buffer.
        R"(shader Orvane/UI
texture _MainTex white
color _Color 1 1 1 1
vector _ClipRect -1e9 -1e9 1e9 1e9
float _Stencil 0
float _StencilComp 7
float _StencilOp 0
float _StencilReadMask 255
float _StencilWriteMask 255
float _ColorMask 15
keywords CLIP ALPHACLIP
queue transparent
tag RenderType Transparent
pass
blend alpha
cull off
depth always
write off
mask [_ColorMask]
stencil [_Stencil] [_StencilComp] [_StencilOp] [_StencilReadMask] [_StencilWriteMask]
)" PLAIN,

        R"(shader Orvane/Lit
texture _MainTex white
color _Color 1 1 1 1
float _Cutoff 0
float _Dither 1
keywords FOG LIGHTMAP DITHER
tag RenderType Opaque
pass
vertex
out vec3 worldPosition;
out vec3 worldNormal;
out vec2 place;
out vec2 lightmapPlace;
out vec4 tint;
void main() {
    worldPosition = ToWorld(position);
    worldNormal = NormalToWorld(normal);
    place = uv * _MainTex_ST.xy + _MainTex_ST.zw;
    lightmapPlace = uv2 * lightmapScaleOffset.xy + lightmapScaleOffset.zw;
    tint = color * _Color;
    gl_Position = ToClip(position);
}
end
fragment
uniform sampler2D lightmapColor;
in vec3 worldPosition;
in vec3 worldNormal;
in vec2 place;
in vec2 lightmapPlace;
in vec4 tint;
out vec4 result;
void main() {
    result = texture(_MainTex, place) * tint;
    if (result.a < _Cutoff) discard;
#ifdef DITHER
    const float PATTERN[16] = float[](0.5, 8.5, 2.5, 10.5, 12.5, 4.5, 14.5, 6.5, 3.5, 11.5, 1.5, 9.5, 15.5, 7.5, 13.5, 5.5);
    if (PATTERN[int(gl_FragCoord.x) % 4 + int(gl_FragCoord.y) % 4 * 4] > _Dither * 16.0) discard;    // that share is seen
#endif
#ifdef LIGHTMAP
    result.rgb *= texture(lightmapColor, lightmapPlace).rgb;
#else
    result.rgb *= ambientLight.rgb + LightAt(worldPosition, normalize(worldNormal));
#endif
#ifdef FOG
    result.rgb = Fogged(result.rgb, worldPosition);
#endif
}
end
)",

        R"(shader Orvane/Blit
texture _MainTex white
pass
cull off
depth always
write off
vertex
out vec2 place;
void main() {
    place = uv;
    gl_Position = ToClip(position);
}
end
fragment
in vec2 place;
out vec4 result;
void main() { result = texture(_MainTex, place); }
end
)",

        // Lines of one colour, given by the material or by each vertex.
        R"(shader Orvane/Common/Color
color _TintCol 1 1 1 1
queue transparent
pass
blend alpha
cull off
vertex
out vec4 tint;
void main() {
    tint = color * _TintCol;
    gl_Position = ToClip(position);
}
end
fragment
in vec4 tint;
out vec4 result;
void main() { result = tint; }
end
)",

        // What a light with shadows sees.
        R"(shader Orvane/ShadowCaster
tag RenderType Opaque
pass
mask none
vertex
void main() { gl_Position = ToClip(position); }
end
fragment
void main() {}
end
)",

        // Stands in for a shader that can't be compiled.
        R"(shader Orvane/Error
pass
vertex
void main() { gl_Position = ToClip(position); }
end
fragment
out vec4 result;
void main() { result = vec4(1.0, 0.0, 1.0, 1.0); }
end
)"};

    std::string_view NameIn(std::string_view source) { return source.substr(7, source.find('\n') - 7); }

    std::string Head(const Shader& shader, uint64_t keywords, bool isVertex) {
        std::string head = "#version 330 core\n";
        for (size_t i = 0; i < shader.keywords().size(); ++i)
            if (keywords >> i & 1) head += "#define " + shader.keywords()[i] + " 1\n";
        if (keywords & Shader::SKINNED) head += "#define SKINNED 1\n";
        if (keywords & Shader::SHADOWS) head += "#define SHADOWS 1\n";
        head += COMMON;
        for (auto& [name, id, kind, isInstanced] : shader.properties()) {
            if (kind == Shader::TEXTURE)
                head += "uniform sampler2D " + name + "; uniform vec4 " + name + "_ST, " + name + "_TexelSize;\n";
            else if (!isInstanced) head += (kind == Shader::FLOAT ? "uniform float " : "uniform vec4 ") + name + ";\n";
            else if (isVertex)
                head += "uniform samplerBuffer " + name + "List; uniform ivec2 " + name + "Range;\n#define " + name +
                        " texelFetch(" + name + "List, min(" + name + "Range.x + gl_InstanceID, " + name + "Range.y))" +
                        (kind == Shader::FLOAT ? ".x\n" : "\n");
        }
        return head;
    }
}

Asset<Shader> BuiltinShader(std::string_view name) {
    static auto& made = *new std::vector<std::shared_ptr<Shader>>;    // they stay for good
    for (std::string_view source : SOURCES) {
        if (NameIn(source) != name) continue;
        made.push_back(Make<Shader>(source));
        return made.back();
    }
    return {};
}

std::string VertexSource(const Shader& shader, const Shader::Pass& pass, uint64_t keywords) {
    return Head(shader, keywords, true).append(VERTEX) + "#define main ShadeVertex\n" + pass.vertex +
           VERTEX_MAIN.data();
}

std::string FragmentSource(const Shader& shader, const Shader::Pass& pass, uint64_t keywords) {
    return Head(shader, keywords, false).append(FRAGMENT) + pass.fragment;
}

}
