# A picture over the whole screen.
shader Orvane/Common/Dummy
texture _MainTex white
pass
cull off
depth always
write off
include Assets/Shader/Orvane/Common/picture.txt
