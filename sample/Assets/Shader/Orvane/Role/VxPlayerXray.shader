# Players who show through what hides them.
shader Orvane/Role/VxPlayer(Xray)
include Assets/Shader/Orvane/Role/role.txt
include Assets/Shader/Orvane/Role/xray_values.txt
tag RenderType Opaque
pass
include Assets/Shader/Orvane/Role/xray.txt
pass
blend [_SrcBlend] [_DstBlend]
write [_ZWrite]
stencil 128 always replace 255 128
include Assets/Shader/Orvane/Role/lit.txt
