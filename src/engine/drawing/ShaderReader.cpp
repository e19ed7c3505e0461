#include <algorithm>
#include <stdexcept>

#include "base/Text.h"
#include "engine/bundles/Bundle.h"
#include "engine/drawing/Shader.h"
#include "engine/drawing/Texture2D.h"
#include "engine/objects/TextAsset.h"
#include "engine/system/Log.h"

namespace Orvane {

// Reads the text of a shader, line by line.
class ShaderReader {
public:
    ShaderReader(std::string_view text, Shader& shader) : mText(text), mShader(shader) {
        mShader.mLevels.emplace_back();
        try {
            while (NextLine()) ReadLine();
            Finish();
        } catch (const std::exception& error) {
            throw std::runtime_error("line " + std::to_string(mLine) + ": " + error.what());
        }
    }

private:
    [[noreturn]] static void Fail(const std::string& reason) { throw std::runtime_error(reason); }

    bool NextRawLine(std::string_view& line) {
        if (mText.empty()) return false;
        size_t end = std::min(mText.find('\n'), mText.size());
        line = mText.substr(0, end);
        mText.remove_prefix(std::min(end + 1, mText.size()));
        ++mLine;
        return true;
    }

    bool NextLine() {    // the words of the next line that has any
        std::string_view line;
        while (NextRawLine(line)) {
            mWords = Split(Replace(Trim(line.substr(0, line.find('#'))), "\t", " "), " ", true);
            if (!mWords.empty()) return true;
        }
        return false;
    }

    const std::string& Word(size_t i) const {
        if (i >= mWords.size()) Fail("\"" + mWords[0] + "\" needs more after it");
        return mWords[i];
    }
    float Number(size_t i) const {
        auto number = ParseNumber<float>(Word(i));
        if (!number) Fail("\"" + mWords[i] + "\" is no number");
        return *number;
    }

    std::string Block() {    // up to "end"; the compiler counts lines as the file does
        std::string block = "#line " + std::to_string(mLine + 1) + "\n";
        std::string_view line;
        while (NextRawLine(line)) {
            if (Trim(line) == "end") return block;
            block += line;
            block += '\n';
        }
        Fail("\"" + mWords[0] + "\" has no \"end\"");
    }

    // One of the names by its place in the list, or a number, or a property in brackets.
    Shader::State State(size_t i, std::initializer_list<std::string_view> names) const {
        const std::string& word = Word(i);
        if (word.size() > 2 && word.front() == '[' && word.back() == ']')
            return {0, PropertyId(word.substr(1, word.size() - 2)).id};
        for (size_t n = 0; n < names.size(); ++n)
            if (names.begin()[n] == word) return int(n);
        if (auto number = ParseNumber<int>(word)) return *number;
        Fail("\"" + word + "\" is unknown here");
    }

    void ReadLine() {
        const std::string& what = mWords[0];
        if (what == "shader") mShader.name = Join({mWords.begin() + 1, mWords.end()}, " ");
        else if (what == "instanced" || what == "texture" || what == "color" || what == "vector" || what == "float")
            ReadProperty();
        else if (what == "keywords")
            mShader.mKeywords.insert(mShader.mKeywords.end(), mWords.begin() + 1, mWords.end());
        else if (what == "queue") ReadQueue();
        else if (what == "include") Include(Word(1));
        else if (what == "tag") mShader.mTags.emplace_back(Word(1), Word(2));
        else if (what == "lod") ReadLevel();
        else if (what == "common") mCommon += Block();
        else if (what == "pass") Passes().emplace_back().name = mWords.size() > 1 ? mWords[1] : "";
        else if (Passes().empty()) Fail("\"" + what + "\" is unknown, or belongs into a pass");
        else ReadPassLine(Passes().back());
    }

