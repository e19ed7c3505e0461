# Blurs the whole picture. The passes: make it smaller, blur upwards, blur sideways. "_DownSampleValue" is how far, in pixels.
shader Orvane/PostEffect/RapidBlurEffect
texture _MainTex white
float _DownSampleValue 1
float _Brightness 1
common
vec4 Along(vec2 place, vec2 step) {
    const float SHARES[4] = float[](0.324, 0.232, 0.0855, 0.0205);
    vec4 sum = texture(_MainTex, place) * SHARES[0];
    for (int i = 1; i < 4; ++i)
        sum += SHARES[i] * (texture(_MainTex, clamp(place + step * float(i), 0.0, 1.0)) +
                            texture(_MainTex, clamp(place - step * float(i), 0.0, 1.0)));
    return vec4(sum.rgb * _Brightness, sum.a);
}
end

pass
include Assets/Shader/Orvane/PostEffect/picture.txt
fragment
in vec2 place;
out vec4 result;
void main() {
    vec2 corner = 0.5 * _DownSampleValue / vec2(textureSize(_MainTex, 0));
    result = vec4(0.0);
    for (int i = 0; i < 4; ++i)
        result += 0.25 * texture(_MainTex, clamp(place + corner * vec2(i % 2 * 2 - 1, i / 2 * 2 - 1), 0.0, 1.0));
}
end

pass
include Assets/Shader/Orvane/PostEffect/picture.txt
fragment
in vec2 place;
out vec4 result;
void main() { result = Along(place, vec2(0.0, _DownSampleValue / float(textureSize(_MainTex, 0).y))); }
end

pass
include Assets/Shader/Orvane/PostEffect/picture.txt
fragment
in vec2 place;
out vec4 result;
void main() { result = Along(place, vec2(_DownSampleValue / float(textureSize(_MainTex, 0).x), 0.0)); }
end
