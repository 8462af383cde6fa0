// Metal, crystals, drops: from time to time a light runs over what is bright in them, from one to the next.
vec4 Surface() {
    vec4 c = Texel(uv) * Smooth(color);
    float way = fract(dot(world.xy, vec2(0.035, -0.05)) - time * 0.22);
    float shine = smoothstep(0.0, 0.025, way) * smoothstep(0.05, 0.025, way);
    float light = dot(c.rgb, vec3(0.299, 0.587, 0.114));
    return vec4(mix(c.rgb, vec3(c.a), shine * 0.4 * smoothstep(0.3, 0.55, light)), c.a);
}
