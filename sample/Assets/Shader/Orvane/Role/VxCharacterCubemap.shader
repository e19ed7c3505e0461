# Characters that mirror the world around them.
shader Orvane/Role/VxCharacter(Cubemap)
include Assets/Shader/Orvane/Role/role.txt
tag RenderType Opaque
common
#define CUBEMAP 1
end
pass
blend [_SrcBlend] [_DstBlend]
write [_ZWrite]
include Assets/Shader/Orvane/Role/lit.txt