    void Include(const std::string& path) {
        auto file = Bundle::Find<TextAsset>(path);
        if (!file) Fail("there is no text " + path);
        mShader.includes.push_back(path);
        if (++mDepth > 8) Fail("texts include each other");
        std::string_view rest = std::exchange(mText, file->text());
        int line = std::exchange(mLine, 0);
        try {
            while (NextLine()) ReadLine();
        } catch (const std::exception& error) {
            Fail(path + " line " + std::to_string(std::exchange(mLine, line)) + ": " + error.what());
        }
        mText = rest;
        mLine = line;
        --mDepth;
    }

    void ReadProperty() {
        bool isInstanced = mWords[0] == "instanced";
        if (isInstanced) mWords.erase(mWords.begin());
        if (mWords.empty()) Fail("\"instanced\" needs a property");
        const std::string& kind = mWords[0];
        PropertyId id = Word(1);
        PropertyBlock& defaults = mShader.mDefaults;
        if (kind == "texture") {
            defaults.SetTexture(id, DefaultTexture(mWords.size() > 2 ? mWords[2] : "white"));
            defaults.SetVector(mWords[1] + "_ST", {1, 1, 0, 0});
            mShader.mProperties.push_back({mWords[1], id.id, Shader::TEXTURE, false});
        } else if (kind == "float") {
            defaults.SetFloat(id, mWords.size() > 2 ? Number(2) : 0);
            mShader.mProperties.push_back({mWords[1], id.id, Shader::FLOAT, isInstanced});
        } else if (kind == "vector" || kind == "color") {
            Vector4 value = kind == "color" ? Vector4(1) : Vector4();
            for (size_t i = 2; i < mWords.size() && i < 6; ++i) value[int(i - 2)] = Number(i);
            defaults.SetVector(id, value);
            mShader.mProperties.push_back(
                {mWords[1], id.id, kind == "color" ? Shader::COLOR : Shader::VECTOR, isInstanced});
        } else {
            Fail("\"" + kind + "\" is no kind of property");
        }
        if (isInstanced && kind == "texture") Fail("a texture can't be instanced");
    }

    Asset<Texture2D> DefaultTexture(const std::string& name) const {
        if (name == "white") return Texture2D::White();
        if (name == "black") return Texture2D::Black();
        if (name == "gray") return Make<Texture2D>(Picture{1, 1, {128, 128, 128, 255}});
        if (name == "bump") return Make<Texture2D>(Picture{1, 1, {128, 128, 255, 255}});
        Fail("\"" + name + "\" is no texture");
    }

    void ReadQueue() {
        std::string_view word = Word(1);
        size_t sign = std::min(word.find_first_of("+-", 1), word.size());
        std::string_view base = word.substr(0, sign);
        struct {
            std::string_view name;
            int queue;
        } known[] = {
            {"background", 1000}, {"geometry", 2000}, {"alphatest", 2450}, {"transparent", 3000}, {"overlay", 4000}};
        std::optional<int> queue = ParseNumber<int>(base);
        for (auto& k : known)
            if (k.name == base) queue = k.queue;
        std::optional<int> more = sign < word.size() ? ParseNumber<int>(word.substr(sign)) : 0;
        if (!queue || !more) Fail("\"" + mWords[1] + "\" is no queue");
        mShader.mRenderQueue = std::clamp(*queue + *more, 0, 5000);
    }

    void ReadLevel() {
        if (!Passes().empty()) mShader.mLevels.emplace_back();
        mShader.mLevels.back().lod = int(Number(1));
    }

