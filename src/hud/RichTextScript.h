#pragma once

namespace Orvane {

// Registers texts with links, pictures and outlines for scripts; called once, before the first interpreter is made.
void RegisterRichTextForScripts();

}
