# Brightness 0 is black, contrast 0 an even grey, saturation 0 without colours; 1 changes nothing.
shader Orvane/ImageEffect/ScreenTextureBCS
float _Brightness 1
float _Contrast 1
float _Saturation 1
include Assets/Shader/Orvane/ImageEffect/cover.txt
fragment
in vec2 place;
out vec4 result;
void main() {
    vec3 color = texture(_MainTex, place).rgb * _Brightness;
    color = mix(vec3(dot(color, vec3(0.2126, 0.7152, 0.0722))), color, _Saturation);
    result = vec4(mix(vec3(0.5), color, _Contrast), 1.0);
}
end
