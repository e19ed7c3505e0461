#include "server/Records.h"

#include "net/SpCache.h"

namespace Orvane {

Value FromRecord(const SpObject& record) {
    switch (record.type()) {
        case SpObject::Boolean: return record.AsBoolean();
        case SpObject::String: return record.AsString();
        case SpObject::Int:
        case SpObject::Long: return record.AsLong();
        case SpObject::Double: return record.AsDouble();
        case SpObject::Table: break;
        default: return {};
    }
    auto entries = record.AsTable();
    Value value = entries.empty() ? Value::Map() : Value();
    for (auto& [key, child] : entries) {
        bool isArray = value.IsNone() ? key.text() == "0" : value.IsList();    // the keys of an array are its indices
        isArray ? value.Add(FromRecord(child)) : value.Set(key, FromRecord(child));
    }
    return value;
}

SpObject ToRecord(const Value& value) {
    switch (value.type()) {
        case Value::BOOL: return value.ToBool();
        case Value::INT:
        case Value::LONG: return value.ToLong() == value.ToInt() ? SpObject(value.ToInt()) : SpObject(value.ToLong());
        case Value::DOUBLE: return value.ToDouble();
        case Value::TEXT: return value.text();
        default: break;
    }
    SpObject record = SpCache::Instance()->GetCacheSpObj(SpObject::SEND);
    for (auto& item : value.list()) record.Append(ToRecord(item));
    for (auto& [name, item] : value.map()) record.Insert(name, ToRecord(item));
    return record;
}

}
