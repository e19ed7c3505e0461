# A ripple that has come as far as _curWaveDis, in heights of the picture.
shader Orvane/PostEffect/WaterWaveEffect
texture _MainTex white
float _distanceFactor 40
float _timeFactor 25
float _totalFactor 0.7
float _waveWidth 0.4
float _curWaveDis 0
vector _startPos 0.5 0.5 0 0
pass
include Assets/Shader/Orvane/PostEffect/picture.txt
fragment
in vec2 place;
out vec4 result;
void main() {
    vec2 size = vec2(textureSize(_MainTex, 0));
    vec2 way = (_startPos.xy - place) * vec2(size.x / size.y, 1.0);
    float distance = length(way);
    float wave = sin(distance * _distanceFactor + frameTime.x * _timeFactor) * _totalFactor * 0.01;
    float share = clamp(_waveWidth - abs(_curWaveDis - distance), 0.0, 1.0);
    result = texture(_MainTex, clamp(place + way / max(distance, 1e-4) * wave * share, 0.0, 1.0));
}
end
