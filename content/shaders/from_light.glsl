// The distance from the light, from 0 to 1, whatever the light camera's near and far planes. Most of a shadow map's precision is for
// what is near.
float fromLight(vec3 place, vec3 light) {
    float away = distance(place, light);
    return away / (away + 16);
}

// Converts such a distance back to world units.
float unitsFromLight(float part) { return 16 * part / max(1 - part, 0.001); }
