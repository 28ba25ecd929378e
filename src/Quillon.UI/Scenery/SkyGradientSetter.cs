/*
 * Publishes the sky's gradient and sun settings as global shader values, on enabling and, if
 * updatePerFrame is set, in each frame. The gradient comes from the authored fields or from the
 * object's own material, the sun's colour and scatter from a FogSettings in the scene.
 */
using Quillon.UI.Shading;

namespace Quillon.UI.Scenery;

/// <summary>Passes the sky's colours to all shaders, which use them for fog and reflections.</summary>
public sealed class SkyGradientSetter : Component
{
    const string SunKeyword = "USE_SUNPREDICT";
    static readonly int skyId = Shader.Property("_SkyColor"), horizonId = Shader.Property("_HorizonColor"),
        groundId = Shader.Property("_GroundColor"), horizonPowId = Shader.Property("_HorizonPow"),
        // In the sky's material, this is a value, not a keyword.
        enableSunId = Shader.Property("ENABLE_SUN"),
        sunColorId = Shader.Property("_FogCol2"), scatterId = Shader.Property("_Scatter");

    /// <summary>Whether the colours are read from the sky's material on this object.</summary>
    [Authored] bool getGradientFromThis = false;
    [Authored] bool updatePerFrame = false;
    [Authored] Color skyCol, horizonCol, groundCol;
    [Authored] float horizonPow;
    [Authored] bool enableSun;

    protected override void OnEnabled() => Set();

    protected override void OnUpdate()
    {
        if (updatePerFrame) Set();
    }

    /// <summary>
    /// Without updatePerFrame, later changes to the material or the fog reach the shaders only when
    /// this is called again.
    /// </summary>
    public void Set()
    {
        // Values read here overwrite the authored fields. Without a renderer or material, the
        // fields' present values are sent.
        if (getGradientFromThis && Object.TryGet<MeshRenderer>(out var shown) && shown.SharedMaterial is { } sky && sky)
        {
            skyCol = (Color)sky.GetValue(skyId);
            horizonCol = (Color)sky.GetValue(horizonId);
            groundCol = (Color)sky.GetValue(groundId);
            horizonPow = sky.GetValue(horizonPowId).X;
            enableSun = sky.GetValue(enableSunId).X > 0;
        }

        Shader.SetGlobal(skyId, (Vector4)skyCol);
        Shader.SetGlobal(horizonId, (Vector4)horizonCol);
        Shader.SetGlobal(groundId, (Vector4)groundCol);
        Shader.SetGlobal(horizonPowId, horizonPow);
        Shader.SetKeyword(SunKeyword, enableSun);

        // The first FogSettings found is used; without one, the sun is black and the scatter 1.
        // The scene is searched at each call, so per-frame updates repeat that cost.
        var (sun, scatter) = SceneObject.FindAll<FogSettings>() is [var fog, ..] ? (fog.SunColor, fog.ScatterDist) : (Color.Black, 1);
        Shader.SetGlobal(sunColorId, (Vector4)sun);
        Shader.SetGlobal(scatterId, scatter);
    }
}
