# Blurs one picture into another, along the ways out of the middle.
shader Orvane/ImageEffect/RadialBlur
texture _MainTex white
float _SampleDist 0.5
float _SampleStrength 3
pass
include Assets/Shader/Orvane/PostEffect/picture.txt
include Assets/Shader/Orvane/ImageEffect/radial.txt
