shader Orvane/ImageEffect/ScreenTextureBCS
float _Brightness 1
float _Contrast 1
float _Saturation 1
include Assets/Shader/Orvane/ImageEffect/cover.txt
include Assets/Shader/Orvane/ImageEffect/bcs.txt
