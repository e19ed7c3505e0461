shader Orvane/ImageEffect/ScreenTextureGrayScale
include Assets/Shader/Orvane/ImageEffect/cover.txt
fragment
in vec2 place;
out vec4 result;
void main() { result = vec4(vec3(dot(texture(_MainTex, place).rgb, vec3(0.2126, 0.7152, 0.0722))), 1.0); }
end
