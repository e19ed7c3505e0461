#pragma once
#include "net/VxProtoParser.h"

namespace Orvane {

// For replies without a parser of their own: their callbacks read the decoded object itself.
class CommonProtoParser : public VxProtoParser {
public:
    CommonProtoParser() { protoObj = std::make_shared<VxProto>(); }
    void ParseData(const SpObject& data) override {
        VxProtoParser::ParseData(data);
        protoObj->originObj = data;
    }
};

}
