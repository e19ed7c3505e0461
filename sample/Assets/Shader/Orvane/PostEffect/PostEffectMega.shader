# All effects over a picture in one drawing. The passes: the picture with its effects, and as it is.
shader Orvane/PostEffect/PostEffectMega
texture _MainTex white
float _RB_SampleDist 0.5
float _RB_SampleStrength 2
vector _WW_StartPos 0.5 0.5 0 0
float _WW_DistanceFactor 40
float _WW_TimeFactor 25
float _WW_TotalFactor 0.7
float _WW_WaveWidth 0.4
float _WW_CurWaveDis 0      # in heights of the picture
texture _BloomTex black
float _BloomIntensity 0.8
keywords RADIAL_BLUR WATER_WAVE BLOOM

pass
include Assets/Shader/Orvane/PostEffect/picture.txt
fragment
in vec2 place;
out vec4 result;
void main() {
    vec2 from = place;
#ifdef WATER_WAVE
    vec2 size = vec2(textureSize(_MainTex, 0));
    vec2 outwards = (_WW_StartPos.xy - place) * vec2(size.x / size.y, 1.0);
    float far = length(outwards);
    float wave = sin(far * _WW_DistanceFactor + frameTime.x * _WW_TimeFactor) * _WW_TotalFactor * 0.01;
    from += outwards / max(far, 1e-4) * wave * clamp(_WW_WaveWidth - abs(_WW_CurWaveDis - far), 0.0, 1.0);
#endif
    result = texture(_MainTex, clamp(from, 0.0, 1.0));
#ifdef RADIAL_BLUR
    const float STEPS[10] = float[](-0.08, -0.05, -0.03, -0.02, -0.01, 0.01, 0.02, 0.03, 0.05, 0.08);
    vec2 way = vec2(0.5) - place;
    float distance = length(way);
    vec2 direction = way / max(distance, 1e-4) * _RB_SampleDist;
    vec4 sum = result;
    for (int i = 0; i < 10; ++i) sum += texture(_MainTex, clamp(from + direction * STEPS[i], 0.0, 1.0));
    result = mix(result, sum / 11.0, clamp(distance * _RB_SampleStrength, 0.0, 1.0));
#endif
#ifdef BLOOM
    vec3 glow = _BloomIntensity * texture(_BloomTex, place).rgb;
    result = vec4(result.rgb + glow, max(result.a, max(glow.r, max(glow.g, glow.b))));
#endif
}
end

pass
include Assets/Shader/Orvane/PostEffect/picture.txt
fragment
in vec2 place;
out vec4 result;
void main() { result = texture(_MainTex, place); }
end
