// A picture without its colours: what can't be used now.
void main()
{
    vec4 seen = texture(_MainTex, uv) * colour;
    result = vec4(vec3(dot(seen.rgb, vec3(0.299, 0.587, 0.114))), seen.a);
}
