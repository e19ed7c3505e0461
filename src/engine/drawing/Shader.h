#pragma once
#include <array>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "base/Make.h"
#include "engine/drawing/PropertyBlock.h"
#include "engine/objects/Asset.h"

namespace Orvane {

// How things are drawn, read from a text of ours around GLSL:
//
//     shader Orvane/Unlit/Texture            # its name; "#" begins a remark
//     texture _MainTex white                 # properties and their defaults: texture white|black|gray|bump,
//     color _Color 1 1 1 1                   #   color, vector, float; with "instanced" in front of the line, each
//     keywords FOG CLIP                      #   instance may have its own (vector and float only)
//     queue transparent+1                    # background 1000, geometry 2000, alphatest 2450, transparent 3000,
//                                            #   overlay 4000
//     include Assets/Shader/light.txt        # the lines of another file, as if they stood here
//     tag RenderType Opaque                  # any words, for whoever asks
//     lod 200                                # what follows is for Quality::shaderMaxLod >= 200; the best that may be
//                                            #   is used
//     pass                                   # each pass draws once more
//     blend alpha                            # off alpha add premultiplied multiply, or two factors, or four
//     cull off                               # back front off
//     depth lessequal                        # never less equal lessequal greater notequal greaterequal always
//     write off                              # the depth buffer: on off
//     mask rgba                              # the colours written
//     stencil REF COMPARE OP [READ [WRITE]]  # compare as for depth; op keep zero replace increase decrease invert
//     offset -1 -1                           # nearer to the camera
//     vertex                                 # GLSL from the next line on, up to "end"
//     ...
//     end
//     fragment
//     ...
//     end
//
// Any of these states can be a property's name in brackets, as in `cull [_Cull]`: then its number counts, from 0 in the
// order above. `common ... end` before a pass is put in front of the GLSL of both stages. What every stage can use is
// at the top of BuiltinShaders.cpp. A keyword that is on is #defined.
class Shader : public Resource, public std::enable_shared_from_this<Shader> {
public:
    // A text with a fault is logged with the file's name, the line and the reason, and gives null.
    static std::shared_ptr<Shader> Parse(std::string_view text, std::string_view file);
    // Throws a runtime_error that says what is wrong.
    explicit Shader(std::string_view text, std::string_view file = {});
    void Construct();

    // For messages: the file that it was read from (empty: a built-in one), and the files that this includes.
    std::string file;
    std::vector<std::string> includes;

    static Asset<Shader> Find(std::string_view name);    // among the built-in ones and all that are in memory
    static int PropertyToId(std::string_view name) { return PropertyId(name).id; }    // never 0

    // For all shaders: values of properties that a shader uses without declaring them.
    static PropertyBlock& globals;
    static void EnableKeyword(std::string_view keyword);
    static void DisableKeyword(std::string_view keyword);
    static bool IsKeywordEnabled(std::string_view keyword);

    enum Kind : uint8_t { FLOAT, VECTOR, COLOR, TEXTURE };
    struct Property {
        std::string name;
        int id;
        Kind kind;
        bool isInstanced;
    };
    const std::vector<Property>& properties() const { return mProperties; }
    const Property* FindProperty(PropertyId id) const;
    const PropertyBlock& defaults() const { return mDefaults; }
    int renderQueue() const { return mRenderQueue; }
    std::string_view Tag(std::string_view name) const;

    // Keywords are bits in the order of the shader's own list.
    const std::vector<std::string>& keywords() const { return mKeywords; }
    static constexpr uint64_t SKINNED = uint64_t(1) << 63;    // set by the engine for meshes that follow bones
    // Set by the engine while a light throws shadows, for shaders that ask for the lights.
    static constexpr uint64_t SHADOWS = uint64_t(1) << 62;
    uint64_t KeywordBit(std::string_view keyword) const;    // 0 when it has no such keyword
    uint64_t GlobalKeywords() const;                        // those that are on for all shaders

    struct State {    // a number, or the property that holds it
        int value = 0;
        int property = 0;
        State(int value = 0, int property = 0) : value(value), property(property) {}
    };
    enum Compare { NEVER, LESS, EQUAL, LESS_EQUAL, GREATER, NOT_EQUAL, GREATER_EQUAL, ALWAYS };
    enum Cull { CULL_OFF, CULL_FRONT, CULL_BACK };
    enum Factor {
        ZERO,
        ONE,
        DST_COLOR,
        SRC_COLOR,
        ONE_MINUS_DST_COLOR,
        SRC_ALPHA,
        ONE_MINUS_SRC_COLOR,
        DST_ALPHA,
        ONE_MINUS_DST_ALPHA,
        SRC_ALPHA_SATURATE,
        ONE_MINUS_SRC_ALPHA
    };
    enum StencilOp { KEEP, ZERO_OUT, REPLACE, INCREASE, DECREASE, INVERT };
    struct Pass {
        std::string name, vertex, fragment;
        State blend[4] = {ONE, ZERO, ONE, ZERO};    // source, target; the same for alpha
        State cull = CULL_BACK, depth = LESS_EQUAL, write = 1, mask = 15;
        // Reference, compare, operation when passed, read and write masks.
        State stencil[5] = {0, ALWAYS, KEEP, 255, 255};
        std::array<float, 2> offset{};
        // The device's program for each set of keywords.
        mutable std::vector<std::pair<uint64_t, std::unique_ptr<GpuObject>>> gpu;
    };
    const std::vector<Pass>& passes() const;       // those of the highest "lod" that Quality::shaderMaxLod allows
    uint64_t fogBit() const { return mFogBit; }    // KeywordBit of "FOG"; the engine switches it
    uint64_t lightmapBit() const { return mLightmapBit; }
    bool isLit() const { return mIsLit; }         // its code asks for the lights
    bool Compile(uint64_t keywords = 0) const;    // all passes now, not when first drawn; faults are logged

private:
    friend class ShaderReader;
    void OnUnload() override;

    struct Level {
        int lod = 0;
        std::vector<Pass> passes;
    };
    std::vector<Property> mProperties;
    PropertyBlock mDefaults;
    std::vector<std::string> mKeywords;
    std::vector<std::pair<std::string, std::string>> mTags;
    std::vector<Level> mLevels;
    int mRenderQueue = 2000;
    uint64_t mFogBit = 0, mLightmapBit = 0;
    bool mIsLit = false;
    mutable uint64_t mGlobalBits = 0;
    mutable uint32_t mGlobalVersion = 0;
};

}
