#pragma once

namespace Orvane {

class AudioSource;
class Transform;

// Decides which of the playing sources are heard: the loudest, as many as OpenAL has voices. It does so once a frame,
// after everything has moved. Only AudioSource and the frame use it.
class AudioMixer {
public:
    static double now();                 // seconds of real time without those that the program slept
    static void Pause(bool isPaused);    // the program sleeps: all is silent, and goes on where it was when it wakes
    static void Add(AudioSource& source);        // it plays from now on
    static void Remove(AudioSource& source);     // no more: silent at once
    static void LetEnd(AudioSource& source);     // it has ended; what the device still has to play of it is heard
    static void Silence(AudioSource& source);    // until the next step, which lets it be heard from its new time

private:
    static void Step();
    static void Listen(double now, const Transform* listener);    // null: all sounds are heard the same everywhere
};

}
