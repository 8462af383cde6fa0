// A line as a cable: its colour between two edges of ink, with a highlight.
vec4 Surface() {
    float away = abs(extra.y * 2.0 - 1.0);
    float soft = fwidth(away);
    vec3 body = mix(color.rgb, vec3(1.0), 0.35 * (1.0 - smoothstep(0.1, 0.1 + soft, abs(extra.y - 0.36) * 2.0)));
    vec3 ink = vec3(0.14, 0.1, 0.24);
    return Smooth(vec4(mix(body, ink, smoothstep(0.46, 0.46 + soft, away)), (1.0 - smoothstep(1.0 - soft, 1.0, away)) * color.a));
}
