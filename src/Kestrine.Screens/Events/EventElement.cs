using Kestrine.Game.Sound;

namespace Kestrine.Screens.Events;

/// <summary>The panel of a running event. It only shows the event; commands change it.</summary>
public abstract class EventElement : UIElement, IAudioFocusableElement
{
    [Inject] protected readonly KestrineTime kestrineTime = null!;
    [Inject] protected readonly LiveOpsEventsFrontEnd liveOpsEventsFrontEnd = null!;
    [Inject] readonly AppMusicSelector appMusicSelector = null!;

    [Authored] TamberText timeLeft = null!;

    TimeSpan? shownTime;

    public IBaseLiveOpsEvent BaseEvent { get; private set; } = null!;
    public UIRect? AudioFocusArea => Rect;
    public bool TakesDefaultAudioFocus => false;
    /// <summary>Heard while the panel has the music.</summary>
    protected abstract BeatmapTemplate? Song { get; }
    protected virtual DateTime EndTimeDisplay => BaseEvent.EventEndTime;
    /// <summary>For today the player is done; then the time says when it goes on.</summary>
    protected abstract bool IsOverForNow { get; }

    public void SetupBase(IBaseLiveOpsEvent running)
    {
        BaseEvent = running;
        Refresh();
    }

    public abstract void Refresh();

    protected override void OnUpdate()
    {
        var left = TimeSpan.FromSeconds(Math.Max(0, Math.Ceiling((EndTimeDisplay - kestrineTime.Timestamp).TotalSeconds)));
        if (left == shownTime) return;
        shownTime = left;
        timeLeft.Object.Active = left > TimeSpan.Zero;
        timeLeft.SetLoc(TamberLang.GetTranslator(IsOverForNow ? "shop-back-in" : "shop-ends-in").Bind("time", left));
    }

    public void HandleAudioFocusStart()
    {
        if (Song?.Song is { } song) appMusicSelector.SelectMusic(song);
    }

    public void HandleAudioFocusEnd() { }
}
