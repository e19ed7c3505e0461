#include "resources/IntegerRectangle.h"

#include "base/Text.h"

namespace Orvane {

std::string IntegerRectangle::ToString() const {
    return Format("x{0}_y:{1}_width:{2}_height{3}_top:{4}_right{5}", x, y, width, height, top(), right());
}

}
