// Returns the distance from the light as 0 to 1, independently of the near and far planes of the light's camera. Near objects get most of
// the shadow map's precision.
float fromLight(vec3 place, vec3 light) {
    float away = distance(place, light);
    return away / (away + 16);
}

// Converts a result of fromLight back to world units.
float unitsFromLight(float part) { return 16 * part / max(1 - part, 0.001); }
