#include "context/Whereabouts.h"

namespace Orvane {

Whereabouts& Whereabouts::player() {
    static auto& player = *new Whereabouts;
    return player;
}

bool Whereabouts::Lose() {
    if (mLink != Link::Fine) return false;
    mLink = Link::Lost;
    isInScene = false;
    mIsAway = true;
    return true;
}

void Whereabouts::Decide() {
    if (mLink == Link::Lost) mLink = Link::Leaving;
}

void Whereabouts::LogIn() {
    if (mLink != Link::Returning) mLink = Link::Fine;    // a reconnect ends with OnReconnectIsSuccess
}

void Whereabouts::Leave() {
    if (mLink != Link::Fine) mLink = Link::Leaving;
    isInScene = mIsAway = false;
    shown = 0;
}

bool Whereabouts::Load() { return std::exchange(mChange, Change::Loading) != Change::Loading; }

bool Whereabouts::Enter() {
    if (mLink != Link::Fine) return false;
    isInScene = true;
    mIsAway = false;
    failedEntries = 0;
    isChangingScene = false;
    return true;
}

void Whereabouts::ShowHero(bool isShown) {
    if (std::exchange(mIsHeroShown, isShown) != isShown && isShown) std::exchange(onHeroShown, {})();
}

int32_t Whereabouts::AskAgain() {
    int32_t wanted = granted;
    if (shown != 0) granted = shown;
    return wanted;
}

}
