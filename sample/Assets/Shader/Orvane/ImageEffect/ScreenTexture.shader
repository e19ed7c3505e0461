# The picture of the scene as it is.
shader Orvane/ImageEffect/ScreenTexture
include Assets/Shader/Orvane/ImageEffect/cover.txt
fragment
in vec2 place;
out vec4 result;
void main() { result = vec4(texture(_MainTex, place).rgb, 1.0); }
end
