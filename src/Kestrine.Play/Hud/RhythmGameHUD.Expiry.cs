using Kestrine.Game.Widgets.Countdowns;

namespace Kestrine.Play.Hud;

// A song that is played for an event has to end before the event does. After too long a pause, it can't be resumed.
public sealed partial class RhythmGameHUD
{
    /// <summary>A song may end up to this many seconds after its expiry time, which lies shortly before the event's end.</summary>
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

    /// <summary>Whether it is too late to finish the song for its event. It can't be resumed then.</summary>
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

    /// <summary>Shows that the event ended before the song began. The player can only leave then.</summary>
    public void ForceShowAsExpired()
    {
        if (!timeLeftElm) return;
        OnExpired();
        resumeButton.Object.Active = false;
        centralHUDArea.Active = false;
        visualsRoot.Active = true;
        pauseAnimation.PlayFromStart();
        timeLeftElm.Object.Active = true;
        timeLeftElm.InitialiseWithDebugOffset(Now.AddSeconds(-1));
        isOver = true;
        // Until now, the intro's screen has handled the back button.
        backButton?.AddScreen(this);
    }
}
