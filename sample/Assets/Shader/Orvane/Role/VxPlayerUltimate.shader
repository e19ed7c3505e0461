# Players in their ultimate skill: light flows over them.
shader Orvane/Role/VxPlayer(Ultimate)
include Assets/Shader/Orvane/Role/role.txt
texture _FlowCubeTex black             # the whole world in one picture
color _FlowCubeCol 1 1 1 1
float _FlowCubeSpeed 0                 # rounds a second
color _FlowSpecCol1 0 0 0 1            # two waves of light
float _FlowSpecPower1 1
float _FlowSpecSpeed1 0
color _FlowSpecCol2 0 0 0 1
float _FlowSpecPower2 1
float _FlowSpecSpeed2 0
tag RenderType Opaque
tag Bloom On
common
#define ULTIMATE
end
pass
blend [_SrcBlend] [_DstBlend]
write [_ZWrite]
include Assets/Shader/Orvane/Role/lit.txt
