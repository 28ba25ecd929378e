namespace Kestrine.Game.Play.Haptics;

/// <summary>Lets good hits be felt: one pulse for all that happens at once, a long one for a star.</summary>
public sealed class HapticFeedbackController : iPlayerPrefChangedListener<bool>, IDiDestroyedHandler
{
    const double ShortestPause = 0.03;

    readonly DeviceSettings deviceSettings;
    readonly IVibrator? vibrator;
    bool hapticsEnabled;
    double lastHapticTime = double.NegativeInfinity;

    public HapticFeedbackController(DeviceSettings deviceSettings, IDiDestroyer destroyer, [Inject(Optional = true)] IVibrator? vibrator)
    {
        (this.deviceSettings, this.vibrator) = (deviceSettings, vibrator);
        destroyer.AddDestroyable(this);
        deviceSettings.HapticFeedback.AddListener(this, fireImmediately: true);
    }

    public void OnDiDestroyed()
    {
        deviceSettings.HapticFeedback.RemoveListener(this);
        vibrator?.Stop();
    }

    public void PlayerPrefChanged(PlayerPrefKeyItem<bool> item) => hapticsEnabled = item.Value;

    /// <summary>Taps, swipes, and the beginnings of holds.</summary>
    public void InteractionHit(Interaction note, ScoreType scoreType)
    {
        if (note is TapInteraction { CollectableType: CollectableType.CheckPointStar }) Pulse(48, 160);
        else if (scoreType is ScoreType.A or ScoreType.APLUS) HapticBeatHit();
    }

    /// <summary>A moment of a hold that is well held.</summary>
    public void HapticBeatHit()
    {
        if (Time.Now - ShortestPause > lastHapticTime) Pulse(16, 80);
    }

    void Pulse(int milliseconds, int amplitude)
    {
        if (!hapticsEnabled) return;
        lastHapticTime = Time.Now;
        vibrator?.CreateOneShot(milliseconds, amplitude);
    }
}
