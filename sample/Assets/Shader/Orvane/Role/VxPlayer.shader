# Players whom no flash of a hit changes.
shader Orvane/Role/VxPlayer
include Assets/Shader/Orvane/Role/role.txt
tag RenderType Opaque
pass
blend [_SrcBlend] [_DstBlend]
write [_ZWrite]
include Assets/Shader/Orvane/Role/lit.txt
