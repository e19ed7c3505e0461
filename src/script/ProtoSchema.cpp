/*
 * Builds a schema from its text or its compiled form and looks up types, fields and protocols in
 * it. The constructor picks one of two readers, then sorts the fields of each type by tag and
 * checks them, whichever reader ran. Both readers cope with types that are named before they are
 * defined: the text reader notes such names and resolves them at the end, the compiled one creates
 * all types empty before it fills them. Types are allocated one by one, so pointers to them stay
 * valid while the list grows.
 */
#include "script/ProtoSchema.h"

#include <algorithm>
#include <cmath>

#include "base/Text.h"

namespace Orvane {

namespace {
    // A gap of n tags is stored in 16 bits as 2 * n - 1. The widest one, from 0 to this tag, gives
    // 65533 and still fits.
    constexpr int32_t MAX_TAG = 32767;    // of a field
    constexpr int MAX_TYPE_DEPTH = 64;    // of types within types

    using Data = std::span<const uint8_t>;

    std::string_view TextOf(Data data) { return {reinterpret_cast<const char*>(data.data()), data.size()}; }

    // Leaves the field a record if the name isn't built in. "string" and "binary" become the same
    // kind, so they are written and read alike.
    bool SetBuiltIn(ProtoField& field, std::string_view name) {
        static constexpr std::pair<std::string_view, ProtoField::Kind> KNOWN[] = {{"integer", ProtoField::INTEGER},
                                                                                  {"boolean", ProtoField::BOOLEAN},
                                                                                  {"string", ProtoField::STRING},
                                                                                  {"binary", ProtoField::STRING},
                                                                                  {"double", ProtoField::DOUBLE}};
        for (auto& [known, kind] : KNOWN)
            if (name == known) return field.kind = kind, true;
        return false;
    }
}

// Reads the text of a schema, from top to bottom. Types may be named before they are defined.
class ProtoTextReader {
public:
    // Does the whole reading. `mWord` is one word ahead throughout, and an empty one means the end
    // of the text. Names are resolved last, when every type is known.
    ProtoTextReader(ProtoSchema& schema, std::string_view text) : mSchema(schema), mText(text) {
        if (mText.starts_with("\xEF\xBB\xBF")) mAt = 3;    // a byte order mark
        for (Next(); !mWord.empty();) {
            if (Take(".")) ReadType("");
            else ReadProtocol();
        }
        for (auto& use : mUses) Resolve(use);
    }

private:
    // Belongs to a field if `owner` is set, otherwise to a protocol. Fields and protocols are kept
    // by index because their vectors may still grow and move them.
    struct Use {    // of a type by name
        ProtoType* owner = nullptr;
        size_t field = 0;
        std::string name, scope, key;    // the key's field, or decimals
        size_t protocol = 0;
        bool isResponse = false;
    };

    // Counts the line breaks up to the end of the word ahead, so the line can be a later one than
    // that of the mistake.
    [[noreturn]] void Fail(const std::string& what) const {
        auto line = 1 + std::count(mText.begin(), mText.begin() + std::ptrdiff_t(mAt), '\n');
        throw std::runtime_error(Format("the schema is wrong in line {0}: {1}", int64_t(line), what));
    }
    // The cast is needed because isalnum isn't defined for negative values, which a char above 127
    // may have.
    static bool IsWord(char c) { return isalnum(uint8_t(c)) || c == '_'; }

