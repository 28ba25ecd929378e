namespace Kestrine.Model.LiveOps;

public enum DevelopmentState { InDevelopment, ReadyForPeerReview, PeerReviewComplete, ReadyForQA, QAComplete }

/// <summary>An event of limited time.</summary>
[Family]
public partial class BaseLiveOpsEventTemplate : TesselItem
{
    [F(3, Always)] public uint id;
    [F(4)] public string idLabel;
    [F(5)] public string nameTxt;
    [F(7)] public partial DateTime startTime { get; set; }
    [F(8)] public partial DateTime endTime { get; set; }
    /// <summary>Whether startTime and endTime are the player's own time, instead of UTC.</summary>
    [F(9)] public bool useLocalTime;
    [F(10)] public Localisation? localisation;
    [F(11), Unread] public bool draft;
    [F(12), Unread] public DevelopmentState developmentState;
    [F(13)] public string template;
    /// <summary>For authors: from this row's startTime on, it and the rows of its kind below take turns, instead of those above.</summary>
    [F(100)] public bool beginsRound;
    /// <summary>For authors: the event takes place once, and replaces those of the round on its days.</summary>
    [F(101)] public bool once;
}

[Kind(2)]
public partial class LiveOpsSongShuffleEventTemplate : BaseLiveOpsEventTemplate
{
    /// <summary>How many songs the player chooses from.</summary>
    [F(1)] public int numSongs;
    /// <summary>How many plays the player has.</summary>
    [F(2)] public int numPlays;
    /// <summary>The event begins anew after this time, from startTime to endTime. With a minute or less, it runs once.</summary>
    [F(7)] public partial TimeSpan repeatDuration { get; set; }
}

/// <summary>Events of limited time.</summary>
[Database]
public partial class LiveOpsEventConfig : TesselDatabase
{
    [Table(3)] public BaseLiveOpsEventTemplate[] LiveOpsEvents;
    [F(100)] public string version;
    [F(101, Always)] public uint nextEventId;
}
