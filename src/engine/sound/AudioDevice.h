#pragma once
#include <functional>

namespace Orvane {

// The program's sound device.
class AudioDevice {
public:
    // Opens it when first asked. Under a test's clock it stays closed, unless the test has made a context of its own.
    static bool IsOn();
    // Other threads call OpenAL inside this. It does nothing once the program has closed the device: they may still run
    // then, and OpenAL would abort the program.
    static void Call(const std::function<void()>& work);
};

}