    void Next() {    // a name ("Role.Item"), a number or a sign; "" at the end
        // A "#" skips to the end of its line; the line break itself is then skipped as a space.
        while (mAt < mText.size() && (isspace(uint8_t(mText[mAt])) || mText[mAt] == '#'))
            mAt = mText[mAt] == '#' ? std::min(mText.find('\n', mAt), mText.size()) : mAt + 1;
        // A dot counts as part of a word only behind its first character. So "Role.Item" is one
        // word, while ".Item" gives the sign "." and then "Item", which is how a definition is
        // told from a name.
        size_t begin = mAt;
        while (mAt < mText.size() && (IsWord(mText[mAt]) || (mAt > begin && mText[mAt] == '.'))) ++mAt;
        if (mAt == begin && mAt < mText.size()) ++mAt;
        mWord = mText.substr(begin, mAt - begin);
    }
    // Moves on only if the word matches, so callers can try one sign after another.
    bool Take(std::string_view sign) { return mWord == sign && (Next(), true); }
    void Expect(std::string_view sign) {
        if (!Take(sign)) Fail(Format("\"{0}\" is expected before \"{1}\"", sign, mWord));
    }
    // Words that begin with a digit pass as well; the 2 in "integer(2)" is read this way.
    std::string TakeName() {
        if (mWord.empty() || !IsWord(mWord[0])) Fail(Format("a name is expected in place of \"{0}\"", mWord));
        std::string name(mWord);
        return Next(), name;
    }
    int32_t TakeTag() {
        auto tag = ParseNumber<int32_t>(mWord);
        if (!tag || *tag < 0) Fail(Format("a tag is expected in place of \"{0}\"", mWord));
        return Next(), *tag;
    }

    void ReadType(const std::string& scope) { ReadFields(scope + TakeName()); }
    // The type joins the schema before its fields are read, so it comes before the types nested in
    // it. Types call this again through ReadType, and the dots in the name, one for each level,
    // limit that recursion.
    ProtoType* ReadFields(std::string name) {
        if (std::count(name.begin(), name.end(), '.') > MAX_TYPE_DEPTH) Fail("types are nested too deeply");
        Expect("{");
        auto* type = mSchema.mTypes.emplace_back(new ProtoType{std::move(name), {}}).get();
        while (!Take("}")) {
            if (Take(".")) ReadType(type->name + ".");
            else ReadField(*type);
        }
        return type;
    }
    // Reads a line such as "items 3 : *Item(id)": an array with tag 3 whose elements are found by
    // their field "id". What the type name means is left to Resolve.
    void ReadField(ProtoType& type) {
        ProtoField field;
        field.name = TakeName();
        field.tag = TakeTag();
        Expect(":");
        field.isArray = Take("*");
        Use use;
        use.owner = &type;
        use.field = type.fields.size();
        use.name = TakeName();
        use.scope = type.name;
        if (Take("(")) {
            // Empty parentheses make a map. This is tested before TakeName, which would fail on
            // the ")".
            field.isMap = mWord == ")";
            if (!field.isMap) use.key = TakeName();
            Expect(")");
        }
        // Tags must be unique within a type, as the search by tag can give only one field.
        for (auto& known : type.fields)
            if (known.tag == field.tag) Fail(Format("{0} has the tag {1} twice", type.name, field.tag));
        type.fields.push_back(std::move(field));
        mUses.push_back(std::move(use));
    }
    void ReadProtocol() {
        size_t index = mSchema.mProtocols.size();
        // The braces make sure that the name is read before the tag; arguments in plain
        // parentheses could be evaluated in any order.
        mSchema.mProtocols.push_back({TakeName(), TakeTag()});
        Expect("{");
        while (!Take("}")) {
            std::string part = TakeName();
            if (part != "request" && part != "response") Fail("a protocol has a request and a response");
            std::string name = mSchema.mProtocols[index].name;
            Use use;
            use.protocol = index;
            use.isResponse = part == "response";
            // A type written in place gets a full name such as "login.request" and can be looked
            // up by it like the others.
            if (mWord == "{") use.name = ReadFields(name + "." + part)->name;
            else use.name = TakeName();
            // "nil" has this meaning for a response only. The protocol then keeps a null response
            // type and no name is left to resolve.
            if (use.isResponse && use.name == "nil") mSchema.mProtocols[index].isConfirmed = true;
            else mUses.push_back(std::move(use));
        }
    }

