// How far from the light something is, from 0 to 1, wherever its camera's view begins and ends: most of a shadow map's steps are for what
// is near.
float fromLight(vec3 place, vec3 light) {
    float away = distance(place, light);
    return away / (away + 16);
}

// The same in units.
float unitsFromLight(float part) { return 16 * part / max(1 - part, 0.001); }
