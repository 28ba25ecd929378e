namespace Kestrine.Model.LiveOps;

[Record]
public partial class SeasonSettingsTemplate : TesselItem
{
    [F(1)] public RequirementTemplate? requirement;
    [F(2)] public CurrencyAmountTO? skipLevelCost;
    /// <summary>
    /// The season points for a play, by its difficulty and grade. A grade without an entry gives the points of the next lower grade.
    /// </summary>
    [F(3)] public DifficultyGradeAndValue[] pointsMapping;
    [F(4)] public partial TimeSpan predownloadSongsBeforeSeasonStart { get; set; }
    /// <summary>Whether players without the premium pass can reach bonus levels, too.</summary>
    [F(5)] public bool freePassCanGetBonusLevels;
    [F(6)] public partial TimeSpan nearEndTimerWarning { get; set; }
    [F(7)] public WwiseRtpc? levelBarProgressRtpc;
    [F(8), Unread] public partial EmojiSet? emojiSeasonSet { get; set; }
    [F(9), Unread] public partial CallingCardSet? callingCardSeasonSet { get; set; }
    [F(10)] public partial CurrencyDefinition? pointsCurrency { get; set; }
    [F(11)] public partial VantorAsset? sharedHeaderPrefab { get; set; }
    [F(12)] public partial VantorAsset? premiumPassVisualsPrefab { get; set; }
    [F(13)] public partial Translation[] premiumPassSeasonRewardHighlights { get; set; }
    [F(14)] public partial FtueFlag[] ftueFlagsToResetOnSeasonStart { get; set; }
    [F(16)] public partial Translation? premiumPassRewardDescription { get; set; }
    [F(17)] public partial GachaBoxVisual? seasonBoxVisual { get; set; }
    [F(18)] public partial VantorAsset? seasonBoxBakedImage { get; set; }
    [F(19)] public partial VantorAsset? premiumPassShopPreviewDialogAsset { get; set; }
    [F(20)] public partial VantorAsset? premiumPassShopItemAsset { get; set; }
    [F(21)] public partial TimeSpan premiumPassShopExpiryTimeAdjustment { get; set; }
    [F(22)] public partial ShopCategoryTemplate? premiumPassShopCategory { get; set; }
    [F(23)] public int premiumPassShopCategoryOrdering;
    [F(26), Unread] public int defaultSongsRequired;
    [F(28), Unread] public SeasonGachaReward[] freeGachaboxTemplates;
    [F(29), Unread] public SeasonGachaReward[] premiumGachaboxTemplates;
    [F(30), Unread] public SeasonGachaReward? bonusLevelGachaboxTemplate;
    [F(31), Unread] public int emojisRequired;
    [F(32), Unread] public int bannersRequired;
}

[Record]
public partial class SeasonGachaReward : TesselItem
{
    [F(1)] public partial GachaBoxTemplate? gachaBoxTemplate { get; set; }
    [F(2)] public string color;
}

[Record]
public partial class SeasonTemplate_OLD : TesselItem
{
    [F(1, Always)] public uint id;
    [F(2)] public string idLabel;
    [F(3)] public partial Translation? name { get; set; }
    [F(4)] public bool enabled;
    [F(5)] public partial DateTime startTime { get; set; }
    [F(6)] public partial DateTime endTime { get; set; }
    [F(9)] public partial ShopItemTemplate? premiumPassShopItem { get; set; }
    [F(10)] public bool lastLevelRepeats;
    [F(12)] public partial VantorAsset? premiumPassVisualsPrefab { get; set; }
    [F(13)] public partial Translation? subTitle { get; set; }
    [F(15)] public partial VantorAsset? seasonPassHeaderPrefab { get; set; }
    [F(16)] public partial GachaBoxTemplate? seasonPassGachaBox { get; set; }
    [F(18)] public int maxRepeatableLevel;
    [F(19)] public partial VantorAsset? panelMotifImage { get; set; }
    [F(20)] public int firstBonusLevel;
}

[Record]
public partial class SeasonLevelTemplate_OLD : TesselItem
{
    [F(1, Always)] public uint id;
    [F(2)] public string idLabel;
    [F(3)] public partial SeasonTemplate_OLD? season { get; set; }
    [F(4)] public int pointsRequired;
    [F(5)] public BaseRewardTemplate? freeReward;
    [F(6)] public BaseRewardTemplate? premiumReward;
    [F(7)] public bool freeRewardIsInteresting;
    [F(8)] public bool premiumRewardIsInteresting;
}