    // Has to run before the constructor sorts the fields, since `use.field` is a place in the
    // order of the text. Built-in names come first, so a type of the same name isn't found from a
    // field.
    void Resolve(const Use& use) {
        if (use.owner) {
            ProtoField& field = use.owner->fields[use.field];
            if (SetBuiltIn(field, use.name)) {
                // "integer(2)" gives the scale 100. If the text isn't a number it counts as 0,
                // which gives the scale 1.
                if (!use.key.empty()) field.scale = std::pow(10, ParseNumber<int32_t>(use.key).value_or(0));
                return;
            }
            field.type = Find(use);
            if (use.key.empty()) return;
            // The key is kept as a tag and not as a place, so it stays right when the fields are
            // sorted later.
            for (auto& candidate : field.type->fields)
                if (candidate.name == use.key) field.key = candidate.tag;
            if (field.key < 0) throw std::runtime_error(field.type->name + " has no field " + use.key);
        } else {
            auto& protocol = mSchema.mProtocols[use.protocol];
            (use.isResponse ? protocol.response : protocol.request) = Find(use);
        }
    }
    // For "Slot" used in "Role.Item" this tries "Role.Item.Slot", "Role.Slot" and "Slot", so an
    // inner type hides an outer one of the same name. It never gives null: a name that isn't found
    // throws.
    const ProtoType* Find(const Use& use) const {    // in the type itself, then further out
        for (std::string scope = use.scope;;) {
            if (auto* type = mSchema.FindType(scope.empty() ? use.name : scope + "." + use.name)) return type;
            if (scope.empty()) throw std::runtime_error("the schema has no type " + use.name);
            size_t dot = scope.rfind('.');
            scope.resize(dot == scope.npos ? 0 : dot);
        }
    }

