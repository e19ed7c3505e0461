#pragma once

namespace Orvane {

class AudioSource;
class Transform;

// Decides which of the playing sources are heard: the loudest, as many as OpenAL has voices. It does so once a frame,
// after everything has moved. Only AudioSource and the frame use it.
class AudioMixer {
public:
    static double now();                 // seconds: real time, but it stands while the program sleeps
    static void Pause(bool isPaused);    // the program sleeps: all is silent, and goes on where it was when it wakes
    static void Add(AudioSource& source);        // it plays from now on
    static void Remove(AudioSource& source);     // no more: silent at once
    static void LetEnd(AudioSource& source);     // it is over; what the device has still to play of it is heard
    static void Silence(AudioSource& source);    // until the next step, which lets it be heard from its new time

private:
    static void Step();
    static void Listen(double now, const Transform* listener);    // null: no place
};

}
