using Kestrine.Game.Widgets.Countdowns;

namespace Kestrine.Play.Hud;

// A play for an event has to end before the event does. Only a pause can make it too late.
public sealed partial class RhythmGameHUD
{
    /// <summary>Seconds by which a song may end after its event.</summary>
    const double GraceSeconds = 7;

    [Inject] readonly GameSetup gameSetup = null!;
    [Inject(Optional = true)] readonly UserLiveOpsEvents? userLiveOpsEvents = null;
    [Inject(Optional = true)] readonly KestrineTime? kestrineTime = null;

    [Authored] TimeElement? timeLeftElm = null;

    LiveOpsEventSongExpiryInfo? songExpiryInfo;
    bool isOver;

    /// <summary>Returns how many seconds of the song are left.</summary>
    public Func<double> SongSecondsLeft { get; set; } = static () => 100 + GraceSeconds;
    public event Action OnExpired = static () => { };

    DateTime Now => kestrineTime?.Timestamp ?? default;
    DateTime? LatestResume => songExpiryInfo?.ExpiryTime.AddSeconds(GraceSeconds - SongSecondsLeft());

    /// <summary>Whether it is too late to resume the song: it would end too long after its event.</summary>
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

    /// <summary>Shows that the event ended before the song began. The player can only leave.</summary>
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
        // Until now the song's intro has handled the back button.
        backButton?.AddScreen(this);
    }
}
