namespace Kestrine.Model.LiveOps;

[Record]
public partial class LiveOpsLeaderboardEventSettings : TesselItem
{
    [F(1)] public CurrencyAmountTO? defaultSongCost;
    [F(2)] public partial TimeSpan uiRefreshTimer { get; set; }
    [F(5)] public partial VantorAsset? listElement { get; set; }
    [F(6)] public partial VantorAsset? songIntroOverlay { get; set; }
    [F(7)] public partial VantorAsset? leaderboardDialog { get; set; }
    [F(8)] public partial VantorAsset? selectEmoteDialog { get; set; }
    [F(9)] public partial VantorAsset? gachaRewardsDialog { get; set; }
    [F(13)] public partial VantorAsset? buyGachaTicketsDialog { get; set; }
    [F(14)] public partial VantorAsset? buySongDialog { get; set; }
    [F(15)] public partial VantorAsset? eventInfoDialog { get; set; }
    [F(16)] public partial VantorAsset? outOfAttemptsDialog { get; set; }
    [F(17)] public CurrencyAmountTO? extraAttemptCost;
    [F(18)] public partial VantorAsset? leaderboardEndedDialog { get; set; }
    [F(22)] public partial VantorAsset? gachaClaimRewardsDialog { get; set; }
    /// <summary>How long a room stays after its playActiveDuration. No new song can be started in that time.</summary>
    [F(23)] public partial TimeSpan wrapUpDuration { get; set; }
    [F(24)] public partial VantorAsset? rewardReplacementDialog { get; set; }
    [F(25)] public partial VantorAsset? rewardInfoDialog { get; set; }
    [F(30)] public partial TimeSpan botMinSongDuration { get; set; }
    [F(31)] public partial TimeSpan botMaxSongDuration { get; set; }
    /// <summary>At least 2.</summary>
    [F(33)] public int botJoinMinWaitSecs;
    [F(34)] public int botJoinMaxWaitSecs;
    [F(36), Unread] public float botPercentageUsingProfilePics;
    [F(37), Unread] public float botPercentageMale;
    /// <summary>Which of the player's results says how good they are: 0 is the worst, 1 the best.</summary>
    [F(38)] public float skillRatingQuartile;
    /// <summary>The most songs that a bot plays in an event.</summary>
    [F(41)] public int botMaxAttempts;
    /// <summary>How long an emote stands in the ranking; 0 for ever.</summary>
    [F(43)] public partial TimeSpan emoteExpiryDuration { get; set; }
    [F(44)] public partial TimeSpan newScoreExpiryDuration { get; set; }
    [F(45)] public bool autoJoinAfterBuyingSong;
    [F(46)] public RequirementTemplate? requirement;
    [F(47)] public partial FtueFlag? ftureFirstFreeSpinGivenFlag { get; set; }
    [F(48)] public partial FtueFlag? ftureFirstFreeSongGivenFlag { get; set; }
    /// <summary>Multiplies the player's skill for a difficulty that they never played; 0 changes nothing.</summary>
    [F(49)] public float skillRatingUnknownDifficultyMultiplier;
    /// <summary>Multiplies the player's skill for a song that they never played; 0 changes nothing.</summary>
    [F(50)] public float skillRatingUnplayedSongMultiplier;
    /// <summary>How long before the event's end the pause begins to count it down.</summary>
    [F(51)] public partial TimeSpan pauseScreenShowCountDownFrom { get; set; }
    [F(52)] public CountAndPrice[] buySpinCountAndCosts;
    [F(53)] public partial VantorAsset? shopItemPrefab { get; set; }
    [F(54)] public partial ShopCategoryTemplate? shopCategory { get; set; }
    [F(55)] public partial TimeSpan shopExpiryTimeAdjustment { get; set; }
    [F(56)] public bool shopPostBuyGoesToEventsTab;
    /// <summary>Also the event's place on the events' tab: the highest comes first.</summary>
    [F(57)] public int shopCategoryOrdering;
    [F(58), Unread] public int listElementSortOrder;
    [F(59)] public partial VantorAsset? playSongScreenWidget { get; set; }
}

[Record]
public partial class LiveOpsLeaderboardEventMatchMakingBucket : TesselItem
{
    [F(1, Always)] public uint id;
    [F(2)] public string idLabel;
    /// <summary>The highest skill of the players in this bucket, in thousandths.</summary>
    [F(3)] public int toSkill3dp;
    /// <summary>Multiplies the event's numPlayers, in thousandths.</summary>
    [F(4)] public int numPlayersMultiplier3dp;
    /// <summary>The longest time for which the player sees the search for others.</summary>
    [F(5)] public partial TimeSpan matchMakingMaxUiWaitTime { get; set; }
    [F(6)] public int matchMakingWaitMinPlayers;
    /// <summary>How long others can join a room.</summary>
    [F(7)] public partial TimeSpan roomOpenDuration { get; set; }
    /// <summary>The fewest bots at the start. There are always fewer than botInitialCountMax.</summary>
    [F(8)] public int botInitialCountMin;
    [F(9)] public int botInitialCountMax;
    /// <summary>How much of the room bots fill once players can no longer join, in thousandths.</summary>
    [F(10)] public int botFillRoomPercentAfterClose3dp;
}

[Record]
public partial class PositionRewardTier : TesselItem
{
    [F(1)] public int position;
    [F(2)] public BaseRewardTemplate[] rewards;
}

[Record]
public partial class LeaderboardEventBundleSettings : TesselItem
{
    [F(5)] public partial VantorAsset? shopItemPrefab { get; set; }
    [F(6)] public partial ShopCategoryTemplate? category { get; set; }
    [F(7)] public partial VantorAsset? shopDetailsDialogPrefab { get; set; }
    [F(8)] public partial CurrencyDefinition? boxPurchaseCurrency { get; set; }
    /// <summary>How many songs the box gives.</summary>
    [F(9)] public int songCount;
    [F(10)] public partial GachaBoxVisual? gachaBoxVisuals { get; set; }
    [F(11)] public BaseRewardTemplate[] additionalRewards;
    [F(12)] public partial VantorAsset? shopImage { get; set; }
    /// <summary>The usual price; shown as the old one where the event's differs.</summary>
    [F(13)] public int defaultBundleCurrencyCost;
}

[Record]
public partial class TieredGachaRewardTier : TesselItem
{
    /// <summary>How often the wheel stops here, against the weights of the others.</summary>
    [F(1)] public int weight;
    [F(2)] public BaseRewardTemplate[] rewards;
    /// <summary>In place of a prize that can't be given.</summary>
    [F(3)] public BaseRewardTemplate? fallbackReward;
}

[Record]
public partial class TieredGachaRewardsSet : TesselItem
{
    /// <summary>Every so many turns, a prize of uniqueTier is certain; 0 leaves it to chance.</summary>
    [F(3)] public int uniqueRewardEveryN;
    /// <summary>Prizes that a player gets once in an event.</summary>
    [F(4)] public TieredGachaRewardTier? uniqueTier;
    [F(5)] public TieredGachaRewardTier[] repeatableTiers;
    /// <summary>The seed for the places of the prizes on the wheel. With 0, they differ in each event.</summary>
    [F(6)] public int displayRandomSeed;
}
