// Brighter or darker, more or less colourful, harder or softer; 1 leaves all as it is.
#pragma value _Brightness 1
#pragma value _Saturation 1
#pragma value _Contrast 1
uniform float _Brightness;
uniform float _Saturation;
uniform float _Contrast;

void main()
{
    vec4 seen = texture(_MainTex, uv) * colour;
    vec3 bright = seen.rgb * _Brightness;
    vec3 colourful = mix(vec3(dot(bright, vec3(0.2125, 0.7154, 0.0721))), bright, _Saturation);
    result = vec4(clamp(mix(vec3(0.5), colourful, _Contrast), 0.0, 1.0), seen.a);
}
