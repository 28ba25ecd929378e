namespace Kestrine.Model.Economy;

public enum GachaBoxPopulationSettingType : byte { WhenCreated, WhenOpened }

/// <summary>A box of songs or cards, and how its content is drawn.</summary>
[Record]
public partial class GachaBoxTemplate : TesselItem
{
    [F(1, Always)] public uint id;
    [F(2)] public string idLabel;
    [F(18)] public BeatmapPickerTemplate? BeatmapPicker;
    /// <summary>How long the box counts down in its slot before it can be opened.</summary>
    [F(22)] public partial TimeSpan CampaignBoxCountdownDuration { get; set; }
    [F(24)] public partial VantorAsset? boxVisualBakedImage { get; set; }
    [F(25)] public GradientTO? boxVisualBackgroundGradient;
    /// <summary>When the box is due in the slots: the first entry whose requirements are met counts. With none, it never is.</summary>
    [F(28)] public CampaignGachaBoxCadenceDefinition[] Cadence;
    /// <summary>When its songs or cards are drawn.</summary>
    [F(29)] public GachaBoxPopulationSettingType PopulationSetting;
    /// <summary>Whether it stays out when no box is due and one has to be taken anyway.</summary>
    [F(30)] public bool DisableForcePick;
    /// <summary>Makes it a box of cards. With none, it holds songs.</summary>
    [F(33)] public CardGachaBoxOptions? DropCards;
    /// <summary>What skipping its countdown costs. With none, the prices of all boxes hold.</summary>
    [F(34)] public CurrencyConversionLookup[] openingSkipCostsOverride;
    [F(37)] public partial Translation? nameLoc { get; set; }
    [F(38)] public partial Translation? descLoc { get; set; }
    [F(41)] public partial GachaBoxVisual? boxOpeningVisualRef { get; set; }
    [F(42), Unread] public partial Translation? openingDisplayLoc { get; set; }
}

[Record]
public partial class GachaBoxVisual : TesselItem
{
    [F(1, Always)] public uint id;
    [F(2)] public string idLabel;
    [F(3)] public BoxOpeningVisual? OpeningVisual;
}

[Record]
public partial class BoxOpeningVisual : TesselItem
{
    [F(3)] public partial BoxOpeningVisualAsset? asset { get; set; }
    /// <summary>The colour of the box.</summary>
    [F(6)] public int Tint1;
    /// <summary>The colour of what shines on the box.</summary>
    [F(7)] public int Tint2;
    [F(8)] public int DecalTint;
    /// <summary>From 0 to 1; below 0 keeps the model's own.</summary>
    [F(9)] public float Metalness;
    /// <summary>From 0 to 1; below 0 keeps the model's own.</summary>
    [F(10)] public float Smoothness;
    [F(11)] public int SSSTint;
    /// <summary>How much light passes through the surface; below 0 keeps the model's own.</summary>
    [F(12)] public float SSSLevel;
    /// <summary>The picture on the box. With none, it has no picture.</summary>
    [F(13)] public BaseImageAsset? Decal;
}

[Record]
public partial class BoxOpeningVisualAsset : TesselItem
{
    [F(1, Always)] public uint id;
    [F(2)] public string idLabel;
    [F(3)] public partial VantorAsset? prefab { get; set; }
    [F(4)] public partial VantorAsset? baseTexture { get; set; }
    [F(5)] public partial VantorAsset? supportTexture { get; set; }
}

[Record]
public partial class GachaBoxSettings : TesselItem
{
    [F(3), Unread] public int NumRequiredPlatinumsForMasterMode;
    [F(4), Unread] public int NumMedalsRequiredForMasterMode;
    /// <summary>The boxes for the slots: the first one that is due comes next.</summary>
    [F(5)] public partial List<GachaBoxTemplate> GachaBoxPriority { get; set; }
    [F(6), Unread] public partial VantorAsset? GachaBoxTextureRenderer { get; set; }
    /// <summary>Boxes without a look of their own look like this one.</summary>
    [F(8)] public partial GachaBoxTemplate? StandardGachaBox { get; set; }
    [F(9), Unread] public partial GachaBoxTemplate? HardGachaBox { get; set; }
    /// <summary>How many of the boxes opened last are remembered.</summary>
    [F(10)] public int OpenedGachaBoxHistorySize;
    [F(11), Unread] public int PreviousSongTagsHistorySize;
    [F(12), Unread] public int medalsRequiredForHardSong;
    [F(13), Unread] public partial GachaBoxTemplate? CampaignRecordBox { get; set; }
    [F(16)] public WwiseSwitch? OpeningSequenceAudioSwitchNormal;
    [F(17)] public WwiseSwitch? OpeningSequenceAudioSwitchWishlist;
    [F(20)] public partial List<GachaBoxTemplate> GenreBoxes { get; set; }
    /// <summary>The box that is shown for cards that were given without one.</summary>
    [F(21)] public partial GachaBoxTemplate? cardRewardGachaBoxVisualTemplate { get; set; }
}
