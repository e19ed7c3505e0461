#pragma once
#include "core/BetterList.h"
#include "hud/HUDVertex.h"

namespace Orvane {

class HUDRender;
enum class DamageType : int32_t;

// One damage number: a row of sprites. Sizes are in pixels.
class HUDNumberEntry {
public:
    void reset();
    void ReleaseVertex();
    void PushSprite(float y, int32_t spriteId, float offsetX, float offsetY);    // appends a sprite to the row
    // Adds a sprite behind the row; it doesn't count to the width.
    void PushBackSprite(float y, int32_t spriteId, float offsetX);
    // Moves the row to the left by fMoveX, and centres all sprites vertically.
    void MoveAll(float fMoveX);
    void MakeLeft() { MoveAll(0); }
    void MakeCenter() { MoveAll(float(m_nWidth) * 0.5f); }
    void MakeRight() { MoveAll(float(m_nWidth)); }
    void OnPush(HUDRender& render);

    HUDNumberEntry* m_pNext = nullptr;    // next entry of the list of shown or unused numbers
    DamageType m_nType{};
    Vector3 m_vPos;     // position in the world
    Vector2 m_vMove;    // how far it has moved since it appeared, in pixels
    float m_fAniScale = 1, m_fScale = 1, m_fAlpha = 1;
    BetterList<HUDVertex*> m_aSprite;
    int32_t m_nWidth = 0, m_nHeight = 0;
    int32_t m_nSpriteGap = 0;
    double m_fStartTime = 0;    // game time in seconds
    bool m_bStop = false;       // the time for which it is shown is over

private:
    HUDVertex* Push(int32_t spriteId, float x, float y);
};

}
