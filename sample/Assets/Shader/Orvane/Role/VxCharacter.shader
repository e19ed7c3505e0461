# Monsters, townsfolk and players.
shader Orvane/Role/VxCharacter
include Assets/Shader/Orvane/Role/role.txt
tag RenderType Opaque
queue geometry+20    # after the shadows below them
pass
blend [_SrcBlend] [_DstBlend]
write [_ZWrite]
include Assets/Shader/Orvane/Role/lit.txt
