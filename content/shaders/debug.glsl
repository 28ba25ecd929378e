// For developers: shows a single part of a lit colour. The numbers are those of GlobalShaderDefines.DebugMode.

#ifdef _DEBUG
uniform float DEBUG_MODE;

vec3 debugged(vec3 color, vec3 albedo, vec3 normal, vec3 light, float specular, float reflectivity, float smoothness, vec3 fog) {
    int mode = int(DEBUG_MODE + 0.5);
    if (mode == 1) return albedo;
    if (mode == 2) return normal * 0.5 + 0.5;
    if (mode == 3) return light;
    if (mode == 4) return vec3(specular);
    if (mode == 5) return vec3(reflectivity);
    if (mode == 6) return vec3(smoothness);
    if (mode == 7) return fog;
    return color;
}
#endif
