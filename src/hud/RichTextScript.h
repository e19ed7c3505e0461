#pragma once

namespace Orvane {

void RegisterRichTextForScripts();    // texts with links, pictures and outlines

}
