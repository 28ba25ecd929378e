namespace Kestrine.Model.LiveOps;

[Kind(3)]
public partial class LiveOpsLeaderboardEventTemplate : BaseLiveOpsEventTemplate
{
    [F(1)] public LiveOpsLeaderboardEventSegement[] segments;
    /// <summary>How long players can play songs in a room.</summary>
    [F(2)] public partial TimeSpan playActiveDuration { get; set; }
    /// <summary>The number of players in a room, including bots.</summary>
    [F(3)] public int numPlayers;
    [F(4)] public int numAttempts;
    [F(6)] public TieredGachaRewardsSet? gachaRewards;
    /// <summary>The tickets that each position wins. An entry applies from its position until the next entry's position.</summary>
    [F(7)] public PositionAndCount[] rewardTiers;
    /// <summary>How long the event remains available after endTime, so that players can claim their prizes.</summary>
    [F(10)] public partial TimeSpan eventEndedCooloffDuration { get; set; }
    [F(11)] public string datesDetailsTxt;
    /// <summary>The number of bots in a room.</summary>
    [F(12)] public int numAiPlayers;
    /// <summary>The tickets that the player begins with.</summary>
    [F(13)] public int initialTickets;
    /// <summary>The tickets that a spin of the wheel costs. If null, a spin costs one ticket.</summary>
    [F(15)] public CurrencyAmountTO? spinTicketCost;
    [F(16)] public StreamableImage? bannerImage;
    [F(17)] public CompactGradientTO? bannerGradient;
    [F(18)] public partial Translation? eventFlavour { get; set; }
    [F(19)] public string eventFlavourTxt;
    [F(20)] public partial Translation? localNoti_laterSegmentsMsg { get; set; }
    [F(21)] public string localNoti_laterSegmentsMsgTxt;
    [F(22)] public RequirementTemplate? requirement;
    [F(23)] public partial Translation? datesDetails { get; set; }
    [F(24)] public partial BaseSkuMapping? shopPricePoint { get; set; }
    [F(25)] public int shopMaxPurchases;
    [F(26)] public BaseRewardTemplate[] shopRewards;
    [F(27)] public bool shopEnabled;
    [F(28)] public int playlistBundleGemCost;
    /// <summary>How many songs the player owned when the event's songs were chosen.</summary>
    [F(29)] public int songsAtStart;
}

[Kind(4)]
public partial class LiveOpsTotaliserEventTemplate : BaseLiveOpsEventTemplate
{
    /// <summary>The interval at which the event's songs are replaced.</summary>
    [F(3)] public partial TimeSpan refreshDuration { get; set; }
    [F(5)] public TotaliserReward[] rewards;
    [F(10)] public RequirementTemplate? requirement;
    /// <summary>The colour of the rim around notes with event tiles. 0 for the defaultTileRimColour of the settings.</summary>
    [F(11)] public int tileRimColour;
    [F(13), Unread] public bool boosterShopEnabled;
    [F(14)] public partial BaseSkuMapping? boosterShopPricePoint { get; set; }
    [F(15)] public BaseRewardTemplate[] boosterShopRewards;
    [F(16)] public int boosterShopMaxPurchases;
    [F(17)] public EventSongSelectionCriteria? songSelectionCriteria;
    [F(18)] public StreamableImage? tileIcon;
    [F(19)] public string eventDescriptionTxt;
    [F(20)] public StreamableImage? uiBackgroundImage;
    [F(21)] public int singleSongSwapGemCost;
    [F(22)] public int refreshAllSongsGemCost;
    [F(23)] public string startingNotifMsgTxt;
    [F(24)] public string endingNotifMsgTxt;
}

[Record]
public partial class LiveOpsLeaderboardEventSegement : TesselItem
{
    [F(1)] public LiveOpsLeaderboardEventBeatmapSet[] beatmaps;
}

[Record]
public partial class LiveOpsLeaderboardEventBeatmapSet : TesselItem
{
    [F(1)] public partial BeatmapTemplate? beatmap { get; set; }
    /// <summary>The price of the song for players who don't own it.</summary>
    [F(2)] public int buyCost;
    [F(3)] public bool canBuy = true;
}

[Record]
public partial class EventSongSelectionCriteria : TesselItem
{
    /// <summary>The genres of the event's songs. Empty for every genre.</summary>
    [F(3)] public partial SongGenreTemplate[] genres { get; set; }
    [F(5)] public int numSongs;
    [F(6)] public partial LiveOpsEventSongSelectionGroupSet? selectionGroupSet { get; set; }
}
