# Brings bright colours together, so that those from _WhitePoint on are white.
shader Orvane/ImageEffect/ScreenTextureHDR
float _Exposure 1
float _WhitePoint 1
include Assets/Shader/Orvane/ImageEffect/cover.txt
fragment
in vec2 place;
out vec4 result;
void main() {
    vec3 color = texture(_MainTex, place).rgb * _Exposure;
    result = vec4(color * (1.0 + color / max(_WhitePoint * _WhitePoint, 1e-4)) / (1.0 + color), 1.0);
}
end
