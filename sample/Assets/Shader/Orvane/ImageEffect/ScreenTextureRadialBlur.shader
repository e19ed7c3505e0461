# Blurs along the ways out of the middle, the more the farther from there.
shader Orvane/ImageEffect/ScreenTextureRadialBlur
float _SampleDist 0.5
float _SampleStrength 3
include Assets/Shader/Orvane/ImageEffect/cover.txt
include Assets/Shader/Orvane/ImageEffect/radial.txt