    ProtoSchema& mSchema;
    std::string_view mText, mWord;
    size_t mAt = 0;
    std::vector<Use> mUses;
};

// A binary search, which works only once the constructor has sorted the fields. A tag that falls
// into a gap gives null.
const ProtoField* ProtoType::Find(int32_t tag) const {
    auto field = std::lower_bound(fields.begin(), fields.end(), tag,
                                  [](const ProtoField& field, int32_t tag) { return field.tag < tag; });
    return field != fields.end() && field->tag == tag ? &*field : nullptr;
}

ProtoSchema::ProtoSchema(std::string_view data) {
    // Compiled data begin with a 16-bit count, low byte first, and as it is small its second byte
    // is 0, which doesn't occur in ordinary text. Empty data count as text and give a schema
    // without types.
    bool isCompiled = data.size() >= 2 && data[1] == '\0';    // the number of its fields
    if (isCompiled) ReadCompiled({reinterpret_cast<const uint8_t*>(data.data()), data.size()});
    else ProtoTextReader(*this, data);
    for (auto& type : mTypes) {
        // The writer and Find rely on this order, and so do maps, whose key is the field with the
        // lower tag.
        std::sort(type->fields.begin(), type->fields.end(), [](auto& a, auto& b) { return a.tag < b.tag; });
        for (auto& field : type->fields) {
            if (field.tag < 0 || field.tag > MAX_TAG)
                throw std::runtime_error(
                    Format("{0}.{1} has a tag that is too high: {2}", type->name, field.name, field.tag));
            // Scripts' tables of maps are read and written through fields[0] and fields[1] without
            // further tests. A field marked as a map in the text but without "*" is refused here
            // too.
            if (field.isMap && (!field.isArray || !field.type || field.type->fields.size() != 2))
                throw std::runtime_error(type->name + "." + field.name + " is no map: its type needs two fields");
        }
    }
}

// Compiled schemas are records of this protocol themselves. A type is named by its place among all.
//     .type {
//         .field { name 0 : string  buildin 1 : integer  type 2 : integer  tag 3 : integer  array 4 : boolean
//                  key 5 : integer  map 6 : boolean }
//         name 0 : string  fields 1 : *field
//     }
//     .protocol { name 0 : string  tag 1 : integer  request 2 : integer  response 3 : integer  confirm 4 : boolean }
//     .group { type 0 : *type  protocol 1 : *protocol }
void ProtoSchema::ReadCompiled(Data data) {
    Data types, protocols;
    ForProtoParts(data, [&](const ProtoPart& part) { (part.tag == 0 ? types : protocols) = part.data; });
    std::vector<Data> records;
    // Creates all types first, so that a field can point to a type that comes later or to its own.
    // The places in `records` and `mTypes` match from here on.
    while (!types.empty()) {
        records.push_back(TakeProtoData(types));
        mTypes.emplace_back(new ProtoType);
    }
    auto typeAt = [&](int32_t index) -> const ProtoType* {
        // A negative index becomes a huge size_t, so this one comparison catches it too.
        if (size_t(index) >= mTypes.size()) throw std::runtime_error("the compiled schema names a type that it lacks");
        return mTypes[size_t(index)].get();
    };
    auto readField = [&](Data record) {
        ProtoField field;
        // The meaning of `detail` depends on `builtIn`, so both are only collected in the loop and
        // judged after it.
        int32_t builtIn = -1, detail = 0;    // the place of its type, or the decimals of an integer
        ForProtoParts(record, [&](const ProtoPart& part) {
            int32_t number = part.number < 0 ? int32_t(ReadProtoNumber(part.data)) : part.number;
            switch (part.tag) {
                case 0: field.name = TextOf(part.data); break;
                case 1: builtIn = number; break;
                case 2: detail = number; break;
                case 3: field.tag = number; break;
                case 4: field.isArray = number; break;
                case 5: field.key = number; break;
                case 6: field.isMap = number; break;
            }
        });
        if (builtIn < 0) field.type = typeAt(detail);
        else if (builtIn < ProtoField::RECORD) field.kind = ProtoField::Kind(builtIn);
        else throw std::runtime_error("the compiled schema has a kind of field that isn't known: " + field.name);
        if (builtIn == ProtoField::INTEGER) field.scale = std::pow(10, detail);
        return field;
    };
    for (size_t i = 0; i < records.size(); ++i)
        ForProtoParts(records[i], [&](const ProtoPart& part) {
            if (part.tag == 0) mTypes[i]->name = TextOf(part.data);
            Data fields = part.tag == 1 ? part.data : Data();
            while (!fields.empty()) mTypes[i]->fields.push_back(readField(TakeProtoData(fields)));
        });
    while (!protocols.empty()) {
        Protocol& protocol = mProtocols.emplace_back();
        // Types that the record doesn't name stay null.
        ForProtoParts(TakeProtoData(protocols), [&](const ProtoPart& part) {
            int32_t number = part.number < 0 ? int32_t(ReadProtoNumber(part.data)) : part.number;
            switch (part.tag) {
                case 0: protocol.name = TextOf(part.data); break;
                case 1: protocol.tag = number; break;
                case 2: protocol.request = typeAt(number); break;
                case 3: protocol.response = typeAt(number); break;
                case 4: protocol.isConfirmed = number; break;
            }
        });
    }
}

// Wants the full name, such as "Role.Item". If two types share it, the first is given. The pointer
// lives as long as the schema.
const ProtoType* ProtoSchema::FindType(std::string_view name) const {
    for (auto& type : mTypes)
        if (type->name == name) return type.get();
    return nullptr;
}

const ProtoSchema::Protocol* ProtoSchema::FindProtocol(std::string_view name) const {
    for (auto& protocol : mProtocols)
        if (protocol.name == name) return &protocol;
    return nullptr;
}

const ProtoSchema::Protocol* ProtoSchema::FindProtocol(int32_t tag) const {
    for (auto& protocol : mProtocols)
        if (protocol.tag == tag) return &protocol;
    return nullptr;
}

// The number is moved to the top of 64 bits and back, which copies its sign bit downwards: the
// bytes FF FF become 65535, then -1. Callers that want it unsigned cast it back to its own width.
// Bytes after the eighth are ignored.
int64_t ReadProtoNumber(std::span<const uint8_t> data) {
    uint64_t number = 0;
    size_t size = std::min<size_t>(data.size(), 8), unused = 64 - 8 * size;
    for (size_t i = 0; i < size; ++i) number |= uint64_t(data[i]) << 8 * i;
    // Empty data would mean a shift by all 64 bits, which the language leaves undefined, so they
    // give 0 directly.
    return unused == 64 ? 0 : int64_t(number << unused) >> unused;
}

}
