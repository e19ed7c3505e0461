# A tree that fades while it stands between the camera and the hero: the client then turns _Dither down from 1 to 0.35. From
# the middle of that on it isn't in the depth buffer any more, so that the hero, who is drawn later, covers it, and isn't
# taken for somebody behind a wall (see Role/xray.txt).
shader Orvane/Scene/Tree
float _Dither 1
keywords FOG
queue geometry+300    # after everything that can be seen through it, but before the hero
tag RenderType Opaque
pass
blend alpha
write [_Dither]
vertex
out vec3 worldPosition, worldNormal;
out vec3 tint;
void main() {
    worldPosition = ToWorld(position);
    worldNormal = NormalToWorld(normal);
    tint = color.rgb;
    gl_Position = ToClip(position);
}
end
fragment
in vec3 worldPosition, worldNormal;
in vec3 tint;
out vec4 result;
void main() {
    result = vec4(tint * (ambientLight.rgb + LightAt(worldPosition, normalize(worldNormal))), _Dither);
#ifdef FOG
    result.rgb = Fogged(result.rgb, worldPosition);
#endif
}
end
