# Characters that one can look through.
shader Orvane/Role/VxCharacter(Transparent)
include Assets/Shader/Orvane/Role/role.txt
queue transparent
tag RenderType Transparent
common
#define TRANSPARENT
end
pass
blend alpha
write [_ZWrite]
include Assets/Shader/Orvane/Role/lit.txt
