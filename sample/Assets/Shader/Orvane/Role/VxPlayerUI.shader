# Players in windows: a lamp stands beside the viewer.
shader Orvane/Role/VxPlayer(UI)
include Assets/Shader/Orvane/Role/role.txt
float _StraightSpec 0
float _StraightSpecDir 0
float _StraightSpecPower 1
float _StraightSpecIntensity 0
tag RenderType Opaque
tag Bloom On
common
#define UI
end
pass
blend [_SrcBlend] [_DstBlend]
write [_ZWrite]
include Assets/Shader/Orvane/Role/lit.txt
