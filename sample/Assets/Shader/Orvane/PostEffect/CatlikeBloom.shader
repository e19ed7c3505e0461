# Chosen objects glow. The passes: what is bright of them, smaller, larger, and all over the picture of the camera.
shader Orvane/PostEffect/CatlikeBloom
texture _MainTex white
texture _SourceTex black    # the picture
texture _BloomTex black     # the glowing objects alone
float _Threshold 0
float _Intensity 1
include Assets/Shader/Orvane/PostEffect/levels.txt

pass                        # only where the depth buffer has something
cull off
depth greater
write off
vertex
out vec2 place;
void main() {
    place = uv;
    gl_Position = vec4(ToClip(position).xy, 1.0, 1.0);
}
end
fragment
in vec2 place;
out vec4 result;
void main() { result = Bright(Sample(place, 1.0), _Threshold); }
end

include Assets/Shader/Orvane/PostEffect/smaller.txt

pass
include Assets/Shader/Orvane/PostEffect/picture.txt
fragment
in vec2 place;
out vec4 result;
void main() {
    vec4 glowing = texture(_BloomTex, place);
    result = mix(texture(_SourceTex, place), glowing, glowing.a);
    result.rgb += _Intensity * Sample(place, 0.5).rgb;
}
end
