namespace Kestrine.Model.Economy;

public enum GachaBoxPopulationSettingType : byte { WhenCreated, WhenOpened }

/// <summary>A box of songs or cards, and how its content is drawn.</summary>
[Record]
public partial class GachaBoxTemplate : TesselItem
{
    [F(1, Always)] public uint id;
    [F(2)] public string idLabel;
    [F(18)] public BeatmapPickerTemplate? BeatmapPicker;
    [F(22)] public partial TimeSpan CampaignBoxCountdownDuration { get; set; }
    [F(24)] public partial VantorAsset? boxVisualBakedImage { get; set; }
    [F(25)] public GradientTO? boxVisualBackgroundGradient;
    [F(28)] public CampaignGachaBoxCadenceDefinition[] Cadence;
    [F(29)] public GachaBoxPopulationSettingType PopulationSetting;
    [F(30)] public bool DisableForcePick;
    [F(33)] public CardGachaBoxOptions? DropCards;
    [F(34)] public CurrencyConversionLookup[] openingSkipCostsOverride;
    [F(37)] public partial Translation? nameLoc { get; set; }
    [F(38)] public partial Translation? descLoc { get; set; }
    [F(41)] public partial GachaBoxVisual? boxOpeningVisualRef { get; set; }
    [F(42)] public partial Translation? openingDisplayLoc { get; set; }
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
    [F(6)] public int Tint1;
    [F(7)] public int Tint2;
    [F(8)] public int DecalTint;
    [F(9)] public float Metalness;
    [F(10)] public float Smoothness;
    [F(11)] public int SSSTint;
    [F(12)] public float SSSLevel;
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
    [F(3)] public int NumRequiredPlatinumsForMasterMode;
    [F(4)] public int NumMedalsRequiredForMasterMode;
    [F(5)] public partial List<GachaBoxTemplate> GachaBoxPriority { get; set; }
    [F(6)] public partial VantorAsset? GachaBoxTextureRenderer { get; set; }
    [F(8)] public partial GachaBoxTemplate? StandardGachaBox { get; set; }
    [F(9)] public partial GachaBoxTemplate? HardGachaBox { get; set; }
    [F(10)] public int OpenedGachaBoxHistorySize;
    [F(11)] public int PreviousSongTagsHistorySize;
    [F(12)] public int medalsRequiredForHardSong;
    [F(13)] public partial GachaBoxTemplate? CampaignRecordBox { get; set; }
    [F(16)] public WwiseSwitch? OpeningSequenceAudioSwitchNormal;
    [F(17)] public WwiseSwitch? OpeningSequenceAudioSwitchWishlist;
    [F(20)] public partial List<GachaBoxTemplate> GenreBoxes { get; set; }
    [F(21)] public partial GachaBoxTemplate? cardRewardGachaBoxVisualTemplate { get; set; }
}
