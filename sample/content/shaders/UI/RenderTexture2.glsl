// What a camera saw, as it is or grey. Its colours come multiplied by alpha; so do the results.
uniform int _IsGray;

void main()
{
    vec4 seen = texture(_MainTex, uv) * colour;
    if (_IsGray != 0)
        seen.rgb = vec3(dot(seen.rgb, vec3(0.299, 0.587, 0.114)));
    result = seen;
}
