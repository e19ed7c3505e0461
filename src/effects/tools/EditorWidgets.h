#pragma once
#include "engine/objects/Component.h"

namespace Orvane {

// Components that only mark widgets for an editor.
class VxWidget : public Component {};
class VxButton : public VxWidget {};
class VxListView : public VxWidget {};
class VxMenu : public VxWidget {};
class VxRichText : public VxWidget {};
class VxScrollView : public VxWidget {};

}
