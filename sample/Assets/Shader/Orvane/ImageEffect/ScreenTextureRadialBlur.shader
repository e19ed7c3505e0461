# Blurs along the ways out of the middle, the more the farther from there.
shader Orvane/ImageEffect/ScreenTextureRadialBlur
float _SampleDist 0.5
float _SampleStrength 3
include Assets/Shader/Orvane/ImageEffect/cover.txt
fragment
in vec2 place;
out vec4 result;
void main() {
    const float STEPS[10] = float[](-0.08, -0.05, -0.03, -0.02, -0.01, 0.01, 0.02, 0.03, 0.05, 0.08);
    vec2 way = vec2(0.5) - place;
    float distance = length(way);
    vec2 direction = way / max(distance, 1e-4) * _SampleDist;
    vec3 sharp = texture(_MainTex, place).rgb, sum = sharp;
    for (int i = 0; i < 10; ++i) sum += texture(_MainTex, clamp(place + direction * STEPS[i], 0.0, 1.0)).rgb;
    result = vec4(mix(sharp, sum / 11.0, clamp(distance * _SampleStrength, 0.0, 1.0)), 1.0);
}
end
