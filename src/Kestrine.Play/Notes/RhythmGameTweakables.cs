/*
 * Keeps a set of state bits for each part of the play in the player preferences, and tells
 * listeners when they change. The setters only write a preference. The notification comes back
 * through PlayerPrefChanged, and FireChangeListeners passes it on unless SelectPreset is holding
 * it back. Listeners receive the whole object and query the states they need. The subscriptions
 * last from the constructor until OnDiDestroyed.
 */
namespace Kestrine.Play.Notes;

public interface IRhythmGameTweakablesChangeListener
{
    /// <summary>
    /// Doesn't say which part has changed, so an implementer has to query each state that it
    /// depends on.
    /// </summary>
    void RhythmGameTweakablesChanged(RhythmGameTweakables tweakables);
}

/// <summary>Parts of the play that can be hidden or stopped, on slow devices or for chart authors.</summary>
public sealed class RhythmGameTweakables : iPlayerPrefChangedListener<TweakState>, IDiDestroyedHandler
{
    public enum Tweakable { WhizzBangs, HUD, Track, AccuracyFeedback, TrackEqualizer, WhizzBangEqualizer, InteractionVisuals, VFX }

    public enum TweakablesPreset { AllActive, Beatmapping, BeatmappingNoWhizzbangs }

    /// <summary>
    /// Both presets for chart authors switch off the visuals and the processing of these parts.
    /// Other parts, such as Track, keep their state, since these presets reset nothing first.
    /// </summary>
    static readonly Tweakable[] hiddenForBeatmapping =
        [Tweakable.AccuracyFeedback, Tweakable.TrackEqualizer, Tweakable.WhizzBangEqualizer, Tweakable.HUD, Tweakable.VFX];

    readonly DeviceSettings deviceSettings;
    /// <summary>
    /// The capacity suffices for all notes of a song and for their visuals. A list that grows in the middle of a song would allocate
    /// memory.
    /// </summary>
    readonly ListenerList<IRhythmGameTweakablesChangeListener> tweakablesChangedListeners = new(2048);
    /// <summary>
    /// A part without an entry counts as not active and not enabled, and setting it does nothing.
    /// After OnDiDestroyed this applies to all parts.
    /// </summary>
    readonly Dictionary<Tweakable, PlayerPrefKeyItem<TweakState>> tweakablePrefsByTweakable;
    /// <summary>
    /// False only while SelectPreset changes the settings.
    /// </summary>
    bool shouldFireChangeListeners = true;

    public RhythmGameTweakables(DeviceSettings deviceSettings, IDiDestroyer destroyer)
    {
        this.deviceSettings = deviceSettings;
        tweakablePrefsByTweakable = new()
        {
            [Tweakable.WhizzBangs] = deviceSettings.Developer.Tweakable_WhizzBangs,
            [Tweakable.HUD] = deviceSettings.Developer.Tweakable_HUD,
            [Tweakable.Track] = deviceSettings.Developer.Tweakable_Track,
            [Tweakable.AccuracyFeedback] = deviceSettings.Developer.Tweakable_AccuracyFeedback,
            [Tweakable.TrackEqualizer] = deviceSettings.Developer.Tweakable_TrackEqualizer,
            [Tweakable.WhizzBangEqualizer] = deviceSettings.Developer.Tweakable_WhizzBangsEqualizer,
            [Tweakable.InteractionVisuals] = deviceSettings.Developer.Tweakable_InteractionVisuals,
            [Tweakable.VFX] = deviceSettings.Developer.Tweakable_VFX,
        };

        // Leads to the call of OnDiDestroyed, which undoes the subscriptions made below.
        destroyer.AddDestroyable(this);
        // The VFX setting is read whenever effects are shown, so it needs no listener.
        foreach ((var tweakable, var setting) in tweakablePrefsByTweakable)
            if (tweakable != Tweakable.VFX) setting.AddListener(this, fireImmediately: false);
    }

    public void OnDiDestroyed()
    {
        // Has to run before the dictionary is cleared, since the settings are reached through it.
        foreach (var setting in tweakablePrefsByTweakable.Values) setting.RemoveListener(this);
        tweakablePrefsByTweakable.Clear();
        tweakablesChangedListeners.Clear();
    }

