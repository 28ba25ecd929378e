using System.Runtime.InteropServices;

namespace Quillon.UI.Shading;

/// <summary>
/// Draws a shadow map with its object's camera, which is placed like the light and sees only objects that cast shadows. The shadows fall on
/// everything with a lit material. The map is small, and few objects are drawn into it.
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
    /// <summary>Whether an object's shadow is weaker the further the object is from the light.</summary>
    [Authored] bool distanceFade = true;
    /// <summary>Whether shadows fade out at the edge of the shadow map.</summary>
    [Authored] bool filterShadowBorders = true;
    [Authored] ShadowQuality shadowQuality = ShadowQuality.Soft;
    [Authored] bool antiAliasing = false;
    /// <summary>
    /// If several objects are behind one another: whether the one nearest to the light casts the shadow, and not the one drawn last.
    /// </summary>
    [Authored] bool depthBuffer = false;
    [Authored] LightType lightType = LightType.Directional;
    /// <summary>The shadows' colour. If transparent, shadows have the colour of each material's dark side.</summary>
    [Authored] Color shadowColor = default;
    /// <summary>Whether the projector is turned off if nothing in the scene casts shadows, or nothing receives them.</summary>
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
            Enabled = false;
            projectionCam.Enabled = false;
            return;
        }

        shadowTex = new(width, height, depthBuffer, antiAliasing ? SmoothSamples : 0, isFine: true) { Name = "Shadow Map" };
        projectionCam.Orthographic = lightType == LightType.Directional;
        // The visible area is always square: a wider or higher map only makes shadows finer.
        projectionCam.Aspect = 1;
        projectionCam.Target = shadowTex;
        projectionCam.ClearColor = default(Color);
        projectionCam.LayerMask = projectionLayerMask;
        projectionCam.Replacement =
            FindShader(shadowReplacementShaderPath, $"Please include {shadowReplacementShaderPath} in your project");

        // This camera draws before all others, which use its result.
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

    // Shadows are turned off while the shadow map is drawn, since it can't be read and written at the same time.
    void OnBeforeDrawing(Camera camera)
    {
        Shader.SetKeyword(ReceiveKeyword, false);
        Shader.SetKeyword(DistanceFadeKeyword, distanceFade);
    }

    /// <summary>Blurs the shadow map. The texture and material for this are only created when they are first needed.</summary>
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
        // For shaders that depend on the distance to the light.
        Shader.SetGlobal(positionId, new Vector4(Object.Position, 0));
        Shader.SetGlobal(intensityId, intensity);
        Shader.SetGlobal(colorId, (Vector4)shadowColor);
        Shader.SetKeyword(BorderFilterKeyword, filterShadowBorders);
        Shader.SetGlobal(mapId, shadowTex);
        Shader.SetKeyword(ReceiveKeyword, true);
    }
}
