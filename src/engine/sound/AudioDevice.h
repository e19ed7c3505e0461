#pragma once

namespace Orvane {

// The program's sound device.
class AudioDevice {
public:
    // Opens it when first asked. Under a test's clock it stays closed, unless the test has made a context of its own.
    static bool IsOn();
};

}
