# One can look through them, and they show through what hides them.
shader Orvane/Role/VxCharacter(TransparentXray)
include Assets/Shader/Orvane/Role/role.txt
include Assets/Shader/Orvane/Role/xray_values.txt
queue transparent
tag RenderType Transparent
pass
include Assets/Shader/Orvane/Role/xray.txt
common
#define TRANSPARENT
end
pass
blend alpha
write [_ZWrite]
stencil 128 always replace 255 128
include Assets/Shader/Orvane/Role/lit.txt
