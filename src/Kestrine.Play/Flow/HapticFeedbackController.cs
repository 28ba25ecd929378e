using static Kestrine.Play.Flow.HapticFeedback;

namespace Kestrine.Play.Flow;

/// <summary>Vibrates when notes are hit well: with one light pulse for all hits at the same moment, and a heavy one for a star.</summary>
public sealed class HapticFeedbackController : iPlayerPrefChangedListener<bool>, IDiDestroyedHandler
{
    const double ShortestPause = 0.03;

    readonly DeviceSettings deviceSettings;
    readonly HapticFeedback hapticFeedback;
    bool hapticsEnabled;
    double lastHapticTime = double.NegativeInfinity;

    public HapticFeedbackController(DeviceSettings deviceSettings, HapticFeedback hapticFeedback, IDiDestroyer destroyer)
    {
        this.deviceSettings = deviceSettings;
        this.hapticFeedback = hapticFeedback;
        destroyer.AddDestroyable(this);
        deviceSettings.HapticFeedback.AddListener(this, fireImmediately: true);
    }

    public void OnDiDestroyed() => deviceSettings.HapticFeedback.RemoveListener(this);

    public void PlayerPrefChanged(PlayerPrefKeyItem<bool> item) => hapticsEnabled = item.Value;

    /// <summary>
    /// Gives a heavy pulse for a star, and a light one for other good hits. Called for taps, swipes, and the beginnings of holds.
    /// </summary>
    public void InteractionHit(Interaction note, ScoreType scoreType)
    {
        if (note is TapInteraction { CollectableType: CollectableType.CheckPointStar }) DoSingleHaptic(SingleHapticType.HEAVY);
        else if (scoreType is ScoreType.A or ScoreType.APLUS) HapticBeatHit();
    }

    /// <summary>
    /// Gives a light pulse, unless the last pulse was only a moment ago. Called for good hits, and for beats during a hold.
    /// </summary>
    public void HapticBeatHit()
    {
        if (Time.Now - ShortestPause > lastHapticTime) DoSingleHaptic(SingleHapticType.LIGHT);
    }

    // The better a finger follows a ribbon, the stronger the pulses.
    public void SwitchHoldInteractionUpdate(ScoreType scoreType) => Grade(scoreType);
    public void SwitchHoldFlickInteractionUpdate(ScoreType scoreType) => Grade(scoreType);

    void Grade(ScoreType scoreType)
    {
        if (scoreType == ScoreType.APLUS) DoSingleHaptic(SingleHapticType.HEAVY);
        else if (scoreType == ScoreType.A) DoSingleHaptic(SingleHapticType.MEDIUM);
        else if (scoreType == ScoreType.B) DoSingleHaptic(SingleHapticType.LIGHT);
    }

    void DoSingleHaptic(SingleHapticType type)
    {
        if (!hapticsEnabled) return;
        lastHapticTime = Time.Now;
        hapticFeedback.DoSingleHaptic(type);
    }
}
