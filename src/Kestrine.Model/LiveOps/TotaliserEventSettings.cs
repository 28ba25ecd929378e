namespace Kestrine.Model.LiveOps;

[Record]
public partial class LiveOpsTotaliserEventSettings : TesselItem
{
    /// <summary>
    /// The number of event tiles in each part of the song. The entries are assigned from the end: the last one applies to the last part.
    /// </summary>
    [F(3)] public IntMinMax[] tileCountsByStage;
    [F(4)] public IntForScoreType[] tapScores;
    /// <summary>A hold with an event tile counts as this many taps.</summary>
    [F(5)] public int tapVsHoleTileScoreMultiplier;
    [F(7)] public partial CurrencyDefinition? pointsCurrency { get; set; }
    [F(9)] public RequirementTemplate? requirement;
    [F(10)] public partial VantorAsset? ListElement { get; set; }
    [F(11)] public partial VantorAsset? songIntroOverlay { get; set; }
    /// <summary>The event's position on the events tab. Events with higher numbers come first.</summary>
    [F(12)] public int listElementSortOrder;
    /// <summary>How often event tiles are placed in groups, from 0 to 1.</summary>
    [F(14)] public float tileGroupingChance;
    /// <summary>The smallest number of event tiles in a group.</summary>
    [F(15)] public int tileMinGrouppingCount;
    /// <summary>A group of event tiles is always smaller than this.</summary>
    [F(16)] public int tileMaxGrouppingCount;
    [F(17)] public partial VantorAsset? mainDialog { get; set; }
    [F(18)] public partial VantorAsset? mainMenuWidget { get; set; }
    /// <summary>How often shuffle play chooses a song of the event, from 0 to 1.</summary>
    [F(20)] public float shufflePlayPickChance;
    [F(22)] public partial VantorAsset? infoDialog { get; set; }
    [F(23), Unread] public float tileGroupingMaxDistanceSecs;
    [F(24)] public int defaultTileRimColour;
    [F(25)] public partial VantorAsset? swapSongDialog { get; set; }
    [F(30)] public partial TimeSpan shopExpiryTimeAdjustment { get; set; }
    [F(31)] public partial VantorAsset? shopItemPrefab { get; set; }
    [F(32)] public partial ShopCategoryTemplate? shopCategory { get; set; }
    [F(33)] public partial CurrencyDefinition? boostersCurrency { get; set; }
    [F(34)] public float boosterPointsMultiplier;
    /// <summary>The time in which the player can continue after a failed song; 0 for the usual one.</summary>
    [F(35)] public int continueScreenTimerSecsOverride;
    [F(36)] public float adsPointsBoostMultiplier;
    /// <summary>Multiplies a song's points if the player pays for the boost. With 1 or less, it isn't offered.</summary>
    [F(37)] public float gemPointsBoostMultiplier;
    /// <summary>The price of the boost in gems. With 0, it isn't offered.</summary>
    [F(38)] public int gemPointsBoostCost;
    [F(39)] public partial VantorAsset? boostBundlePopupPrefab { get; set; }
    /// <summary>The number of songs after which the boosters are offered again. With 0, they are only offered once.</summary>
    [F(40)] public int songsPerBundlePopupShow;
    /// <summary>The number of the event's songs that a player has to play before the boosters are offered.</summary>
    [F(41)] public uint songsUntilInitialBundlePopupShow;
    [F(42)] public partial AudioEvent? rhythmGameStartBoostedAudioEvt { get; set; }
    [F(43)] public partial AudioEvent? rhythmGameStartNotBoostedAudioEvt { get; set; }
    [F(44)] public TotaliserEventSongEndPointDefinition[] songEndPoints;
    [F(45)] public partial FtueFlag? ftueFirstSongRefreshFreeFlagUsed { get; set; }
    [F(46)] public partial VantorAsset? comingSoonElement { get; set; }
    /// <summary>The event is announced this long before it starts.</summary>
    [F(47)] public partial TimeSpan comingSoonDuration { get; set; }
    [F(48)] public BaseRewardTemplate? secondaryCosmeticsFallbackReward;
    [F(49)] public int tileIconLoadingTimeoutSecs;
    [F(50)] public bool keepSongRefreshTimeWhenSkipping;
    /// <summary>If the event's songs are replaced within this time anyway, the player is told so before paying for new ones.</summary>
    [F(51)] public partial TimeSpan timeRemainingForSongRefreshConfirmationDlg { get; set; }
}

[Record]
public partial class TotaliserEventSongEndPointDefinition : TesselItem
{
    /// <summary>The difficulty to which this entry applies. Null for every difficulty.</summary>
    [F(1)] public partial SongDifficulty? Difficulty { get; set; }
    /// <summary>The grade to which this entry applies. Null for every grade.</summary>
    [F(2)] public partial Grade? Grade { get; set; }
    [F(3)] public BeatmapVariantType BeatmapType;
    [F(4)] public int Value;
    [F(5)] public partial Translation? Loc { get; set; }
}

[Record]
public partial class TotaliserReward : TesselItem
{
    /// <summary>The number of points that the reward requires, counted from the event's start rather than from the last reward.</summary>
    [F(1)] public int countRequired;
    [F(2)] public BaseRewardTemplate? reward;
    [F(3)] public bool isMilestone;
}

[Record]
public partial class TotaliserTemplate : TesselItem
{
    [F(1, Always)] public uint id;
    [F(2)] public string idLabel;
    [F(3)] public int totalCountRequired;
    [F(5)] public TotaliserReward[] rewards;
}
