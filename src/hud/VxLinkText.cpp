#include "hud/VxLinkText.h"

#include "base/Numbers.h"
#include "base/Regex.h"
#include "base/Text.h"
#include "engine/objects/SceneObject.h"
#include "engine/widgets/RectTransform.h"

namespace Orvane {

namespace {
#define COLOR "([a-zA-Z]+|#[a-fA-F0-9]+)"
#define QUAD R"(<quad name=(.+?) size=(\d*\.?\d+%?) width=(\d*\.?\d+%?) />)"
    struct Patterns {
        Regex link{"<a color=" COLOR
                   " data=(.+?)>(.*?)</a>|"
                   R"(<quadA name=(.+?) size=(\d*\.?\d+%?) width=(\d*\.?\d+%?) data=(.+?)/>)"};
        Regex sprite{QUAD};
        Regex tag{"<color=" COLOR ">|</color>|" QUAD};
        Regex spriteTag{"<a color=" COLOR " data=.+?>|</a>|<color=" COLOR ">|</color>|" QUAD};
    };
#undef QUAD
#undef COLOR
    const Patterns& patterns() {
        static const Patterns& all = *new Patterns;
        return all;
    }

    // Returns the next element of a list that is filled again. Old elements are reused, so that their texts keep their
    // memory.
    template <class T> T& Next(std::vector<T>& list, size_t& count) {
        if (count == list.size()) list.emplace_back();
        return list[count++];
    }

    int32_t Length(std::string_view text) { return int32_t(CountChars(text)); }

    // Counts the characters of tags, which aren't drawn. A picture counts as one drawn character.
    int32_t CountTags(std::string_view text) {
        int32_t sum = 0;
        std::string_view groups[3];
        for (size_t at = 0; patterns().tag.Find(text, at, groups);) {
            sum += Length(groups[0]) - !groups[2].empty();
            at = size_t(groups[0].data() - text.data()) + groups[0].size();
        }
        return sum;
    }

