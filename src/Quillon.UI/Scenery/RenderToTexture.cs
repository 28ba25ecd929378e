namespace Quillon.UI.Scenery;

public enum RenderToTextureCaptureMode { SingleFrame, EveryFrame, Periodic }

/// <summary>Shows a camera's picture on other objects: as a mirror, as a screen, or as a picture that is taken once.</summary>
public sealed class RenderToTexture : Component
{
    [Authored] RenderToTextureCaptureMode captureType = RenderToTextureCaptureMode.SingleFrame;
    /// <summary>The time between two pictures, in seconds.</summary>
    [Authored] float capturePeriod = 0.1f;
    [Authored] bool disableOnCapture = true;
    [Authored] int x = 256, y = 256;
    [Authored] Renderer[] receivers = [];

    RenderTexture? capturedTexture;
    Camera? cam;
    float timeSinceCapture;

    protected override void OnStarted()
    {
        cam = Object.GetInChildren<Camera>();
        if (!cam) return;
        // The texture has a depth buffer by default, which keeps farther objects from covering nearer ones.
        capturedTexture = new(x, y);
        cam.Enabled = false;
        cam.Target = capturedTexture;
        Capture();
        foreach (var receiver in receivers)
            if (receiver && receiver.SharedMaterial is { } shown && shown) shown.MainTexture = capturedTexture;
        if (disableOnCapture) Object.Active = false;
    }

    void Capture()
    {
        cam!.Render();
        timeSinceCapture = 0;
    }

    protected override void OnUpdate()
    {
        if (!cam || captureType == RenderToTextureCaptureMode.SingleFrame) return;
        if (captureType == RenderToTextureCaptureMode.EveryFrame || timeSinceCapture >= capturePeriod) Capture();
        timeSinceCapture += Time.Delta;
    }

    protected override void OnDestroyed()
    {
        if (capturedTexture) capturedTexture.Destroy();
    }
}
