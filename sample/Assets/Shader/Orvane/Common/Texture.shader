shader Orvane/Common/Texture
texture _MainTex white
tag RenderType Opaque
pass
include Assets/Shader/Orvane/Common/picture.txt
