namespace Kestrine.Rules.LiveOps;

/// <summary>Which mark the events tab carries for an event; the highest of all wins.</summary>
public enum EventsTabRoosterType { None = 0, Daily = 1, Special = 2 }

/// <summary>A play that must be over by a certain time shows a countdown from the first time on.</summary>
public readonly record struct LiveOpsEventSongExpiryInfo(DateTime StartShowingFromTime, DateTime ExpiryTime);

/// <summary>A running event, as rules and screens see it. Only commands change what lies behind it.</summary>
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
    bool CanEndEventNow();
    LiveOpsEventSongExpiryInfo? GetSongPlayExpiryInfo();
    EventsTabRoosterType GetEventTabRoosterType();
    bool CanReceiveCheckpointRewards(BeatmapTemplate? beatmap);
    /// <summary>Whether plays count more for the event now.</summary>
    bool IsBoosted { get; }
    void AddAnalytics(MorvicAnalyticEvent evt);
}
