# For previews.
shader Orvane/ImageEffect/EditorRadialBlur
texture _MainTex white
float _SampleDist 0.6
float _SampleStrength 2
pass
include Assets/Shader/Orvane/PostEffect/picture.txt
include Assets/Shader/Orvane/ImageEffect/radial.txt
