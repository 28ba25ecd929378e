using System.Runtime.InteropServices;

namespace Quillon.UI.Shading;

/// <summary>
/// Lies on a camera that stands where the light does and sees only what casts shadows; everything with a lit material receives them.
/// A map is small, and costs one extra drawing of the few things in it.
/// </summary>
public sealed class ShadowProjector : Component
{
    public enum ShadowQuality { Hard, Soft, SuperSoft }

    const string ReceiveKeyword = "SHADOWS_PROJECTED", DistanceFadeKeyword = "_DISTANCE_FADE";
    static readonly int intensityId = Shader.Property("_ShadowIntensity"), mapId = Shader.Property("_ShadowMap"),
        lightId = Shader.Property("_LightViewProj"), radiusId = Shader.Property("_Radius");

    [Authored] int projectionLayerMask = -1;
    [Authored] int width = 64, height = 64;
    [Authored] float intensity = 1;
    /// <summary>Shadows of what is far from the light are weaker.</summary>
    [Authored] bool distanceFade = true;
    [Authored] ShadowQuality shadowQuality = ShadowQuality.Soft;
    [Authored] float blurRadius = 1.5f;

    Camera? projectionCam;
    RenderTexture? shadowTex, blurTex;
    Material? blurMat;

    protected override void OnEnabled()
    {
        projectionCam = Object.Get<Camera>();
        if (!projectionCam)
        {
            Vantor.Log.Warning($"{this} has no camera to cast shadows with.");
            return;
        }
        shadowTex = new(width, height);
        if (shadowQuality != ShadowQuality.Hard) (blurTex, blurMat) = (new(width, height, depth: false), new(Assets.Load<Shader>("blur")));
        (projectionCam.Target, projectionCam.ClearColor) = (shadowTex, default(Color));
        projectionCam.LayerMask = projectionLayerMask;
        projectionCam.Replacement = Assets.Load<Shader>("shadow_caster");
        // Drawn before all other cameras, which use its result.
        projectionCam.Order = int.MinValue;
        projectionCam.BeforeDrawing += OnBeforeDrawing;
        projectionCam.AfterDrawing += OnAfterDrawing;
        projectionCam.Enabled = true;
    }

    protected override void OnDisabled()
    {
        Shader.SetKeyword(ReceiveKeyword, false);
        if (projectionCam)
        {
            projectionCam.BeforeDrawing -= OnBeforeDrawing;
            projectionCam.AfterDrawing -= OnAfterDrawing;
            (projectionCam.Enabled, projectionCam.Target) = (false, null);
        }
        if (shadowTex) shadowTex.Destroy();
        if (blurTex) blurTex.Destroy();
        (shadowTex, blurTex) = (null, null);
    }

    // Nothing receives while the map is drawn: it would read what it writes.
    void OnBeforeDrawing(Camera camera)
    {
        Shader.SetKeyword(ReceiveKeyword, false);
        Shader.SetKeyword(DistanceFadeKeyword, distanceFade);
    }

    void OnAfterDrawing(Camera camera)
    {
        for (var pass = 0; pass < (int)shadowQuality; pass++)
        {
            blurMat!.Properties.Set(radiusId, blurRadius);
            Drawing.Blit(shadowTex!, blurTex, blurMat);
            blurMat.Properties.Set(radiusId, blurRadius * 2);
            Drawing.Blit(blurTex!, shadowTex, blurMat);
        }
        var toMap = camera.ViewProjection;
        Shader.SetGlobal(lightId, MemoryMarshal.Cast<Matrix4x4, Vector4>(new ReadOnlySpan<Matrix4x4>(in toMap)));
        Shader.SetGlobal(intensityId, intensity);
        Shader.SetGlobal(mapId, shadowTex);
        Shader.SetKeyword(ReceiveKeyword, true);
    }
}
