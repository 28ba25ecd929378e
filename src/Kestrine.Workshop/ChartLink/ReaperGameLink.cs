/*
 * Gives static access to the link's state and to the developer settings for note sounds, and adds
 * console menu entries for them. The static properties reach the settings through Instance, which
 * is set on injection and cleared on destruction, so callers need no reference of their own. The
 * menu's callbacks use the same properties, and "Play from the top" sends the signals that the
 * workstation's instructions also cause.
 */
using Quillon.UI.Console;

namespace Kestrine.Workshop.ChartLink;

/// <summary>
/// Lets code that can't have dependencies injected, mainly the console, read the state of the connection, and change the settings for the
/// sounds of notes.
/// </summary>
public sealed class ReaperGameLink : IDiDestroyedHandler
{
    /// <summary>
    /// The same paths add and remove the entries. A new entry needs its path in the list in
    /// OnDiDestroyed too, or it stays in the console.
    /// </summary>
    const string MenuPath = "Chart/", FromTheTop = MenuPath + "Play from the top", HitSounds = MenuPath + "Hit sounds",
        HoldEndSounds = MenuPath + "Sounds of holds' ends", Delayed = MenuPath + "Late sounds", Delay = MenuPath + "Seconds late";

    /// <summary>
    /// The choices in the console, in seconds: 0.05 makes a sound 50 milliseconds late.
    /// </summary>
    static readonly float[] delays = [0, 0.01f, 0.02f, 0.05f, 0.1f, 0.2f];

    [Inject] readonly DeviceSettings deviceSettings = null!;
    [Inject] readonly ReaperConnectionStateChangedSignal connectionStateChanged = null!;
    [Inject] readonly ReaperPlaySignal play = null!;
    [Inject] readonly ReaperScrubSignal scrub = null!;

    public static ReaperGameLink? Instance { get; private set; }
    public static bool HasInstance => Instance != null;
    static DeveloperSettings? Settings => Instance?.deviceSettings.Developer;

    /// <summary>
    /// Starts as NotConnected, the first member of the enum, and then follows the signal.
    /// </summary>
    public ReaperServiceState.StateType ReaperState { get; private set; }

    // While there is no instance, these settings are off, and can't be changed.
    public static bool InteractionSounds
    {
        get => Settings?.DebugSettings_BeatmapperInteractionSounds.Value ?? false;
        // An assignment through "?." is skipped when Settings is null, so setting a value without
        // an instance does nothing and doesn't throw. The other setters work in the same way.
        set => Settings?.DebugSettings_BeatmapperInteractionSounds.Value = value;
    }

    /// <summary>Whether <see cref="InteractionSoundDelay"/> is applied.</summary>
    public static bool VantorAudioInteractionSound
    {
        get => Settings?.DebugSettings_BeatmapVantorAudioInteractionSound.Value ?? false;
        set => Settings?.DebugSettings_BeatmapVantorAudioInteractionSound.Value = value;
    }

    public static bool HoldEndInteractionSound
    {
        get => Settings?.DebugSettings_BeatmapHoldEndInteractionSound.Value ?? false;
        set => Settings?.DebugSettings_BeatmapHoldEndInteractionSound.Value = value;
    }

    public static float InteractionSoundDelay
    {
        get => Settings?.DebugSettings_BeatmapInteractionSoundDelay.Value ?? 0;
        set => Settings?.DebugSettings_BeatmapInteractionSoundDelay.Value = value;
    }

    [Inject]
    void OnInject()
    {
        // Has to come first: the setter of InteractionSounds below finds the settings through
        // Instance, and would do nothing without it.
        Instance = this;
        connectionStateChanged.Add(OnStateChanged);
        // The sounds of notes are on until the chart's author switches them off.
        if (!deviceSettings.Developer.DebugSettings_BeatmapperInteractionSounds.HasSavedValue) InteractionSounds = true;
        ZephConsole.AddMenu(FromTheTop, Play);
        // The first callback flips the setting, the second reads it for display. Neither captures
        // this object, so both follow whichever instance is current.
        ZephConsole.AddToggle(HitSounds, static () => InteractionSounds = !InteractionSounds, static () => InteractionSounds);
        ZephConsole.AddToggle(
            HoldEndSounds, static () => HoldEndInteractionSound = !HoldEndInteractionSound, static () => HoldEndInteractionSound);
        ZephConsole.AddToggle(
            Delayed, static () => VantorAudioInteractionSound = !VantorAudioInteractionSound, static () => VantorAudioInteractionSound);
        ZephConsole.AddArray(Delay, delays, static seconds => InteractionSoundDelay = seconds, static () => InteractionSoundDelay);
    }

    void OnStateChanged(ReaperConnectionState connection) => ReaperState = connection.State;

    /// <summary>Plays the song and its chart from the start.</summary>
    public void Play()
    {
        // ReaperGameController answers the scrub by jumping to 0, and the play by clearing the
        // external pause, jumping to 0 again and resuming. No connection is needed for this.
        scrub.Dispatch(0);
        play.Dispatch(0);
    }

    public void OnDiDestroyed()
    {
        connectionStateChanged.Remove(OnStateChanged);
        foreach (var path in (string[])[FromTheTop, HitSounds, HoldEndSounds, Delayed, Delay]) ZephConsole.RemoveMenu(path);
        // A newer link may already have replaced this one, and must stay in place.
        if (Instance == this) Instance = null;
    }
}
