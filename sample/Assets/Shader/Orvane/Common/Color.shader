# One colour, also for lines.
shader Orvane/Common/Color
color _Color 1 1 1 1
color _TintCol 1 1 1 1
queue transparent
pass
blend alpha
cull off
vertex
out vec4 tint;
void main() {
    tint = color * _Color * _TintCol;
    gl_Position = ToClip(position);
}
end
fragment
in vec4 tint;
out vec4 result;
void main() { result = tint; }
end
