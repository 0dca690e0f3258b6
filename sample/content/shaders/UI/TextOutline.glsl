// A character with an edge in another colour. Its quad was grown by the edge's width, so it is read only within its own
// place on the sheet of characters.
const vec2 Around[8] = vec2[](vec2(1, 0), vec2(0.7071, 0.7071), vec2(0, 1), vec2(-0.7071, 0.7071), vec2(-1, 0),
                              vec2(-0.7071, -0.7071), vec2(0, -1), vec2(0.7071, -0.7071));

float shapeAt(vec2 place)
{
    vec2 inside = step(glyphUv.xy, place) * step(place, glyphUv.zw);
    return textureLod(_MainTex, place, 0.0).a * inside.x * inside.y;
}

void main()
{
    // Texture units for one pixel of the screen, also when the text is turned.
    vec2 reach = outlineSize * vec2(length(vec2(dFdx(uv.x), dFdy(uv.x))), length(vec2(dFdx(uv.y), dFdy(uv.y))));
    float shape = shapeAt(uv);
    float edge = shape;
    if (edge < 1.0)
        for (int i = 0; i < 8; ++i)
            edge = max(edge, shapeAt(uv + Around[i] * reach));
    // A wide edge needs more: round corners, and no gaps beside thin strokes.
    if (edge < 1.0 && outlineSize.x > 1.5)
        for (int i = 0; i < 8; ++i) {
            vec2 between = (Around[i] + Around[(i + 1) % 8]) * 0.5412;
            edge = max(edge, max(shapeAt(uv + between * reach), shapeAt(uv + Around[i] * reach * 0.5)));
        }
    float front = shape * colour.a;
    float back = edge * outlineColour.a * colour.a * (1.0 - front);
    float alpha = front + back;
    result = vec4((colour.rgb * front + outlineColour.rgb * back) / max(alpha, 0.001), alpha);
}
