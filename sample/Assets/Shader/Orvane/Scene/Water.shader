# Still water. It mirrors the scene while somebody draws what it has to show.
shader Orvane/Scene/Water
color _Color 0.30 0.38 0.46 0.85
float _Ripple 0.004         # how far waves shift the mirror image, by the size of the screen
keywords FOG
queue transparent-10
pass
blend alpha
write off
vertex
out vec3 worldPosition;
void main() {
    worldPosition = ToWorld(position);
    gl_Position = ToClip(position);
}
end
fragment
uniform sampler2D _ReflectionEffectTex;
in vec3 worldPosition;
out vec4 result;
void main() {
    vec3 eye = normalize(cameraPosition.xyz - worldPosition);
    vec2 wave = sin(worldPosition.xz * vec2(5.0, 7.0) + worldPosition.zx * 3.0 + frameTime.x * vec2(1.3, 1.7));
    result = _Color;
    if (textureSize(_ReflectionEffectTex, 0).x > 8) {    // a smaller texture means that no reflection is drawn
        vec4 mirrored = texture(_ReflectionEffectTex, gl_FragCoord.xy * screenSize.zw + wave * _Ripple);
        result = mix(result, vec4(mirrored.rgb, 1.0), 0.25 + 0.7 * pow(1.0 - max(eye.y, 0.0), 2.0));
    }
#ifdef FOG
    result.rgb = Fogged(result.rgb, worldPosition);
#endif
}
end
