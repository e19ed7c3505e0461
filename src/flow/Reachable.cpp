#include "flow/Reachable.h"

#include "engine/system/App.h"

namespace Orvane {

bool IsCutOff(std::string_view address) {
    if (App::Reachability() != Reach::None) return false;
    if (size_t scheme = address.find("://"); scheme != address.npos) address.remove_prefix(scheme + 3);
    std::string_view host = address.substr(0, address.find_first_of("/?#"));
    if (host == "::1" || host.starts_with("[::1]")) return false;
    host = host.substr(0, host.find(':'));
    bool isNumber = host.find_first_not_of("0123456789.") == host.npos;
    return host != "localhost" && !(isNumber && host.starts_with("127."));
}

}
