#pragma once
#include <span>
#include <string>
#include <string_view>

#include "base/Vector.h"

namespace Orvane {

// Panels for debugging, over everything else. Their content is given anew in each frame, inside Behaviour::OnGui and
// nowhere else. While the pointer is on a panel, the widgets behind it get no pointer events.
class Gui {
public:
    // From the screen's upper left; what is outside of an area has the whole screen.
    static void BeginArea(const Rect& pixels);
    static void EndArea();
    static void BeginRow(float width = 0);    // what follows stands side by side; 0: as wide as need be
    static void EndRow();
    static void BeginColumn(float width = 0);    // within a row
    static void EndColumn();

    static void Label(std::string_view text, float width = 0);
    static bool Button(std::string_view text, float height = 0);             // true: it was pressed
    static bool Toggle(bool& value, std::string_view text);                  // true: `value` has changed
    static bool Toolbar(int& active, std::span<const std::string> texts);    // the same
    static bool TextField(std::string& text, float width = 0);               // the same

private:
    friend class Frame;
    static void Attach();    // called when the first behaviour with an OnGui is made
    static void Draw();
};

}
