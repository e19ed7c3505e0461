#include "net/SpCodec.h"

#include <bit>
#include <stdexcept>

#include "core/LogHelper.h"
#include "net/SpCache.h"

namespace Orvane {

static_assert(std::endian::native == std::endian::little);

namespace {
    constexpr uint32_t MAX_INLINE = 32766;
    constexpr size_t MAX_NUMBER = 12;       // the length of a number with its own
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
    template <class T> uint8_t* Put(uint8_t* at, T value) {
        std::memcpy(at, &value, sizeof(T));
        return at + sizeof(T);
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

bool SpCodec::IsSmall(const SpObject& value) {
    return value.IsBoolean() || (value.IsInt() && uint64_t(value.mNumber) <= MAX_INLINE);
}

bool SpCodec::Encode(const SpType* type, const SpObject& record, SpStream& stream) {
    if (!type || !record) return false;
    size_t start = stream.mPosition, end = EncodeRecord(*type, record, 0);
    mArranged.Clear();
    if (end == FAILED) return false;
    if (start + end <= stream.Room()) std::memcpy(stream.mBuffer.data() + start, mOutput.data(), end);
    stream.Wrote(start + end);
    return !stream.IsOverflow();
}

// The values of the table in the order of the type's fields.
const SpObject* SpCodec::Arrange(const SpType& type, const SpTable& table) {
    if (table.mNames->IsLike(*type.mNames)) return table.mValues;
    SpObject* values = mArranged.MakeTable(*type.mNames, type.fields.size())->mValues;
    for (size_t i = 0; i < type.fields.size(); ++i)
        if (auto* value = table.Find(type.fields[i].name)) values[i].SetInner(*value);
    return values;
}

size_t SpCodec::EncodeRecord(const SpType& type, const SpObject& record, size_t at) {
    if (type.kind != SpField::RECORD || !record.IsTable()) return FAILED;
    const SpType::Step *first = type.mSteps.data(), *last = first + type.mSteps.size();
    const SpObject* values = Arrange(type, *record.mTable);
    size_t most = sizeof(uint16_t) + type.mSteps.size() * (2 * sizeof(uint16_t) + MAX_NUMBER);
    Reserve(at + most);
    uint8_t *start = &mOutput[at], *to = start + sizeof(uint16_t);
    int32_t tag = -1;
    const SpObject* value = values;
    for (auto* step = first; step < last; ++step, ++value) {
        if (KIND_OF[value->mType] != step->value) continue;
        int32_t gap = step->tag - tag;
        if (gap <= 0) return FAILED;
        if (gap > 1) to = Put(to, uint16_t(gap * 2 - 3));
        to = Put(to, IsSmall(*value) ? uint16_t(value->mNumber * 2 + 2) : uint16_t(0));
        tag = step->tag;
    }
    Put(start, uint16_t((to - start) / 2 - 1));

    value = values;
    for (auto* step = first; step < last; ++step, ++value) {
        if (KIND_OF[value->mType] != step->value || IsSmall(*value)) continue;
        if (value->mType == SpObject::Long) to = Put(Put(to, uint32_t(8)), value->mNumber);
        else if (value->mType == SpObject::Int) to = Put(Put(to, uint32_t(4)), int32_t(value->mNumber));
        else {
            size_t end = EncodeOther(type.fields[size_t(step - first)], *value, size_t(to - mOutput.data()));
            if (end == FAILED) return FAILED;
            Reserve(end + most);
            to = &mOutput[end];
        }
    }
    return size_t(to - mOutput.data());
}

size_t SpCodec::EncodeOther(const SpField& field, const SpObject& value, size_t at) {
    if (value.IsString()) return EncodeText(value, at);
    return field.isTable ? EncodeArray(field, value, at) : EncodeSized(*field.type, value, at);
}

size_t SpCodec::EncodeText(const SpObject& value, size_t at) {
    if (!value.IsString()) return FAILED;
    auto& text = value.mText->text;
    Reserve(at + sizeof(uint32_t) + text.size());
    std::memcpy(Put(&mOutput[at], uint32_t(text.size())), text.data(), text.size());
    return at + sizeof(uint32_t) + text.size();
}

size_t SpCodec::EncodeSized(const SpType& type, const SpObject& record, size_t at) {
    size_t end = EncodeRecord(type, record, at + sizeof(uint32_t));
    if (end != FAILED) Put(&mOutput[at], uint32_t(end - at - sizeof(uint32_t)));
    return end;
}

size_t SpCodec::EncodeArray(const SpField& field, const SpObject& array, size_t at) {
    const SpTable& table = *array.mTable;
    size_t end = at + sizeof(uint32_t);
    if (field.kind == SpField::INTEGER || field.kind == SpField::BOOLEAN) {
        size_t size = field.kind == SpField::BOOLEAN ? 1 : 4;
        for (size_t i = 0; i < table.size(); ++i) {
            const SpObject& value = table.ValueAt(i);
            if (size == 1 ? !value.IsBoolean() : !value.IsInt() && !value.IsLong()) return FAILED;
            if (value.IsLong()) size = 8;
        }
        Reserve(end + 1 + table.size() * size);
        uint8_t* to = &mOutput[end];
        if (size > 1) to = Put(to, uint8_t(size));
        for (size_t i = 0; i < table.size(); ++i, to += size) std::memcpy(to, &table.ValueAt(i).mNumber, size);
        end = size_t(to - mOutput.data());
    } else {
        for (size_t i = 0; i < table.size() && end != FAILED; ++i) {
            const SpObject& value = table.ValueAt(i);
            end = field.kind == SpField::STRING ? EncodeText(value, end) : EncodeSized(*field.type, value, end);
        }
        if (end == FAILED) return FAILED;
        Reserve(end);
    }
    Put(&mOutput[at], uint32_t(end - at - sizeof(uint32_t)));
    return end;
}

SpObject SpCodec::Decode(const SpType* type, SpStream& stream) {
    if (!type || type->kind != SpField::RECORD) return {};
    stream.ClearRest();
    const uint8_t* data = stream.mBuffer.data();
    const uint8_t* end = data + stream.Room();
    const uint8_t* at = data + std::min(stream.mPosition, stream.Room());
    SpBlock& block = *SpCache::Instance()->Take(SpObject::RECV);
    SpObject record(block.MakeArray());    // keeps the block while its parts are put together
    if (SpTable* table = DecodeRecord(*type, at, end, 1, block)) {
        stream.mPosition = size_t(at - data);
        record.SetInner(table);
    } else record.DestroyObj();
    return record;
}

void SpCodec::WarnOfDepth(const SpType& type, int32_t layer) {
    if (layer > MAX_LAYERS) throw std::runtime_error("the records are nested without end");
    mDeepest = layer;
    LogHelper::Warning("sproto nest too long:" + type.name);
}

SpTable* SpCodec::DecodeRecord(const SpType& type, const uint8_t*& from, const uint8_t* end, int32_t layer,
                               SpBlock& block) {
    if (layer > mDeepest) WarnOfDepth(type, layer);
    const uint8_t* at = from;
    size_t count = Read<uint16_t>(at, end);
    if (count > size_t(end - at) / 2) throw std::runtime_error("the data end in the middle of a record");
    const uint8_t* code = at;
    at += count * 2;

    const SpType::Step* steps = type.mSteps.data();
    const uint16_t* places = type.mPlaces.data();
    size_t fields = type.mSteps.size(), tags = type.mPlaces.size();
    SpTable* table = block.MakeTable(*type.mNames, fields);
    SpObject* values = table->mValues;
    uint16_t* next = table->mOrder;
    uint16_t *waiting = next + fields, *last = waiting + fields;    // the places of the values that follow the codes
    const uint16_t* place = waiting;
    for (size_t tag = 0; code < at; code += 2, ++tag) {
        size_t number = Load<uint16_t>(code);
        if (number & 1) {    // skips some tags
            tag += number / 2;
            continue;
        }
        uint16_t to = tag < tags ? places[tag] : SpType::NOWHERE;
        if (number == 0) {
            if (waiting <= last) *waiting++ = to;    // full only behind an unknown tag, which ends it
            continue;
        }
        SpObject::ArgType small = to == SpType::NOWHERE ? SpObject::None : steps[to].small;
        if (small == SpObject::None) return nullptr;
        values[to].mNumber = int64_t(small == SpObject::Int ? number / 2 - 1 : number != 2);
        values[to].mType = small;
        *next++ = to;
    }

    for (; place < waiting; ++place) {
        uint16_t to = *place;
        if (to == SpType::NOWHERE) return nullptr;
        const uint8_t* valueEnd = ReadEnd(at, end);
        SpObject& value = values[to];
        *next++ = to;
        SpType::Action action = steps[to].action;
        if (action == SpType::READ_INTEGER) {
            if (valueEnd - at == 8) value.SetInner(Load<int64_t>(at));
            else if (valueEnd - at == 4) value.SetInner(Load<int32_t>(at));
            else return nullptr;
        } else if (action == SpType::READ_TEXT) {
            value.SetInner(block.MakeText(Text(at, valueEnd)));
        } else if (action == SpType::READ_RECORD) {    // None if the record doesn't fit its type
            const uint8_t* start = at;
            if (SpTable* record = DecodeRecord(*steps[to].type, start, valueEnd, layer + 1, block))
                value.SetInner(record);
        } else {
            if (!DecodeOther(type.fields[to], at, valueEnd, layer, block, value)) return nullptr;
            if (!value) --next;
        }
        at = valueEnd;
    }
    table->mCount = uint32_t(next - table->mOrder);
    from = at;
    return table;
}

// False when it doesn't fit. Empty arrays and values of unknown types are passed over.
bool SpCodec::DecodeOther(const SpField& field, const uint8_t* at, const uint8_t* end, int32_t layer, SpBlock& block,
                          SpObject& value) {
    if (!field.type) return true;
    if (!field.isTable) {
        if (field.kind != SpField::DOUBLE) return false;
        value.SetInner(Read<double>(at, end));
        return true;
    }
    if (at == end || ((field.kind == SpField::INTEGER || field.kind == SpField::DOUBLE) && *at == 0)) return true;
    SpTable* array = block.MakeArray();
    if (!DecodeArray(field, at, end, layer, *array)) return false;
    value.SetInner(array);
    return true;
}

bool SpCodec::DecodeArray(const SpField& field, const uint8_t* at, const uint8_t* end, int32_t layer, SpTable& array) {
    if (field.kind == SpField::INTEGER || field.kind == SpField::DOUBLE) {
        size_t size = *at++, count = size_t(end - at) / size;
        if (count && size != 8 && (size != 4 || field.kind == SpField::DOUBLE)) return false;
        for (size_t i = 0; i < count; ++i, at += size) {
            if (field.kind == SpField::DOUBLE) array.Add(Load<double>(at));
            else if (size == 8) array.Add(Load<int64_t>(at));
            else array.Add(Load<int32_t>(at));
        }
        return true;
    }
    for (size_t i = 0; at < end; ++i) {
        if (field.kind == SpField::BOOLEAN) {
            array.Add(*at++ != 0);
            continue;
        }
        const uint8_t* elementEnd = ReadEnd(at, end);
        if (field.kind == SpField::STRING) array.Add(array.block->MakeText(Text(at, elementEnd)));
        else {
            SpTable* element = DecodeRecord(*field.type, at, elementEnd, layer + 1, *array.block);
            if (!field.keyName.empty()) LogHelper::Warning("sproto error: " + field.keyName);
            else if (element && array.size() == i) array.Add(element);
            else if (element) array.Insert(SpKey::At(i), SpObject(element));    // behind one that is left out
        }
        at = elementEnd;
    }
    return true;
}

}
