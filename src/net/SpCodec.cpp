#include "net/SpCodec.h"

#include <bit>
#include <stdexcept>

#include "core/LogHelper.h"
#include "net/SpCache.h"

namespace Orvane {

static_assert(std::endian::native == std::endian::little);

namespace {
    constexpr uint32_t MAX_INLINE = 32766;
    constexpr int32_t MAX_LAYERS = 1000;    // real records have up to five; the stack bears many more

    // For each type of a value, the fields that it fits.
    constexpr SpField::Kind KIND_OF[] = {SpField::UNKNOWN, SpField::RECORD,  SpField::BOOLEAN,
                                         SpField::STRING,  SpField::INTEGER, SpField::INTEGER,
                                         SpField::UNKNOWN, SpField::DOUBLE,  SpField::UNKNOWN};

    template <class T> T Load(const uint8_t* at) {
        T value;
        std::memcpy(&value, at, sizeof(T));
        return value;
    }
    template <class T> T Read(const uint8_t*& at, const uint8_t* end) {
        if (size_t(end - at) < sizeof(T)) throw std::runtime_error("the data end in the middle of a value");
        at += sizeof(T);
        return Load<T>(at - sizeof(T));
    }
    // The end of a value that follows its length.
    [[gnu::always_inline]] inline const uint8_t* ReadEnd(const uint8_t*& at, const uint8_t* end) {
        uint32_t length = Read<uint32_t>(at, end);
        if (length > size_t(end - at)) throw std::runtime_error("the data end in the middle of a value");
        return at + length;
    }
    std::string_view Text(const uint8_t* at, const uint8_t* end) {
        return {reinterpret_cast<const char*>(at), size_t(end - at)};
    }
}

bool SpCodec::Encode(const SpType* type, const SpObject& record, SpStream& stream) {
    if (!type || !record) return false;
    mData = stream.mBuffer.data();
    mRoom = stream.mBuffer.size();
    mQueue.clear();
    size_t end = EncodeRecord(*type, record, stream.mPosition);
    stream.Wrote(end == FAILED ? mRoom : end);    // whatever was written until it failed is cleared with the rest
    return end <= mRoom;
}

size_t SpCodec::EncodeRecord(const SpType& type, const SpObject& record, size_t at) {
    if (type.kind != SpField::RECORD || !record.IsTable()) return FAILED;
    size_t start = at, firstQueued = mQueue.size();
    int32_t last = -1;
    uint16_t count = 0;
    at += sizeof(count);
    SpTable& table = *record.mTable;
    const SpEntry* next = table.begin();    // mostly the entries stand in the order of the schema
    for (auto& field : type.fields) {
        const SpObject* value = next < table.end() && next->key == field.name ? &next++->value : table.Find(field.name);
        if (!value || KIND_OF[value->type()] != field.value) continue;
        int32_t gap = field.tag - last;
        if (gap <= 0) return FAILED;
        if (gap > 1) at = Put(at, uint16_t(gap * 2 - 3)), ++count;
        uint16_t code = 0;
        if (value->IsInt() && uint32_t(value->AsInt()) <= MAX_INLINE) code = uint16_t(value->AsInt() * 2 + 2);
        else if (value->IsBoolean()) code = value->AsBoolean() ? 4 : 2;
        else mQueue.emplace_back(&field, value);
        at = Put(at, code);
        ++count;
        last = field.tag;
    }
    Put(start, count);
    for (size_t i = firstQueued, end = mQueue.size(); i < end && at != FAILED; ++i)
        at = EncodeValue(*mQueue[i].first, *mQueue[i].second, at);
    mQueue.resize(firstQueued);
    return at;
}

size_t SpCodec::EncodeValue(const SpField& field, const SpObject& value, size_t at) {
    if (value.IsLong()) return Put(Put(at, uint32_t(8)), value.AsLong());
    if (value.IsInt()) return Put(Put(at, uint32_t(4)), value.AsInt());
    if (value.IsString()) return EncodeText(value, at);
    return field.isTable ? EncodeArray(field, value, at) : EncodeSized(*field.type, value, at);
}

size_t SpCodec::EncodeText(const SpObject& value, size_t at) {
    if (!value.IsString()) return FAILED;
    auto& text = value.AsString();
    at = Put(at, uint32_t(text.size()));
    if (at + text.size() <= mRoom) std::memcpy(mData + at, text.data(), text.size());
    return at + text.size();
}

size_t SpCodec::EncodeSized(const SpType& type, const SpObject& record, size_t at) {
    size_t end = EncodeRecord(type, record, at + sizeof(uint32_t));
    if (end != FAILED) Put(at, uint32_t(end - at - sizeof(uint32_t)));
    return end;
}

size_t SpCodec::EncodeArray(const SpField& field, const SpObject& array, size_t at) {
    size_t start = at;
    at += sizeof(uint32_t);
    auto elements = array.AsTable();
    if (field.kind == SpField::INTEGER) {
        bool isLong =
            std::any_of(elements.begin(), elements.end(), [](auto& element) { return element.value.IsLong(); });
        at = Put(at, uint8_t(isLong ? 8 : 4));
        for (auto& [key, value] : elements) {
            if (!value.IsInt() && !value.IsLong()) return FAILED;
            at = isLong ? Put(at, value.AsLong()) : Put(at, value.AsInt());
        }
    } else {
        for (auto& [key, value] : elements) {
            if (field.kind == SpField::BOOLEAN) at = value.IsBoolean() ? Put(at, uint8_t(value.AsBoolean())) : FAILED;
            else if (field.kind == SpField::STRING) at = EncodeText(value, at);
            else at = EncodeSized(*field.type, value, at);
            if (at == FAILED) return FAILED;
        }
    }
    Put(start, uint32_t(at - start - sizeof(uint32_t)));
    return at;
}

SpObject SpCodec::Decode(const SpType* type, SpStream& stream) {
    SpObject record;
    if (!type) return record;
    const uint8_t* data = stream.mBuffer.data();
    size_t length = stream.mBuffer.size();
    mTags.clear();
    if (!DecodeRecord(*type, data + std::min(stream.mPosition, length), data + length, 1, record)) return {};
    stream.mPosition = size_t(mEnd - data);
    return record;
}

bool SpCodec::DecodeRecord(const SpType& type, const uint8_t* at, const uint8_t* end, int32_t layer, SpObject& record) {
    if (type.kind != SpField::RECORD) return false;
    if (layer > MAX_LAYERS) throw std::runtime_error("the records are nested without end");
    if (layer > mDeepest) {
        mDeepest = layer;
        LogHelper::Warning("sproto nest too long:" + type.name);
    }
    SpTable* table = SpCache::Instance()->TakeTable(SpObject::RECV);
    record = SpObject(table);
    size_t count = Read<uint16_t>(at, end);
    if (count > size_t(end - at) / 2) throw std::runtime_error("the data end in the middle of a record");
    const uint8_t* codes = at;
    at += count * 2;

    size_t tag = 0, firstTag = mTags.size();
    for (; codes < at; codes += 2, ++tag) {    // first the values that stand among the codes
        size_t code = Load<uint16_t>(codes);
        if (code == 0) mTags.push_back(uint16_t(std::min<size_t>(tag, UINT16_MAX)));
        else if (code & 1) tag += (code - 1) / 2;    // skips some tags
        else {
            const SpField* field = type.GetFieldByTag(tag);
            if (field && field->kind == SpField::INTEGER) table->Add(field->name, int32_t(code / 2 - 1));
            else if (field && field->kind == SpField::BOOLEAN) table->Add(field->name, code != 2);
            else return false;
        }
    }
    for (size_t i = firstTag, last = mTags.size(); i < last; ++i) {
        const SpField* field = type.GetFieldByTag(mTags[i]);
        if (!field) return false;
        const uint8_t* valueEnd = ReadEnd(at, end);
        if (field->value == SpField::INTEGER && valueEnd - at == 8) table->Add(field->name, Load<int64_t>(at));
        else if (!DecodeValue(*field, at, valueEnd, layer, *table)) return false;
        at = valueEnd;
    }
    mTags.resize(firstTag);
    mEnd = at;
    return true;
}

bool SpCodec::DecodeValue(const SpField& field, const uint8_t* at, const uint8_t* end, int32_t layer, SpTable& record) {
    if (!field.type) return true;
    size_t length = size_t(end - at);
    if (field.isTable) {
        if (length == 0) return true;
        if ((field.kind == SpField::INTEGER || field.kind == SpField::DOUBLE) && *at == 0) return true;
        SpObject array(SpCache::Instance()->TakeTable(SpObject::RECV));
        if (!DecodeArray(field, at, end, layer, *array.mTable)) return false;
        record.Add(field.name, std::move(array));
        return true;
    }
    if (field.kind == SpField::INTEGER) {
        if (length == 8) record.Add(field.name, Load<int64_t>(at));
        else if (length == 4) record.Add(field.name, Load<int32_t>(at));
        else return false;
    } else if (field.kind == SpField::STRING) record.Add(field.name, Text(at, end));
    else if (field.kind == SpField::DOUBLE) record.Add(field.name, Read<double>(at, end));
    else if (field.kind == SpField::RECORD) {
        SpObject child;
        if (!DecodeRecord(*field.type, at, end, layer + 1, child)) child = {};
        record.Add(field.name, std::move(child));    // also when it failed: the field then holds nothing
    } else return false;
    return true;
}

bool SpCodec::DecodeArray(const SpField& field, const uint8_t* at, const uint8_t* end, int32_t layer, SpTable& array) {
    auto add = [&](size_t position, auto value) { array.Add(SpKey::At(position), std::move(value)); };
    if (field.kind == SpField::INTEGER || field.kind == SpField::DOUBLE) {
        size_t size = *at++, count = size_t(end - at) / size;
        if (count && size != 8 && (size != 4 || field.kind == SpField::DOUBLE)) return false;
        for (size_t i = 0; i < count; ++i, at += size) {
            if (field.kind == SpField::DOUBLE) add(i, Load<double>(at));
            else if (size == 8) add(i, Load<int64_t>(at));
            else add(i, Load<int32_t>(at));
        }
        return true;
    }
    for (size_t i = 0; at < end; ++i) {
        if (field.kind == SpField::BOOLEAN) {
            add(i, *at++ != 0);
            continue;
        }
        const uint8_t* elementEnd = ReadEnd(at, end);
        if (field.kind == SpField::STRING) add(i, Text(at, elementEnd));
        else {
            SpObject element;
            bool isGood = DecodeRecord(*field.type, at, elementEnd, layer + 1, element);
            if (!field.keyName.empty()) LogHelper::Warning("sproto error: " + field.keyName);
            else if (isGood) add(i, std::move(element));
        }
        at = elementEnd;
    }
    return true;
}

}
