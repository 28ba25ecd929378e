// How far from the light something is, from 0 to 1, wherever its camera's view begins and ends: a shadow map has few steps for it, and
// most of them for what is near.
float fromLight(vec3 place, vec3 light) {
    float away = distance(place, light);
    return away / (away + 16);
}
