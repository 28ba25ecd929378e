namespace Kestrine.Model.Campaign;

[Record]
public partial class CampaignFeatureTemplate : TesselItem
{
    [F(1, Always)] public uint id;
    [F(2, Always)] public string idLabel;
    /// <summary>
    /// The condition under which this feature of the game is unlocked. If it contains a star milestone, the star road shows the feature at
    /// that milestone.
    /// </summary>
    [F(3)] public RequirementTemplate? unlockRequirement;
    [F(4)] public partial VantorAsset? icon { get; set; }
    [F(5)] public partial Translation? name { get; set; }
    [F(6)] public partial Translation? description { get; set; }
    [F(7)] public RequirementTemplate? enabledRequirement;
    [F(8)] public bool disableFeatureUnlockAnimation;
    [F(9)] public partial FtueFlag? ftueFlagToEnableWhenSeen { get; set; }
}

[Record]
public partial class CampaignGachaBoxSlotTemplate : TesselItem
{
    [F(1, Always)] public uint id;
    [F(2)] public string idLabel;
}

[Record]
public partial class CampaignGachaBoxesSettings : TesselItem
{
    [F(1)] public partial CampaignGachaBoxSlotTemplate[] slots { get; set; }
    [F(4)] public partial CurrencyDefinition? boxOpeningSkipCurrency { get; set; }
    /// <summary>The price of skipping a box's countdown, by the seconds that are left.</summary>
    [F(5)] public CurrencyConversionLookup[] boxOpeningSkipCosts;
    /// <summary>
    /// The number of coins that fill a slot, so that its box can start counting down. The last entry whose requirement is met applies.
    /// </summary>
    [F(6)] public RequirementAndValue[] startCountdownAmountList;
    [F(7), Unread] public partial GachaBoxTemplate[] hardDifficultyCoreLoopBoxes { get; set; }
    [F(8), Unread] public partial SongDifficulty? hardDifficulty { get; set; }
    [F(9), Unread] public partial SongDifficulty? extremeDifficulty { get; set; }
    [F(10), Unread] public bool ShowPlayWarningOnAllSongsOwned;
    [F(11), Unread] public partial RequirementTemplate? ShowPlayWarningOnSlotsFull { get; set; }
    /// <summary>A countdown can still be skipped for this long after it has ended, since the player may have seen it running.</summary>
    [F(12)] public partial TimeSpan skipThresholdTimespan { get; set; }
    [F(13), Unread] public partial ShopItemTemplate? hardGatePassShopItem { get; set; }
    [F(14)] public bool hardGateValidationEnabled;
    [F(15)] public int hardGateAdToPlayMaxCount;
    [F(16)] public partial TimeSpan hardGateAdToPlayMaxCountDuration { get; set; }
    [F(17)] public DurationAndDuration[] hardGatePassRewardByChestDurations;
    /// <summary>Shop items that are offered to the player when all slots are full.</summary>
    [F(18)] public partial ShopItemTemplate[] hardGatePassShopItemList { get; set; }
    [F(19)] public RequirementTemplate? autoQueueRequirement;
}

[Record]
public partial class CampaignGachaBoxCadenceDefinition : TesselItem
{
    [F(1)] public RequirementTemplate? Requirements;
    /// <summary>The number of other boxes that the player gets before this box is due again.</summary>
    [F(2)] public int Cadence;
    /// <summary>Cadence is changed at random by up to this number, up or down.</summary>
    [F(3)] public int CadenceRandomOffset;
    /// <summary>The boxes that count towards Cadence. If empty, all boxes count.</summary>
    [F(4)] public partial GachaBoxTemplate[] CadenceCounterBoxes { get; set; }
}

[Record]
public partial class CampaignSongsConfig : TesselItem
{
    [F(1)] public int scoreCutOff3dp;
    /// <summary>Weights that are added to the music preferences of every player.</summary>
    [F(2)] public SongWeightingScore[] globalTagWeights;
    /// <summary>The number of songs that a new player gets after the first questions.</summary>
    [F(3)] public int startingBeatmapsCount;
    [F(4)] public int tutorialBeatmapCount;
    /// <summary>The factor for the player's own music preferences, in thousandths.</summary>
    [F(6)] public int profileTagWeightsMultiplier3dp;
    /// <summary>The weight of genres about which the player has no preference, in thousandths.</summary>
    [F(7)] public int defaultGenreWeight3dp;
    [F(8)] public SongWeightingScore[] fallbackProfileTagWeights;
    /// <summary>The weight of the tags of other countries' campaigns, in thousandths; 0 ignores them.</summary>
    [F(9)] public int defaultLocaleWeight3dp;
    [F(10)] public BeatmapReplacementTemplate[] silentBeatmapReplacements;
    [F(11)] public FTUEBeatmapMappingTemplate[] ftueBeatmapMappings;
    /// <summary>Increased when the questions about music preferences change. Players can then answer them once more for free.</summary>
    [F(12)] public int taggingVersion;
    [F(13), Unread] public int maxQuestionareAnswerCount;
    [F(14)] public CampaignSongsBehaviourSet[] behaviourSets;
}

[Record]
public partial class CampaignSongsBehaviourSet : TesselItem
{
    [F(1)] public bool enabled;
    [F(2)] public string[] countries;
    [F(3)] public bool forceUseFallbackTags;
    [F(4)] public int tutorialBeatmapCount;
}
