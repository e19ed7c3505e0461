# The glow of chosen objects. The passes: what is bright of them, smaller, larger.
shader Orvane/PostEffect/PostEffectBloom
texture _MainTex white
float _BloomThreshold 0.2
include Assets/Shader/Orvane/PostEffect/levels.txt

pass
include Assets/Shader/Orvane/PostEffect/picture.txt
fragment
in vec2 place;
out vec4 result;
void main() { result = Bright(Sample(place, 1.0), _BloomThreshold); }
end

include Assets/Shader/Orvane/PostEffect/smaller.txt
