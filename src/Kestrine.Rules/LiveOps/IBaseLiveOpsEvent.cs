namespace Kestrine.Rules.LiveOps;

/// <summary>The marker that an event puts on the events tab. If several events have one, the highest value is shown.</summary>
public enum EventsTabRoosterType { None = 0, Daily = 1, Special = 2 }

/// <summary>The time by which a play must be over, and the time at which a countdown to it appears.</summary>
public readonly record struct LiveOpsEventSongExpiryInfo(DateTime StartShowingFromTime, DateTime ExpiryTime);

/// <summary>A running event, as rules and screens see it. Only commands change its record.</summary>
public interface IBaseLiveOpsEvent
{
    BaseLiveOpsEventTemplate? BaseTemplate { get; }
    BaseLiveOpsEventTO? BaseData { get; }
    VantorAsset? SongIntroOverlayAsset { get; }
    VantorAsset? ListElementAsset { get; }
    VantorAsset? PlaySongScreenWidgetAsset { get; }
    DateTime EventStartTime { get; }
    DateTime EventEndTime { get; }
    int DisplaySortOrder { get; }
    void SetBaseData(BaseLiveOpsEventTO data);
    bool CanPlayMore();
    /// <summary>
    /// When the event may be removed. That can be later than its end, for example so that the player can still use tickets.
    /// </summary>
    DateTime CanEndFromTime { get; }
    bool CanEndEventNow();
    LiveOpsEventSongExpiryInfo? GetSongPlayExpiryInfo();
    EventsTabRoosterType GetEventTabRoosterType();
    bool CanReceiveCheckpointRewards(BeatmapTemplate? beatmap);
    /// <summary>Whether plays give more points for the event at the moment.</summary>
    bool IsBoosted { get; }
    void AddAnalytics(MorvicAnalyticEvent evt);
}

/// <summary>
/// A running event of one kind, with its template and the player's record. The object exists as long as the event runs, so it may also keep
/// state that only screens need.
/// </summary>
public abstract class BaseLiveOpsEvent<TEventTemplate, TEventData> : IBaseLiveOpsEvent
    where TEventTemplate : BaseLiveOpsEventTemplate where TEventData : BaseLiveOpsEventTO
{
    [Inject] protected readonly KestrineTime time = null!;

    public TEventTemplate Template { get; private set; } = null!;
    public TEventData Data { get; private set; } = null!;
    public BaseLiveOpsEventTemplate? BaseTemplate => Template;
    public BaseLiveOpsEventTO? BaseData => Data;
    public DateTime EventStartTime => Data.startTime;
    public DateTime EventEndTime => Data.endTime;

    public abstract VantorAsset? ListElementAsset { get; }
    public abstract VantorAsset? SongIntroOverlayAsset { get; }
    public abstract VantorAsset? PlaySongScreenWidgetAsset { get; }
    public abstract int DisplaySortOrder { get; }
    public virtual bool IsBoosted => false;

    public void SetBaseData(BaseLiveOpsEventTO data)
    {
        Data = (TEventData)data;
        Template = (TEventTemplate)data.game!;
    }

    public abstract bool CanPlayMore();
    public abstract EventsTabRoosterType GetEventTabRoosterType();
    public abstract void AddAnalytics(MorvicAnalyticEvent evt);
    public virtual DateTime CanEndFromTime => EventEndTime;
    public bool CanEndEventNow() => CanEndFromTime < time.Timestamp;
    public virtual LiveOpsEventSongExpiryInfo? GetSongPlayExpiryInfo() => null;
    public virtual bool CanReceiveCheckpointRewards(BeatmapTemplate? beatmap) => false;
}
