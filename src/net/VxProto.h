#pragma once
#include <cstdint>
#include <memory>

#include "net/SpObject.h"

namespace Orvane {

// The result of a reply or server event. There is one object for each protocol, used again for the next message: a
// callback copies what it needs later.
class VxProto : public std::enable_shared_from_this<VxProto> {
public:
    virtual ~VxProto() = default;
    virtual void Reset() { retCode = 0; }
    virtual void Clean() { originObj = {}; }

    bool IsSuccess() const { return retCode == 0; }
    int32_t GetCode() const { return retCode; }

    int32_t retCode = 0;
    SpObject originObj;    // the decoded reply, if the parser keeps it
};

}
