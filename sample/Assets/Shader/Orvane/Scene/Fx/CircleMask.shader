# Black all over the view but for a circle: _Radius 1 reaches its corners, 0 is closed.
shader Orvane/Scene/Fx/CircleMask
float _Radius 1
float _Alpha 1
queue overlay
pass
blend alpha
cull off
depth always
write off
vertex
out vec2 way;
void main() {
    way = (uv - 0.5) * vec2(screenSize.x * screenSize.w, 1.0);
    gl_Position = ToClip(position);
}
end
fragment
in vec2 way;
out vec4 result;
void main() {
    float reach = length(vec2(screenSize.x * screenSize.w, 1.0)) * 0.5;
    float distance = length(way) / reach;
    result = vec4(0.0, 0.0, 0.0, smoothstep(_Radius - 0.01, _Radius + 0.01, distance + 0.01) * _Alpha);
}
end
