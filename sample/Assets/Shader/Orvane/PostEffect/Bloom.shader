# Bright places glow, as far as a mask allows. The passes: keep the bright, blur along "_offsets" (pixels), add the glow.
shader Orvane/PostEffect/Bloom
texture _MainTex white
texture _BlurTex black
texture _MaskTex white
float _LuminanceThreshold 0.8
vector _offsets 0 0 0 0
color _BloomColor 1 1 1 1

pass
include Assets/Shader/Orvane/PostEffect/picture.txt
fragment
in vec2 place;
out vec4 result;
void main() {
    vec4 color = texture(_MainTex, place);
    result = color * clamp(dot(color.rgb, vec3(0.2125, 0.7154, 0.0721)) - _LuminanceThreshold, 0.0, 1.0);
}
end

pass
include Assets/Shader/Orvane/PostEffect/picture.txt
include Assets/Shader/Orvane/PostEffect/blur.txt

pass
include Assets/Shader/Orvane/PostEffect/picture.txt
fragment
in vec2 place;
out vec4 result;
void main() {
    result = texture(_MainTex, place);
    result.rgb += texture(_BlurTex, place).rgb * _BloomColor.rgb * texture(_MaskTex, place).rgb;
}
end
