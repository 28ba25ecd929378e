namespace Quillon.UI.Scenery;

/// <summary>Adds rays of light to the bright parts of a camera's picture. They are calculated from a small copy of the picture.</summary>
public sealed class GodRaysImageEffect : Component
{
    const int LastBlur = 4, Combine = 5;
    static readonly int passId = Shader.Property("_Pass"), thresholdId = Shader.Property("_Threshold"), colorId = Shader.Property("_Color"),
        intensityId = Shader.Property("_Intensity");

    [Authored] Shader effectShader = null!;
    [Authored] float resolutionScale = 0.5f;
    [Authored] float intensity = 0.01f;
    [Authored] float threshold = 0.5f;
    [Authored] Color tint = Color.White;

    Material? mat;
    Camera? camera;
    RenderTexture? a, b;

    protected override void OnStarted()
    {
        mat = new(effectShader);
        var x = Math.Max(1, (int)(resolutionScale * Display.Width));
        var y = Math.Max(1, (int)(resolutionScale * Display.Height));
        a = new(x, y, depth: false);
        b = new(x, y, depth: false);
        camera = Object.Get<Camera>();
        if (camera) camera.AfterDrawing += Draw;
    }

    protected override void OnDestroyed()
    {
        if (camera) camera.AfterDrawing -= Draw;
        if (a) a.Destroy();
        if (b) b.Destroy();
    }

    void Draw(Camera seen)
    {
        if (!IsActiveAndEnabled) return;

        mat!.Properties.Set(thresholdId, threshold);
        mat.Properties.Set(colorId, (Vector4)tint);
        SetPass(0, BlendMode.Opaque);
        if (seen.Target) Drawing.Blit(seen.Target, a, mat);
        else Drawing.CopyScreen(a!, mat);

        var from = a!;
        var to = b!;
        for (var pass = 1; pass <= LastBlur; pass++)
        {
            mat.Properties.Set(intensityId, intensity * pass);
            SetPass(pass, BlendMode.Opaque);
            Drawing.Blit(from, to, mat);
            (from, to) = (to, from);
        }

        SetPass(Combine, BlendMode.Additive);
        Drawing.Blit(from, seen.Target, mat);
    }

    void SetPass(int pass, BlendMode blend)
    {
        mat!.Properties.Set(passId, pass);
        mat.Blend = blend;
    }
}
