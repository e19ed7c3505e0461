#include "engine/sound/AudioDevice.h"

#include <AL/al.h>
#include <AL/alc.h>

#include <mutex>
#include <shared_mutex>

#include "base/Clock.h"
#include "engine/system/Log.h"

namespace Orvane {

namespace {
    std::shared_mutex& calls = *new std::shared_mutex;    // shared by the calls of other threads
    bool isClosed = false;

    struct Device {
        ALCdevice* device = alcOpenDevice(nullptr);
        ALCcontext* context = device ? alcCreateContext(device, nullptr) : nullptr;

        Device() {
            if (!context || !alcMakeContextCurrent(context))
                Log::Warning("There is no sound device: all stays silent.");
        }
        ~Device() {
            std::lock_guard guard(calls);
            isClosed = true;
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

void AudioDevice::Call(const std::function<void()>& work) {
    std::shared_lock guard(calls);
    if (!isClosed) work();
}

}
