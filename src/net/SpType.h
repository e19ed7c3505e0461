#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "net/SpObject.h"

namespace Orvane {

class SpType;

struct SpField {
    enum Kind : uint8_t { UNKNOWN, INTEGER, STRING, BOOLEAN, DOUBLE, RECORD, NOTHING };

    SpKey name;
    int16_t tag = 0;
    bool isTable = false;    // an array of the type
    Kind kind = UNKNOWN;     // stays so when the schema has no such type; the codec passes it over
    Kind value = NOTHING;    // what is accepted for it: for arrays a table, as for records
    const SpType* type = nullptr;
    std::string typeName;
    std::string keyName;    // of an array with a key
};

// A record of the schema. The fields are in the order of its text.
class SpType {
public:
    explicit SpType(std::string name) : name(std::move(name)) {}

    void AddField(SpField field);                        // throws when the tag is taken
    void FindTypes(const class SpTypeManager& types);    // called when all types have been read
    const SpField* GetFieldByTag(size_t tag) const { return PlaceOf(tag) == NOWHERE ? nullptr : &fields[PlaceOf(tag)]; }

    std::string name;
    std::vector<SpField> fields;
    SpField::Kind kind = SpField::RECORD;    // what a field of this type is

private:
    friend class SpCodec;
    // What the codec needs of a field, in 16 bytes.
    enum Action : uint8_t { READ_OTHER, READ_INTEGER, READ_TEXT, READ_RECORD };
    struct Step {
        const SpType* type = nullptr;
        int16_t tag = 0;
        SpField::Kind value = SpField::NOTHING;
        SpObject::ArgType small = SpObject::None;    // the type of a value among the codes
        Action action = READ_OTHER;
    };
    static constexpr uint16_t NOWHERE = UINT16_MAX;
    uint16_t PlaceOf(size_t tag) const { return tag < mPlaces.size() ? mPlaces[tag] : NOWHERE; }

    std::vector<Step> mSteps;
    std::vector<uint16_t> mPlaces;      // of the fields, by their tags
    const SpNames* mNames = nullptr;    // of the fields
};

struct SpProtocol {
    std::string name;
    int32_t tag = 0;
    const SpType* request = nullptr;    // null when there is none
    const SpType* response = nullptr;
};

}
