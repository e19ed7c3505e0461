#pragma once

namespace Orvane {

void AddClientTypes();    // the client's components that scenes and templates may name

}
