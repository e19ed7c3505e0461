#pragma once
#include <memory>

#include "net/VxProto.h"

namespace Orvane {

// Reads a decoded reply into a VxProto, which the derived class makes. For each reply: Reset, Parse, the callback,
// Clean. Whoever overrides ParseData or Clean calls the base too.
class VxProtoParser {
public:
    virtual ~VxProtoParser() = default;

    void Parse(const SpObject& data) {
        if (protoObj && data["retcode"]) protoObj->retCode = data["retcode"].AsInt();
        ParseData(data);
    }
    virtual void ParseData(const SpObject&) {}
    virtual void Reset() {
        if (protoObj) protoObj->Reset();
    }
    virtual void Clean() {
        if (protoObj) protoObj->Clean();
    }

    std::shared_ptr<VxProto> protoObj;
};

}
