# Who dies or hides.
shader Orvane/Common/TextureForceTransparent
texture _MainTex white
float _Transparency 1    # 0: it can't be seen
keywords FOG
queue transparent
tag RenderType Transparent
common
#define OPACITY _Transparency
end
include Assets/Shader/Orvane/Common/fade.txt