    public void AddListener(IRhythmGameTweakablesChangeListener? listener, bool notifyImmediately)
    {
        tweakablesChangedListeners.Add(listener);
        // Gives a new listener the current state at once, so it needn't wait for the first change.
        if (notifyImmediately) listener?.RhythmGameTweakablesChanged(this);
    }

    public void RemoveListener(IRhythmGameTweakablesChangeListener? listener) => tweakablesChangedListeners.Remove(listener);

    public void PlayerPrefChanged(PlayerPrefKeyItem<TweakState> item) => FireChangeListeners();

    public PlayerPrefKeyItem<TweakState>? GetTweakablePlayerPrefKeyItem(Tweakable tweakable) =>
        tweakablePrefsByTweakable.GetValueOrDefault(tweakable);

    public bool IsTweakableFullyActive(Tweakable tweakable) => GetTweakablePlayerPrefKeyItem(tweakable)?.Value == TweakState.FULLY_ACTIVE;
    /// <summary>
    /// Visuals and processing have separate bits, so a part can be hidden while its processing
    /// continues, or the reverse.
    /// </summary>
    public bool IsTweakableVisualsEnabled(Tweakable tweakable) => IsClear(tweakable, TweakState.VISUALS_DISABLED);
    public bool IsTweakableProcessingEnabled(Tweakable tweakable) => IsClear(tweakable, TweakState.PROCESSING_DISABLED);

    /// <summary>
    /// Clearing the complement leaves the value &amp; FULLY_ACTIVE, which removes all other bits in
    /// one write.
    /// </summary>
    public void SetTweakableFullyActive(Tweakable tweakable) => Set(tweakable, ~TweakState.FULLY_ACTIVE, false);
    public void DisableTweakableVisuals(Tweakable tweakable) => Set(tweakable, TweakState.VISUALS_DISABLED, true);
    public void EnableTweakableVisuals(Tweakable tweakable) => Set(tweakable, TweakState.VISUALS_DISABLED, false);
    public void DisableTweakableProcessing(Tweakable tweakable) => Set(tweakable, TweakState.PROCESSING_DISABLED, true);
    public void EnableTweakableProcessing(Tweakable tweakable) => Set(tweakable, TweakState.PROCESSING_DISABLED, false);

    /// <summary>Applies a preset. The listeners are notified only once, after all changes.</summary>
    public void SelectPreset(TweakablesPreset preset)
    {
        // Without this check, an undefined number that was cast to the enum would fall into the
        // else branch and hide parts.
        if (!Enum.IsDefined(preset)) return;
        // The settings still call PlayerPrefChanged in the meantime, but FireChangeListeners
        // returns early. Otherwise Beatmapping could notify eight times: two writes for each of
        // the four listed parts that have a subscription.
        shouldFireChangeListeners = false;
        if (preset == TweakablesPreset.AllActive)
            foreach (var setting in deviceSettings.TweakablePlayerPrefs) setting.Reset();
        else
            foreach (var tweakable in hiddenForBeatmapping) Disable(tweakable);
        // Adds to the parts that the else branch has just disabled.
        if (preset == TweakablesPreset.BeatmappingNoWhizzbangs) Disable(Tweakable.WhizzBangs);
        shouldFireChangeListeners = true;
        // Runs even if no setting has changed, so listeners must cope with an unchanged state.
        FireChangeListeners();
    }

    void Disable(Tweakable tweakable)
    {
        DisableTweakableVisuals(tweakable);
        DisableTweakableProcessing(tweakable);
    }

    bool IsClear(Tweakable tweakable, TweakState bit) =>
        GetTweakablePlayerPrefKeyItem(tweakable) is { } setting && (setting.Value & bit) == 0;

    void Set(Tweakable tweakable, TweakState bits, bool on)
    {
        if (GetTweakablePlayerPrefKeyItem(tweakable) is not { } setting) return;
        // Only the given bits change: if both are set, EnableTweakableVisuals clears
        // VISUALS_DISABLED and leaves the processing disabled.
        setting.Value = on ? setting.Value | bits : setting.Value & ~bits;
        Logger.LogCh("Tweakables", "Tweakable", tweakable, setting.Value);
    }

    void FireChangeListeners()
    {
        if (!shouldFireChangeListeners) return;
        foreach (var listener in tweakablesChangedListeners) listener.RhythmGameTweakablesChanged(this);
    }
}
