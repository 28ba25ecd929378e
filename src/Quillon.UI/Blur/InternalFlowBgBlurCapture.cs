namespace Quillon.UI.Blur;

/// <summary>
/// Captures a small picture of the screen, blurs it, and shows it in the raw image on the same object. The picture stays in the graphics
/// card's memory.
/// </summary>
public class InternalFlowBgBlurCapture : Component
{
    /// <summary>
    /// Each pass of the blur reaches further than the previous one, by this fraction of the radius, so that their patterns don't add up.
    /// </summary>
    const float Widening = 2f / 3;

    FlowBgBlurSettings settings = null!;
    RawImage image = null!;
    RenderTexture? screenGrab;
    Material? blurMaterial;

    public virtual void Init(FlowBgBlurSettings settings)
    {
        this.settings = settings;
        image = Get<RawImage>()!;
        // Uses the object's event, which is raised even if the object was never active.
        Object.Destroyed += _ => DestroyScreenGrab();
    }

    public virtual void ShowBlur(Camera? camera)
    {
        CaptureBackground(camera);
        Object.Active = true;
    }

    public virtual void HideBlur() => Object.Active = false;

    /// <summary>Captures and blurs a camera's view, or the last drawn frame if no camera is given.</summary>
    public virtual void CaptureBackground(Camera? camera)
    {
        var into = FitToScreen();
        var screen = camera ? Photograph(camera, into) : Drawing.CaptureScreen();
        Drawing.Blit(screen, into);
        screen.Destroy();
        image.Texture = BlurImage(into);
    }

    /// <summary>Returns the texture for the blurred picture, which is only created again if the window's size has changed.</summary>
    RenderTexture FitToScreen()
    {
        var divisor = Math.Max(1, settings.DivideResolutionBy);
        var width = Math.Max(1, Display.Width / divisor);
        var height = Math.Max(1, Display.Height / divisor);
        if (screenGrab && screenGrab.Width == width && screenGrab.Height == height) return screenGrab;
        DestroyScreenGrab();
        return screenGrab = new(width, height, depth: false);
    }

    static RenderTexture Photograph(Camera view, RenderTexture size)
    {
        var picture = new RenderTexture(size.Width, size.Height);
        var target = view.Target;
        view.Target = picture;
        view.Render();
        view.Target = target;
        return picture;
    }

    /// <summary>Blurs the picture in place. Null if the shader from the settings doesn't exist.</summary>
    protected virtual RenderTexture? BlurImage(RenderTexture picture)
    {
        if (settings.FindShader() is not { } shader || !shader) return null;
        if (!blurMaterial || blurMaterial.Shader != shader) blurMaterial = new(shader);
        var other = new RenderTexture(picture.Width, picture.Height, depth: false);
        var radius = Shader.Property(settings.RadiusParameter);
        for (var pass = 0; pass < settings.BlurPasses; pass++)
        {
            blurMaterial.Properties.Set(radius, settings.BlurRadius * (1 + pass * Widening));
            Drawing.Blit(picture, other, blurMaterial);
            Drawing.Blit(other, picture, blurMaterial);
        }
        other.Destroy();
        return picture;
    }

    void DestroyScreenGrab()
    {
        if (screenGrab) screenGrab.Destroy();
    }
}
