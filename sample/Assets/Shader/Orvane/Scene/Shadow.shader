# The flat, round shadow below somebody. On a slope half of it lies in the ground: it is drawn as if it were nearer.
shader Orvane/Scene/Shadow
color _Color 0.07 0.07 0.18 0.45
queue geometry+10    # after the land, and before the figures, which it would cover
pass
blend alpha
write off
vertex
const float NEARER = 0.12;    // share of the way to the camera
void main() { gl_Position = viewProjection * vec4(mix(ToWorld(position), cameraPosition.xyz, NEARER), 1.0); }
end
fragment
out vec4 result;
void main() { result = _Color; }
end
