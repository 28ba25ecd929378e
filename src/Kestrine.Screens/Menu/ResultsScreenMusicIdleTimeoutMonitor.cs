/*
 * Fires the idle trigger on the event bus when no input has come for the length of the timeout,
 * and the resume trigger at the next input. The owner calls StartMonitoring, then Update
 * regularly, and finally StopMonitoring, which also resumes suspended music.
 */
using Kestrine.Game.Sound;

namespace Kestrine.Screens.Menu;

/// <summary>
/// Stops the music after a while without input, since the player may be away. It resumes with the next input, or when the player returns to
/// the window.
/// </summary>
public sealed class ResultsScreenMusicIdleTimeoutMonitor
{
    enum eAudioLegalPlaybackState { AudioPlaying, AudioSuspended }

    const double PLAYBACK_TIMEOUT_SECONDS_FALLBACK = 60;

    [Inject] readonly GameConfig gameConfig = null!;
    [Inject] readonly EventBus eventBus = null!;

    eAudioLegalPlaybackState playbackState;
    double timeOfPlayingStart;
    bool monitoring;

    /// <summary>
    /// A configured value of zero or less selects the 60 seconds above.
    /// </summary>
    double Timeout => gameConfig.Audio.PlayerTimeoutSeconds > 0 ? gameConfig.Audio.PlayerTimeoutSeconds : PLAYBACK_TIMEOUT_SECONDS_FALLBACK;

    public void StartMonitoring()
    {
        SetPlaybackState(eAudioLegalPlaybackState.AudioPlaying);
        monitoring = true;
    }

    public void StopMonitoring()
    {
        SetPlaybackState(eAudioLegalPlaybackState.AudioPlaying);
        monitoring = false;
    }

    public void Update()
    {
        if (!monitoring) return;
        if (!Input.IsIdle) SetPlaybackState(eAudioLegalPlaybackState.AudioPlaying);
        else if (Time.Unscaled - timeOfPlayingStart >= Timeout) SetPlaybackState(eAudioLegalPlaybackState.AudioSuspended);
    }

    void SetPlaybackState(eAudioLegalPlaybackState state)
    {
        var isIdle = state == eAudioLegalPlaybackState.AudioSuspended;
        // Update may ask for the same state again and again, but a trigger is fired only on a
        // change.
        if (state != playbackState)
            eventBus.Fire(new PostAudioTrigger(isIdle ? gameConfig.Audio.PlayerActivityIdle : gameConfig.Audio.PlayerActivityResume));
        playbackState = state;
        // Restarts the countdown even if the state stays the same: with a timeout of 60, input at
        // second 100 moves the suspension to second 160.
        if (!isIdle) timeOfPlayingStart = Time.Unscaled;
    }
}
