namespace Quillon.UI.Scenery;

public enum RenderToTextureCaptureMode { SingleFrame, EveryFrame, Periodic }

/// <summary>Shows on other things what a camera sees: a mirror, a screen, or a picture that is taken once.</summary>
public sealed class RenderToTexture : Component
{
    [Authored] RenderToTextureCaptureMode captureType = RenderToTextureCaptureMode.SingleFrame;
    /// <summary>In seconds.</summary>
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
        // Has a depth buffer by default, since farther objects mustn't cover nearer ones.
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