    void ReadPassLine(Shader::Pass& pass) {
        static const std::initializer_list<std::string_view> compares = {
            "never", "less", "equal", "lessequal", "greater", "notequal", "greaterequal", "always"};
        static const std::initializer_list<std::string_view> factors = {"zero",
                                                                        "one",
                                                                        "dstcolor",
                                                                        "srccolor",
                                                                        "oneminusdstcolor",
                                                                        "srcalpha",
                                                                        "oneminussrccolor",
                                                                        "dstalpha",
                                                                        "oneminusdstalpha",
                                                                        "srcalphasaturate",
                                                                        "oneminussrcalpha"};
        const std::string& what = mWords[0];
        if (what == "vertex") pass.vertex = mCommon + Block();
        else if (what == "fragment") pass.fragment = mCommon + Block();
        else if (what == "cull") pass.cull = State(1, {"off", "front", "back"});
        else if (what == "depth") pass.depth = State(1, compares);
        else if (what == "write") pass.write = State(1, {"off", "on"});
        else if (what == "offset") pass.offset[0] = Number(1), pass.offset[1] = Number(2);
        else if (what == "mask") ReadMask(pass);
        else if (what == "blend") {
            struct {
                std::string_view name;
                int factors[4];
            } known[] = {
                {"off", {Shader::ONE, Shader::ZERO, Shader::ONE, Shader::ZERO}},
                {"alpha", {Shader::SRC_ALPHA, Shader::ONE_MINUS_SRC_ALPHA, Shader::ONE, Shader::ONE_MINUS_SRC_ALPHA}},
                {"add", {Shader::SRC_ALPHA, Shader::ONE, Shader::ONE, Shader::ONE}},
                {"premultiplied", {Shader::ONE, Shader::ONE_MINUS_SRC_ALPHA, Shader::ONE, Shader::ONE_MINUS_SRC_ALPHA}},
                {"multiply", {Shader::DST_COLOR, Shader::ZERO, Shader::DST_COLOR, Shader::ZERO}}};
            for (auto& k : known)
                if (k.name == Word(1) && mWords.size() == 2) return (void)std::copy_n(k.factors, 4, pass.blend);
            for (size_t i = 0; i < 4; ++i) pass.blend[i] = State(mWords.size() > 3 ? 1 + i : 1 + i % 2, factors);
        } else if (what == "stencil") {
            pass.stencil[0] = State(1, {});
            pass.stencil[1] = State(2, compares);
            pass.stencil[2] = State(3, {"keep", "zero", "replace", "increase", "decrease", "invert"});
            for (size_t i = 4; i < 6 && i < mWords.size(); ++i) pass.stencil[i - 1] = State(i, {});
        } else {
            Fail("\"" + what + "\" is unknown");
        }
    }

    void ReadMask(Shader::Pass& pass) {
        const std::string& word = Word(1);
        if (word[0] == '[') return (void)(pass.mask = State(1, {}));
        int mask = 0;
        for (char c : word) {
            size_t bit = std::string_view("rgba").find(c);
            if (bit == std::string_view::npos && word != "none") Fail("\"" + word + "\" names more than r, g, b and a");
            if (word != "none") mask |= 1 << bit;
        }
        pass.mask = mask;
    }

    void Finish() {
        if (mShader.name.empty()) Fail("the shader has no name");
        if (mShader.mKeywords.size() > 62) Fail("more than 62 keywords");
        for (auto& level : mShader.mLevels) {
            if (level.passes.empty()) Fail("the shader has no pass");
            for (auto& pass : level.passes) {
                if (pass.vertex.empty() || pass.fragment.empty()) Fail("a pass needs \"vertex\" and \"fragment\"");
                mShader.mIsLit |= pass.fragment.find("LightAt") != pass.fragment.npos;
            }
        }
        std::sort(mShader.mLevels.begin(), mShader.mLevels.end(), [](auto& a, auto& b) { return a.lod > b.lod; });
    }

    std::vector<Shader::Pass>& Passes() { return mShader.mLevels.back().passes; }

    std::string_view mText;
    Shader& mShader;
    std::vector<std::string> mWords;
    std::string mCommon;
    int mLine = 0, mDepth = 0;
};

Shader::Shader(std::string_view text, std::string_view file) : file(file) { ShaderReader(text, *this); }

std::shared_ptr<Shader> Shader::Parse(std::string_view text, std::string_view file) {
    try {
        return Make<Shader>(text, file);
    } catch (const std::exception& error) {
        Log::Error("The shader " + std::string(file) + " can't be used: " + error.what());
        return nullptr;
    }
}

}
