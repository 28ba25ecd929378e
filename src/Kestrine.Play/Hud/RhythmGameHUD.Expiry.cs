using Kestrine.Game.Widgets.Countdowns;

namespace Kestrine.Play.Hud;

// A play for an event has to end before the event does. Only a pause can make it too late.
public sealed partial class RhythmGameHUD
{
    /// <summary>The last notes may come so much after the end.</summary>
    const double GraceSeconds = 7;

    [Inject] readonly GameSetup gameSetup = null!;
    [Inject(Optional = true)] readonly UserLiveOpsEvents? userLiveOpsEvents = null;
    [Inject(Optional = true)] readonly KestrineTime? kestrineTime = null;

    [Authored] TimeElement? timeLeftElm = null;

    LiveOpsEventSongExpiryInfo? songExpiryInfo;
    bool isOver;

    /// <summary>How much of the song is still to come.</summary>
    public Func<double> SongSecondsLeft { get; set; } = static () => 100 + GraceSeconds;
    public event Action OnExpired = static () => { };

    DateTime Now => kestrineTime?.Timestamp ?? default;
    DateTime? LatestResume => songExpiryInfo?.ExpiryTime.AddSeconds(GraceSeconds - SongSecondsLeft());

    /// <summary>The song can no longer end before its event does, even if it is resumed now.</summary>
    public bool HasGonePastExpiryTime => Now > LatestResume;

    void SetupExpiry()
    {
        songExpiryInfo = userLiveOpsEvents?.Find(gameSetup.AssociatedLiveOpsEvent)?.GetSongPlayExpiryInfo();
        if (timeLeftElm) timeLeftElm.Object.Active = false;
    }

    void BeginCountdown()
    {
        if (timeLeftElm && LatestResume is { } latest) timeLeftElm.InitialiseWithDebugOffset(latest);
    }

    void UpdateExpiry()
    {
        if (isOver || hudState != StateType.Paused || songExpiryInfo is not { } expiry) return;
        if (timeLeftElm) timeLeftElm.Object.Active = Now > expiry.StartShowingFromTime;
        resumeButton.Object.Active = !HasGonePastExpiryTime;
    }

    /// <summary>The event is over before the song has begun: all that is left is the way out.</summary>
    public void ForceShowAsExpired()
    {
        if (!timeLeftElm) return;
        OnExpired();
        centralHUDArea.Active = resumeButton.Object.Active = false;
        visualsRoot.Active = true;
        pauseAnimation.PlayFromStart();
        timeLeftElm.Object.Active = true;
        timeLeftElm.InitialiseWithDebugOffset(Now.AddSeconds(-1));
        isOver = true;
        // Until now the song's opening has heard the key.
        backButton?.AddScreen(this);
    }
}
