# What the camera shows of glowing objects: stands in for shaders with the same tag.
shader Orvane/Scene/Fx/BloomObject
tag Bloom On
pass
vertex
void main() { gl_Position = ToClip(position); }
end
fragment
uniform sampler2D _CameraTex;
out vec4 result;
void main() { result = texture(_CameraTex, gl_FragCoord.xy * screenSize.zw); }
end
