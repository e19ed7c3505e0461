#include "net/SpCodec.h"

#include <bit>
#include <stdexcept>

#include "core/LogHelper.h"
#include "net/SpCache.h"

namespace Orvane {

static_assert(std::endian::native == std::endian::little);

namespace {
    constexpr int32_t MAX_INLINE = 32766;

    bool IsTypeMatch(const SpField& field, const SpObject& value) {
        if (field.isTable) return field.type && value.IsTable();
        switch (field.kind) {
            case SpField::INTEGER: return value.IsInt() || value.IsLong();
            case SpField::STRING: return value.IsString();
            case SpField::BOOLEAN: return value.IsBoolean();
            case SpField::DOUBLE: return value.IsDouble();
            case SpField::RECORD: return value.IsTable();
            default: return false;
        }
    }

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
    const uint8_t* ReadEnd(const uint8_t*& at, const uint8_t* end) {
        uint32_t length = Read<uint32_t>(at, end);
        if (length > size_t(end - at)) throw std::runtime_error("the data end in the middle of a value");
        return at + length;
    }
    std::string_view Text(const uint8_t* at, const uint8_t* end) { return {reinterpret_cast<const char*>(at), size_t(end - at)}; }
}

bool SpCodec::Encode(const SpType* type, const SpObject& record, SpStream& stream) {
    if (!type || !record) return false;
    mData = stream.mBuffer.data();
    mRoom = stream.mBuffer.size();
    mQueue.clear();
    size_t end = EncodeRecord(*type, record, stream.mPosition);
    stream.Wrote(end == FAILED ? mRoom : end);           // whatever was written until it failed is cleared with the rest
    return end <= mRoom;
}

size_t SpCodec::EncodeRecord(const SpType& type, const SpObject& record, size_t at) {
    if (type.kind != SpField::RECORD || !record.IsTable()) return FAILED;
    size_t start = at, firstQueued = mQueue.size();
    int32_t last = -1;
    uint16_t count = 0;
    at += sizeof(count);
    for (auto& field : type.fields) {
        const SpObject* value = record.mTable->Find(field.name);
        if (!value || !IsTypeMatch(field, *value)) continue;
        int32_t gap = field.tag - last;
        if (gap <= 0) return FAILED;
        if (gap > 1) at = Put(at, uint16_t(gap * 2 - 3)), ++count;
        uint16_t code = 0;
        if (value->IsBoolean()) code = value->AsBoolean() ? 4 : 2;
        else if (value->IsInt() && value->AsInt() >= 0 && value->AsInt() <= MAX_INLINE) code = uint16_t(value->AsInt() * 2 + 2);
        else mQueue.push_back({&field, value});
        at = Put(at, code);
        ++count;
        last = field.tag;
    }
    Put(start, count);
    for (size_t i = firstQueued, end = mQueue.size(); i < end && at != FAILED; ++i) at = EncodeValue(*mQueue[i].first, *mQueue[i].second, at);
    mQueue.resize(firstQueued);
    return at;
}

size_t SpCodec::EncodeValue(const SpField& field, const SpObject& value, size_t at) {
    if (field.isTable) return EncodeArray(field, value, at);
    switch (value.type()) {
        case SpObject::Int: return Put(Put(at, uint32_t(4)), value.AsInt());
        case SpObject::Long: return Put(Put(at, uint32_t(8)), value.AsLong());
        case SpObject::String: return EncodeText(value, at);
        default: return EncodeSized(*field.type, value, at);
    }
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
        bool isLong = std::any_of(elements.begin(), elements.end(), [](auto& element) { return element.value.IsLong(); });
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
    if (!DecodeRecord(*type, data + std::min(stream.mPosition, length), data + length, 1, record)) return {};
    stream.mPosition = size_t(mEnd - data);
    return record;
}

bool SpCodec::DecodeRecord(const SpType& type, const uint8_t* at, const uint8_t* end, int32_t layer, SpObject& record) {
    if (type.kind != SpField::RECORD) return false;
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

    size_t tag = 0;
    bool hasData = false;
    for (size_t i = 0; i < count; ++i, ++tag) {          // first the values that stand among the codes
        size_t code = Load<uint16_t>(codes + i * 2);
        if (code == 0) {
            hasData = true;
            continue;
        }
        if (code & 1) {                                  // skips some tags
            tag += (code - 1) / 2;
            continue;
        }
        const SpField* field = type.GetFieldByTag(tag);
        if (!field) return false;
        if (field->kind == SpField::INTEGER) table->entries.emplace_back(field->name, int32_t(code / 2 - 1));
        else if (field->kind == SpField::BOOLEAN) table->entries.emplace_back(field->name, code != 2);
        else return false;
    }
    tag = 0;
    for (size_t i = 0; hasData && i < count; ++i, ++tag) {
        size_t code = Load<uint16_t>(codes + i * 2);
        if (code & 1) tag += (code - 1) / 2;
        if (code != 0) continue;
        const SpField* field = type.GetFieldByTag(tag);
        if (!field) return false;
        const uint8_t* valueEnd = ReadEnd(at, end);
        if (!DecodeValue(*field, at, valueEnd, layer, *table)) return false;
        at = valueEnd;
    }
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
        array.mTable->isArray = true;
        if (!DecodeArray(field, at, end, layer, *array.mTable)) return false;
        record.entries.emplace_back(field.name, std::move(array));
        return true;
    }
    switch (field.kind) {
        case SpField::INTEGER:
            if (length == 4) record.entries.emplace_back(field.name, Load<int32_t>(at));
            else if (length == 8) record.entries.emplace_back(field.name, Load<int64_t>(at));
            else return false;
            return true;
        case SpField::STRING: record.entries.emplace_back(field.name, Text(at, end)); return true;
        case SpField::DOUBLE: record.entries.emplace_back(field.name, Read<double>(at, end)); return true;
        case SpField::RECORD: {
            SpObject child;
            if (!DecodeRecord(*field.type, at, end, layer + 1, child)) child = {};
            record.entries.emplace_back(field.name, std::move(child));   // also when it failed: the field then holds nothing
            return true;
        }
        default: return false;
    }
}

bool SpCodec::DecodeArray(const SpField& field, const uint8_t* at, const uint8_t* end, int32_t layer, SpTable& array) {
    auto add = [&](size_t position, auto value) { array.entries.emplace_back(SpKey::At(position), std::move(value)); };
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
            else array.isArray = false;
        }
        at = elementEnd;
    }
    return true;
}

}
