# What is brighter than a threshold glows. The passes: keep the bright, blur along "_offsets" (pixels), add the glow.
shader Orvane/PostEffect/BloomEffect
texture _MainTex white
texture _BlurTex black
vector _colorThreshold 0 0 0 1
vector _offsets 0 0 0 0
vector _bloomColor 1 1 1 1
float _bloomFactor 0.5

pass
include Assets/Shader/Orvane/PostEffect/picture.txt
fragment
in vec2 place;
out vec4 result;
void main() { result = clamp(texture(_MainTex, place) - _colorThreshold, 0.0, 1.0); }
end

pass
include Assets/Shader/Orvane/PostEffect/picture.txt
include Assets/Shader/Orvane/PostEffect/blur.txt

pass
include Assets/Shader/Orvane/PostEffect/picture.txt
fragment
in vec2 place;
out vec4 result;
void main() { result = texture(_MainTex, place) + _bloomFactor * texture(_BlurTex, place) * _bloomColor; }
end