    // Where the widget's origin lies below `above`, as if nothing were scaled or turned. Null: below the whole scene.
    Vector3 PlaceBelow(const Transform* above, RectTransform& rect) {
        rect.Place();    // a new widget has its place only once the canvas is drawn
        Vector3 place;
        for (const Transform* at = &rect.transform(); at != above; at = at->parent()) place += at->localPosition();
        return place;
    }
}

const std::shared_ptr<VxLinkClickEvent>& VxLinkText::onlinkClick() {
    if (!mOnLinkClick) mOnLinkClick = std::make_shared<VxLinkClickEvent>();
    return mOnLinkClick;
}

void VxLinkText::SetVerticesDirty() {
    Text::SetVerticesDirty();
    if (mText == mParsedFrom) return;
    mParsedFrom = mText;
    ParseText();
    ParseSpriteTags();
}

void VxLinkText::ParseText() {
    mTextParsed.clear();
    std::string_view text = mText, groups[8];
    size_t at = 0, links = 0;
    int32_t length = 0, sum = 0;    // characters so far, and those of them that aren't drawn
    auto add = [&](std::string_view piece) {
        mTextParsed += piece;
        length += Length(piece);
    };
    while (patterns().link.Find(text, at, groups)) {
        auto [whole, color, data, shown, name, size, width, quadData] = std::to_array(groups);
        std::string_view before = text.substr(at, size_t(whole.data() - text.data()) - at);
        add(before);
        sum += CountTags(before);
        LinkInfo& link = Next(mLinkInfos, links);
        link.boxes.clear();
        link.startIndex = (length - sum) * 4;
        if (whole.starts_with("<quadA ")) {
            link.offset = mTextParsed.size();
            int32_t start = length;
            for (std::string_view piece : {std::string_view("<quad name="), name, std::string_view(" size="), size,
                                           std::string_view(" width="), width, std::string_view(" />")})
                add(piece);
            sum += length - start - 1;
            link.endIndex = link.startIndex + 3;
            link.data = quadData;
            link.end = mTextParsed.size();
        } else {
            int32_t start = length;
            for (std::string_view piece : {std::string_view("<color="), color, std::string_view(">")}) add(piece);
            sum += length - start + Length("</color>");
            link.offset = mTextParsed.size();
            add(shown);
            link.end = mTextParsed.size();
            add("</color>");
            link.endIndex = link.startIndex + Length(shown) * 4 - 1;
            link.data = data;
        }
        at = size_t(whole.data() - text.data()) + whole.size();
    }
    mLinkInfos.resize(links);
    mTextParsed += text.substr(at);
}

void VxLinkText::ParseSpriteTags() {
    std::string_view text = mTextParsed, groups[4], tag[1];
    size_t at = 0, tags = 0;
    int32_t glyphs = 0;    // drawn characters before the next picture
    while (patterns().sprite.Find(text, at, groups)) {
        size_t found = size_t(groups[0].data() - text.data());
        for (std::string_view between = text.substr(at, found - at); !between.empty();) {
            std::string_view plain = between, rest;
            if (patterns().spriteTag.Find(between, 0, tag)) {
                plain = between.substr(0, size_t(tag[0].data() - between.data()));
                rest = between.substr(plain.size() + tag[0].size());
            }
            glyphs += Length(plain) - int32_t(std::count(plain.begin(), plain.end(), ' '));
            between = rest;
        }
        float size = ParseNumber<float>(groups[2]).value_or(0), width = ParseNumber<float>(groups[3]).value_or(0);
        SpriteTagInfor& sprite = Next(mListTagInfor, tags);
        sprite.name = groups[1];
        sprite.index = glyphs++;
        sprite.size = {size * width, size};
        sprite.Length = Length(groups[0]);
        sprite.offset = found;
        at = found + groups[0].size();
    }
    mListTagInfor.resize(tags);
}

void VxLinkText::OnPopulateMesh(VertexHelper& mesh) {
    Text::OnPopulateMesh(mesh);
    UpdateLinkBoxes();
    CalcQuadTag();
    DrawSprite();
}

void VxLinkText::UpdateLinkBoxes() {
    auto& characters = generator().characters();
    auto& vertices = generator().vertices();
    float scale = 1 / pixelsPerUnit();
    for (LinkInfo& link : mLinkInfos) {
        link.boxes.clear();
        auto isBefore = [](const TextGenerator::Character& character, size_t byte) { return character.offset < byte; };
        auto first = std::lower_bound(characters.begin(), characters.end(), link.offset, isBefore);
        for (int line = -1; first != characters.end() && first->offset < link.end; ++first) {
            if (first->vertex < 0) continue;
            Vector2 low(vertices[size_t(first->vertex) + 3].position),
                high(vertices[size_t(first->vertex) + 1].position);
            low *= scale;
            high *= scale;
            if (line == first->line) {
                const Rect& box = link.boxes.back();
                low = glm::min(low, Vector2(box.x, box.y));
                high = glm::max(high, Vector2(box.xMax(), box.yMax()));
                link.boxes.pop_back();
            }
            link.boxes.push_back({low.x, low.y, high.x - low.x, high.y - low.y});
            line = first->line;
        }
    }
}

void VxLinkText::CalcQuadTag() {
    mListSprite.clear();
    if (!mSpriteAsset || !mSpriteAsset->texSource) return;
    auto& characters = generator().characters();
    float scale = 1 / pixelsPerUnit();
    Vector2 sheet(mSpriteAsset->texSource->width(), mSpriteAsset->texSource->height());
    for (const SpriteTagInfor& tag : mListTagInfor) {
        auto isBefore = [](const TextGenerator::Character& character, size_t byte) { return character.offset < byte; };
        auto glyph = std::lower_bound(characters.begin(), characters.end(), tag.offset, isBefore);
        const SpriteInfor* sprite = mSpriteAsset->Find(tag.name);
        if (!sprite || glyph == characters.end() || glyph->offset != tag.offset || glyph->vertex < 0) continue;
        const UIVertex* corners = &generator().vertices()[size_t(glyph->vertex)];
        Vector3 low = corners[3].position * scale, high = corners[1].position * scale;
        Vector2 from = Vector2(sprite->rect.x, sprite->rect.y) / sheet,
                to = Vector2(sprite->rect.xMax(), sprite->rect.yMax()) / sheet;
        mListSprite.push_back({low,
                               {low, high, {high.x, low.y, low.z}, {low.x, high.y, low.z}},
                               {from, to, {to.x, from.y}, {from.x, to.y}}});
    }
}

void VxLinkText::DrawSprite() {
    if (!mSpriteGraphic) return;
    static std::vector<Vector3>& places = *new std::vector<Vector3>;
    static std::vector<Vector2>& uvs = *new std::vector<Vector2>;
    static std::vector<uint32_t>& indices = *new std::vector<uint32_t>;
    places.clear();
    uvs.clear();
    indices.clear();
    // The graphic may lie elsewhere. Scales don't count: while a window opens, they are 0 or any other at the moment.
    const Transform* common = &transform();
    while (common && !mSpriteGraphic->transform().IsChildOf(*common)) common = common->parent();
    const Vector3 way = PlaceBelow(common, rectTransform()) - PlaceBelow(common, mSpriteGraphic->rectTransform());
    for (InlineSpriteInfor& sprite : mListSprite) {
        auto first = int32_t(places.size());
        for (const Vector3& place : sprite.vertices) places.push_back(place + way);
        uvs.insert(uvs.end(), std::begin(sprite.uv), std::end(sprite.uv));
        const int32_t triangles[] = {first, first + 1, first + 2, first + 1, first, first + 3};
        std::copy(std::begin(triangles), std::end(triangles), sprite.triangles);
        indices.insert(indices.end(), std::begin(triangles), std::end(triangles));
    }
    if (!mSpriteMesh) mSpriteMesh = Make<Mesh>();
    mSpriteMesh->set_vertices(places);
    mSpriteMesh->set_uv(uvs);
    mSpriteMesh->set_indices(indices);
    mSpriteGraphic->set_mesh(mSpriteMesh);
}

void VxLinkText::OnEnable() {
    if (!mSpriteGraphic) mSpriteGraphic = object().GetComponentInChildren<VxSpriteGraphic>(true);
    if (mSpriteGraphic) mSpriteAsset = mSpriteGraphic->spriteAsset();
    if (mSpriteAsset) mSpriteAsset->onLoaded.Add(Bind<&VxLinkText::OnSheetLoaded>(this));
    Text::OnEnable();
}

void VxLinkText::OnDisable() {
    if (mSpriteAsset) mSpriteAsset->onLoaded.Remove(Bind<&VxLinkText::OnSheetLoaded>(this));
    if (mSpriteMesh) mSpriteMesh->set_vertices({});    // the pictures go with their text
    if (mSpriteGraphic) mSpriteGraphic->SetVerticesDirty();
    Text::OnDisable();
}

void VxLinkText::OnPointerClick(PointerEvent& event) {
    Vector2 local;
    if (!mOnLinkClick || !rectTransform().ScreenPointToLocal(event.position, event.pressCamera.get(), local)) return;
    for (const LinkInfo& link : mLinkInfos)
        for (const Rect& box : link.boxes)
            if (box.Contains(local)) {
                auto onClick = onlinkClick();    // kept alive: a listener may change or destroy the text
                return onClick->Invoke(std::string(link.data));
            }
}

}
