namespace Kestrine.Model.LiveOps;

public enum DevelopmentState { InDevelopment, ReadyForPeerReview, PeerReviewComplete, ReadyForQA, QAComplete }

/// <summary>An event that takes place for a limited time.</summary>
[Family]
public partial class BaseLiveOpsEventTemplate : TesselItem
{
    [F(3, Always)] public uint id;
    [F(4)] public string idLabel;
    [F(5)] public string nameTxt;
    [F(7)] public partial DateTime startTime { get; set; }
    [F(8)] public partial DateTime endTime { get; set; }
    /// <summary>Whether startTime and endTime are in the player's local time instead of UTC.</summary>
    [F(9)] public bool useLocalTime;
    [F(10)] public Localisation? localisation;
    [F(11), Unread] public bool draft;
    [F(12), Unread] public DevelopmentState developmentState;
    [F(13)] public string template;
    /// <summary>
    /// Whether this event begins a new round, which replaces the previous one at startTime. A round is a list of events of one kind that
    /// are repeated in turn. It ends above the next row that begins a round.
    /// </summary>
    [F(100)] public bool beginsRound;
    /// <summary>Whether the event takes place only once. Repeated events of the same kind are left out if they overlap with it.</summary>
    [F(101)] public bool once;
}

[Kind(2)]
public partial class LiveOpsSongShuffleEventTemplate : BaseLiveOpsEventTemplate
{
    /// <summary>The number of songs from which the player can choose.</summary>
    [F(1)] public int numSongs;
    /// <summary>The number of plays that the player has in the event.</summary>
    [F(2)] public int numPlays;
    /// <summary>
    /// The event is repeated at this interval between startTime and endTime. With a minute or less, it takes place only once.
    /// </summary>
    [F(7)] public partial TimeSpan repeatDuration { get; set; }
}

/// <summary>All events that take place for a limited time.</summary>
[Database]
public partial class LiveOpsEventConfig : TesselDatabase
{
    [Table(3)] public BaseLiveOpsEventTemplate[] LiveOpsEvents;
    [F(100)] public string version;
    [F(101, Always)] public uint nextEventId;
}
