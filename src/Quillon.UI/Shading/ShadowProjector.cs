using System.Runtime.InteropServices;

namespace Quillon.UI.Shading;

/// <summary>
/// Lies on a camera that stands where the light does and sees only what casts shadows; everything with a lit material receives them.
/// A map is small, and costs one extra drawing of the few things in it.
/// </summary>
public sealed class ShadowProjector : Component
{
    public enum ShadowQuality { Hard, Soft, SuperSoft }
    /// <summary>Whether the light's rays are parallel, like the sun's (Directional), or spread, like a lamp's.</summary>
    public enum LightType { Spot, Directional, Point, Area }

    const string ReceiveKeyword = "SHADOWS_PROJECTED", DistanceFadeKeyword = "_DISTANCE_FADE", BorderFilterKeyword = "_BORDER_FILTER";
    const int SmoothSamples = 4;
    static readonly int intensityId = Shader.Property("_ShadowIntensity"), mapId = Shader.Property("_ShadowMap"),
        lightId = Shader.Property("_LightViewProj"), radiusId = Shader.Property("_Radius"),
        colorId = Shader.Property("_ProjectedShadowColor"), positionId = Shader.Property("_ProjectorPosition"),
        receivesId = Shader.Property("_ShadowsProjected");

    [Authored] int projectionLayerMask = -1;
    [Authored] int width = 64, height = 64;
    [Authored] float intensity = 1;
    /// <summary>Shadows of what is far from the light are weaker.</summary>
    [Authored] bool distanceFade = true;
    /// <summary>Whether shadows that are cut off by the map's edge end softly.</summary>
    [Authored] bool filterShadowBorders = true;
    [Authored] ShadowQuality shadowQuality = ShadowQuality.Soft;
    [Authored] bool antiAliasing = false;
    /// <summary>Lets the nearest of several things behind one another cast the shadow, instead of the one drawn last.</summary>
    [Authored] bool depthBuffer = false;
    [Authored] LightType lightType = LightType.Directional;
    /// <summary>The shadows' colour. If transparent, shadows have the colour of each material's dark side.</summary>
    [Authored] Color shadowColor = default;
    /// <summary>Switches the projector off in a scene in which nothing casts or nothing receives shadows.</summary>
    [Authored] bool onlyWhereNeeded = false;
    [Authored] float blurRadius = 1.5f;
    [Authored] string blurShaderPath = "blur", shadowReplacementShaderPath = "shadow_caster";

    Camera? projectionCam;
    RenderTexture? shadowTex, blurTex;
    Material? blurMat;

    public ShadowQuality Quality { get => shadowQuality; set => shadowQuality = value; }

    protected override void OnEnabled()
    {
        projectionCam = Object.Get<Camera>();
        if (!projectionCam)
        {
            EngineLog.Warning($"Could not find projection camera: {this}");
            return;
        }
        if (onlyWhereNeeded && !HasProjectorsAndReceivers())
        {
            projectionCam.Enabled = Enabled = false;
            return;
        }

        shadowTex = new(width, height, depthBuffer, antiAliasing ? SmoothSamples : 0, isFine: true) { Name = "Shadow Map" };
        projectionCam.Orthographic = lightType == LightType.Directional;
        // Always square: a wider or higher map only makes shadows finer, and doesn't cover a larger area.
        projectionCam.Aspect = 1;
        projectionCam.Target = shadowTex;
        projectionCam.ClearColor = default(Color);
        projectionCam.LayerMask = projectionLayerMask;
        projectionCam.Replacement =
            FindShader(shadowReplacementShaderPath, $"Please include {shadowReplacementShaderPath} in your project");

        // Drawn before all other cameras, which use its result.
        projectionCam.Order = int.MinValue;
        projectionCam.BeforeDrawing += OnBeforeDrawing;
        projectionCam.AfterDrawing += OnAfterDrawing;
        projectionCam.Enabled = true;
    }

    static Shader? FindShader(string path, string complaint)
    {
        if (Assets.Has<Shader>(path)) return Assets.Load<Shader>(path);
        EngineLog.Warning(complaint);
        return null;
    }

    public bool HasProjectorsAndReceivers()
    {
        bool casts = false, receives = false;
        foreach (var renderer in SceneObject.FindAll<Renderer>())
        {
            casts |= (projectionLayerMask >> renderer.Object.Layer & 1) != 0;
            receives |= renderer.SharedMaterial is { } material && material && material.Shader is { } shader && shader
                && shader.Has("_ShadowMap") && (!material.Properties.Has(receivesId) || material.GetValue(receivesId).X > 0);
            if (casts && receives) return true;
        }
        return false;
    }

    protected override void OnDisabled()
    {
        Shader.SetKeyword(ReceiveKeyword, false);
        if (projectionCam)
        {
            projectionCam.BeforeDrawing -= OnBeforeDrawing;
            projectionCam.AfterDrawing -= OnAfterDrawing;
            projectionCam.Enabled = false;
            projectionCam.Target = null;
        }
        if (shadowTex) shadowTex.Destroy();
        if (blurTex) blurTex.Destroy();
        shadowTex = null;
        blurTex = null;
        blurMat = null;
    }

    // Switches shadows off while the map is drawn, since it can't be read and written at once.
    void OnBeforeDrawing(Camera camera)
    {
        Shader.SetKeyword(ReceiveKeyword, false);
        Shader.SetKeyword(DistanceFadeKeyword, distanceFade);
    }

    /// <summary>Blurs the map. Its texture and material are created on demand, since hard shadows don't need them.</summary>
    void Blur()
    {
        if (!blurTex) blurTex = new(width, height, depth: false, isFine: true) { Name = "Blurred Shadow Map" };
        if (!blurMat) blurMat = new(FindShader(blurShaderPath, "Could not find shader: " + blurShaderPath));
        // Without the blur shader, shadows stay hard.
        if (!blurMat.Shader) return;
        blurMat.Properties.Set(radiusId, blurRadius);
        Drawing.Blit(shadowTex!, blurTex, blurMat);
        blurMat.Properties.Set(radiusId, blurRadius * 2);
        Drawing.Blit(blurTex, shadowTex, blurMat);
    }

    void OnAfterDrawing(Camera camera)
    {
        for (var pass = 0; pass < (int)shadowQuality; pass++) Blur();
        var toMap = camera.ViewProjection;
        Shader.SetGlobal(lightId, MemoryMarshal.Cast<Matrix4x4, Vector4>(new ReadOnlySpan<Matrix4x4>(in toMap)));
        // For shaders that want to know how far the light is.
        Shader.SetGlobal(positionId, new Vector4(Object.Position, 0));
        Shader.SetGlobal(intensityId, intensity);
        Shader.SetGlobal(colorId, (Vector4)shadowColor);
        Shader.SetKeyword(BorderFilterKeyword, filterShadowBorders);
        Shader.SetGlobal(mapId, shadowTex);
        Shader.SetKeyword(ReceiveKeyword, true);
    }
}
