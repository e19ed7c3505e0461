# Who dies in a crowd.
shader Orvane/PureTexture/PureTextureForceTransparent_gpu
texture _MainTex white
instanced float _Alpha 1    # 0: it can't be seen
keywords FOG
include Assets/Shader/Orvane/Role/crowd.txt
queue transparent
tag RenderType Transparent
common
#define OPACITY _Alpha
end
include Assets/Shader/Orvane/Common/fade.txt
