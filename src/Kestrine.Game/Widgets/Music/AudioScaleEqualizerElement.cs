/*
 * Resizes scaleTarget whenever the music controller reports new frequency values. It listens from
 * its start and while enabled, provided that a target and a controller exist; otherwise it leaves
 * the scale alone. The isListeningForEQ flag lets the lifecycle methods call StartListening and
 * StopListening repeatedly without a double registration or removal.
 */
namespace Kestrine.Game.Widgets.Music;

/// <summary>Scales an object with the loudness of one frequency band of the music.</summary>
public sealed class AudioScaleEqualizerElement : Component, IMusicEQChangeListener
{
    [Inject(Optional = true)] readonly IMusicEQController? musicEQController = null;

    [Authored] SceneObject? scaleTarget = null;
    /// <summary>The frequency band, from 0 for the lowest to 1 for the highest.</summary>
    [Authored] float samplePosition = 0;
    [Authored] float minScale = 1;
    [Authored] float maxScale = 1.1f;
    [Authored] int numSamples = 32;

    bool started, isListeningForEQ;

    protected override void OnStarted()
    {
        AutoUiScreenCanvasLink.EnsureAttachedToTarget(this);
        started = true;
        StartListening();
    }

    protected override void OnEnabled() => StartListening();
    protected override void OnDisabled() => StopListening();
    protected override void OnDestroyed() => StopListening();

    void StartListening()
    {
        // OnEnabled may come before OnStarted, which then does the registration.
        if (!started || !scaleTarget || musicEQController == null || isListeningForEQ) return;
        isListeningForEQ = true;
        musicEQController.AddListener(numSamples, this);
    }

    void StopListening()
    {
        if (isListeningForEQ) musicEQController?.RemoveListener(numSamples, this);
        isListeningForEQ = false;
    }

    public void MusicEQChanged(EQBarData[] eqBarDataValues, float[] rawValues)
    {
        if (eqBarDataValues.Length == 0 || !scaleTarget) return;
        // Position 0.5 of 32 bands gives band 16. Position 1 gives 32, one past the end, so it is
        // limited to 31.
        var bar = Math.Clamp((int)MathF.Round(samplePosition * eqBarDataValues.Length), 0, eqBarDataValues.Length - 1);
        // With the default scales, a value of 0.5 gives 1.05; the clamp keeps louder values at
        // maxScale.
        scaleTarget.LocalScale = new(float.Lerp(minScale, maxScale, Math.Clamp(eqBarDataValues[bar].Value, 0, 1)));
    }
}
