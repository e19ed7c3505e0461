#include "engine/sound/AudioDevice.h"

#include <AL/al.h>
#include <AL/alc.h>

#include "base/Clock.h"
#include "engine/system/Log.h"

namespace Orvane {

namespace {
    struct Device {
        ALCdevice* device = alcOpenDevice(nullptr);
        ALCcontext* context = device ? alcCreateContext(device, nullptr) : nullptr;

        Device() {
            if (!context || !alcMakeContextCurrent(context))
                Log::Warning("There is no sound device: all stays silent.");
        }
        ~Device() {
            if (!device) return;
            alcMakeContextCurrent(nullptr);
            if (context) alcDestroyContext(context);
            alcCloseDevice(device);
        }
    };
}

bool AudioDevice::IsOn() {
    if (alcGetCurrentContext()) return true;
    if (Clock::IsSet()) return false;
    static Device device;
    return alcGetCurrentContext() != nullptr;
}

}
