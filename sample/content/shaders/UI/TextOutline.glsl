// A character with an edge in another colour. Its quad was grown by the edge's width, so it is read only within its own
// place on the sheet of characters.
float shapeAt(vec2 place)
{
    vec2 inside = step(glyphUv.xy, place) * step(place, glyphUv.zw);
    return texture(_MainTex, place).a * inside.x * inside.y;
}

void main()
{
    // Texture units for one pixel of the screen, also when the text is turned.
    vec2 reach = outlineSize * vec2(length(vec2(dFdx(uv.x), dFdy(uv.x))), length(vec2(dFdx(uv.y), dFdy(uv.y))));
    float shape = shapeAt(uv);
    float edge = shape;
    for (int i = 0; i < 12; ++i) {
        float angle = float(i) * 0.5235988;
        vec2 away = vec2(cos(angle), sin(angle)) * reach;
        edge = max(edge, shapeAt(uv + away));
        // Thin strokes would leave gaps within a wide edge.
        if (outlineSize.x > 1.5)
            edge = max(edge, shapeAt(uv + away * 0.5));
    }
    float front = shape * colour.a;
    float back = edge * outlineColour.a * colour.a * (1.0 - front);
    float alpha = front + back;
    result = vec4((colour.rgb * front + outlineColour.rgb * back) / max(alpha, 0.001), alpha);
}
