/*
 * Walks over the graphics that are found and draws four debug lines around those that take pointer
 * hits or hold rich text.
 */
#include "effects/tools/DebugUILine.h"

#include "core/VxColor.h"
#include "engine/drawing/Graphics.h"
#include "engine/objects/SceneObject.h"
#include "engine/widgets/RectTransform.h"
#include "engine/widgets/Text.h"

namespace Orvane {

void DebugUILine::DrawOutlines() {
    for (Graphic* graphic : SceneObject::FindAllByType<Graphic>()) {
        auto* text = dynamic_cast<Text*>(graphic);
        bool isRich = text && text->richText();
        if (!graphic->raycastTarget && !isRich) continue;
        Vector3 corners[4];
        graphic->rectTransform().GetWorldCorners(corners);
        // The index wraps, so the fourth line runs from corner 3 back to corner 0.
        for (size_t i = 0; i < 4; ++i)
            Graphics::DrawDebugLine(corners[i], corners[(i + 1) % 4], isRich ? VxColor::green : VxColor::blue);
    }
}

}
