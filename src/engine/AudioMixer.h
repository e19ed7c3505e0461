#pragma once

namespace Orvane {

class AudioSource;

// Lets the sources that play be heard: the loudest, as many as OpenAL has room for. Once a frame, after everything has
// moved. Only AudioSource uses it.
class AudioMixer {
public:
    static void Add(AudioSource& source);        // it plays from now on
    static void Remove(AudioSource& source);     // no more: silent at once
    static void LetEnd(AudioSource& source);     // no more, but what the device has still to play of it is heard
    static void Silence(AudioSource& source);    // until the next step, which lets it be heard from its new time

private:
    static void Step();
    static void Listen(double now);
};

}
