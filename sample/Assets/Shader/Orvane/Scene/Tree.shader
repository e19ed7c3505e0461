# A tree that fades while it stands between the camera and the hero: the client then sets DITHER and turns _Dither down from
# 1 to 0.35. From then on the tree isn't in the depth buffer, so that the hero, who is drawn later, covers it, and isn't taken
# for somebody behind a wall (see Role/xray.txt).
shader Orvane/Scene/Tree
float _Dither 1
keywords FOG DITHER
queue geometry+300    # after everything that can be seen through it, but before the hero
tag RenderType Opaque
pass whole
common
#ifdef DITHER
#define IS_OUT
#endif
end
include Assets/Shader/Orvane/Scene/tree.txt
pass fading
blend alpha
write off
common
#undef IS_OUT
#ifndef DITHER
#define IS_OUT
#endif
end
include Assets/Shader/Orvane/Scene/tree.txt
