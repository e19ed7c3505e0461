/*
 * Enlarges a text's rectangle at start, on one platform only, in proportion to the font size.
 */
#include "hud/VxText.h"

#include "context/GlobalContext.h"
#include "engine/widgets/RectTransform.h"
#include "platform/PlatformManager.h"

namespace Orvane {

namespace {
    constexpr int32_t WIDE_FONTS = 20;    // platform whose fonts are wider
}

void VxText::OnStart() {
    if (!GlobalContext::platformManager || GlobalContext::platformManager->GetPlatformId() != WIDE_FONTS) return;
    RectTransform& rect = rectTransform();
    float size = float(fontSize());
    // At font size 20, a width below 35.4 becomes 47, not just the minimum.
    if (rect.size().x < size * 1.77f) rect.set_sizeDelta({size * 2.35f, rect.size().y});
    if (rect.size().y < size * 1.31f) rect.set_sizeDelta({rect.size().x, size * 1.31f});
}

}
