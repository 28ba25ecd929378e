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
    /// <summary>The shortest time between two bots that join a room, in seconds. Values below 2 are refused.</summary>
    [F(33)] public int botJoinMinWaitSecs;
    [F(34)] public int botJoinMaxWaitSecs;
    [F(36), Unread] public float botPercentageUsingProfilePics;
    [F(37), Unread] public float botPercentageMale;
    /// <summary>Determines which of the player's results represents their skill: with 0 the worst, with 1 the best.</summary>
    [F(38)] public float skillRatingQuartile;
    /// <summary>The most songs that a bot plays in an event.</summary>
    [F(41)] public int botMaxAttempts;
    /// <summary>How long an emote is shown in the ranking; 0 means always.</summary>
    [F(43)] public partial TimeSpan emoteExpiryDuration { get; set; }
    [F(44)] public partial TimeSpan newScoreExpiryDuration { get; set; }
    [F(45)] public bool autoJoinAfterBuyingSong;
    [F(46)] public RequirementTemplate? requirement;
    [F(47)] public partial FtueFlag? ftureFirstFreeSpinGivenFlag { get; set; }
    [F(48)] public partial FtueFlag? ftureFirstFreeSongGivenFlag { get; set; }
    /// <summary>The factor for the player's skill in a difficulty that they have never played; 0 means 1.</summary>
    [F(49)] public float skillRatingUnknownDifficultyMultiplier;
    /// <summary>The factor for the player's skill in a song that they have never played; 0 means 1.</summary>
    [F(50)] public float skillRatingUnplayedSongMultiplier;
    /// <summary>If less time than this is left until the player's room closes, the pause screen shows a countdown.</summary>
    [F(51)] public partial TimeSpan pauseScreenShowCountDownFrom { get; set; }
    [F(52)] public CountAndPrice[] buySpinCountAndCosts;
    [F(53)] public partial VantorAsset? shopItemPrefab { get; set; }
    [F(54)] public partial ShopCategoryTemplate? shopCategory { get; set; }
    [F(55)] public partial TimeSpan shopExpiryTimeAdjustment { get; set; }
    [F(56)] public bool shopPostBuyGoesToEventsTab;
    /// <summary>
    /// The position of the event's offers in the shop. Also the event's position on the events tab, where higher numbers come first.
    /// </summary>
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
    /// <summary>The factor for the event's numPlayers, in thousandths.</summary>
    [F(4)] public int numPlayersMultiplier3dp;
    /// <summary>The longest time for which the player sees the search for other players.</summary>
    [F(5)] public partial TimeSpan matchMakingMaxUiWaitTime { get; set; }
    [F(6)] public int matchMakingWaitMinPlayers;
    /// <summary>How long players can join a room.</summary>
    [F(7)] public partial TimeSpan roomOpenDuration { get; set; }
    /// <summary>The number of bots in a new room is chosen at random: at least this number, and less than botInitialCountMax.</summary>
    [F(8)] public int botInitialCountMin;
    [F(9)] public int botInitialCountMax;
    /// <summary>After players can no longer join a room, bots fill it up to this share of its places, in thousandths.</summary>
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
    /// <summary>The number of songs that the box gives.</summary>
    [F(9)] public int songCount;
    [F(10)] public partial GachaBoxVisual? gachaBoxVisuals { get; set; }
    [F(11)] public BaseRewardTemplate[] additionalRewards;
    [F(12)] public partial VantorAsset? shopImage { get; set; }
    /// <summary>The usual price. If the event has another price, this one is shown as the old price.</summary>
    [F(13)] public int defaultBundleCurrencyCost;
}

[Record]
public partial class TieredGachaRewardTier : TesselItem
{
    /// <summary>How often the wheel stops at these prizes, relative to the weights of the other prizes.</summary>
    [F(1)] public int weight;
    [F(2)] public BaseRewardTemplate[] rewards;
    /// <summary>Replaces a prize that can't be given.</summary>
    [F(3)] public BaseRewardTemplate? fallbackReward;
}

[Record]
public partial class TieredGachaRewardsSet : TesselItem
{
    /// <summary>At least one out of this many spins of the wheel wins a prize of uniqueTier. With 0, there is no such guarantee.</summary>
    [F(3)] public int uniqueRewardEveryN;
    /// <summary>Prizes that a player can only win once in an event.</summary>
    [F(4)] public TieredGachaRewardTier? uniqueTier;
    [F(5)] public TieredGachaRewardTier[] repeatableTiers;
    /// <summary>The random seed for the positions of the prizes on the wheel. With 0, they are different in each event.</summary>
    [F(6)] public int displayRandomSeed;
}
