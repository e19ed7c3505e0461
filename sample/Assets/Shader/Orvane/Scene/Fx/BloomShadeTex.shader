# Where objects glow: stands in for shaders with the same tag. White, or as their texture "_ShadeTex" has it.
shader Orvane/Scene/Fx/BloomShadeTex
texture _ShadeTex white
tag Bloom On
pass
vertex
out vec2 place;
void main() {
    place = uv;
    gl_Position = ToClip(position);
}
end
fragment
in vec2 place;
out vec4 result;
void main() { result = texture(_ShadeTex, place); }
end
