# For previews.
shader Orvane/ImageEffect/EditorBCS
texture _MainTex white
float _Brightness 1
float _Contrast 1
float _Saturation 1
pass
include Assets/Shader/Orvane/PostEffect/picture.txt
include Assets/Shader/Orvane/ImageEffect/bcs.txt
