namespace Kestrine.Model.Economy;

public enum GachaBoxPopulationSettingType : byte { WhenCreated, WhenOpened }

/// <summary>A box of songs or cards, with the rules by which its content is chosen.</summary>
[Record]
public partial class GachaBoxTemplate : TesselItem
{
    [F(1, Always)] public uint id;
    [F(2)] public string idLabel;
    [F(18)] public BeatmapPickerTemplate? BeatmapPicker;
    /// <summary>The length of the countdown in the box's slot before the box can be opened.</summary>
    [F(22)] public partial TimeSpan CampaignBoxCountdownDuration { get; set; }
    [F(24)] public partial VantorAsset? boxVisualBakedImage { get; set; }
    [F(25)] public GradientTO? boxVisualBackgroundGradient;
    /// <summary>
    /// Determines when the box is due for a slot. The first entry whose requirements are met applies. If there is none, the box is never
    /// due.
    /// </summary>
    [F(28)] public CampaignGachaBoxCadenceDefinition[] Cadence;
    /// <summary>When the box's songs or cards are chosen.</summary>
    [F(29)] public GachaBoxPopulationSettingType PopulationSetting;
    /// <summary>Whether the box is never given before it is due. If no box is due, a box without this setting is given early.</summary>
    [F(30)] public bool DisableForcePick;
    /// <summary>The cards in the box. If null, the box contains songs.</summary>
    [F(33)] public CardGachaBoxOptions? DropCards;
    /// <summary>The price of skipping this box's countdown. If empty, the general prices apply.</summary>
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
    /// <summary>The colour of the box's shiny parts.</summary>
    [F(7)] public int Tint2;
    [F(8)] public int DecalTint;
    /// <summary>How metallic the box looks, from 0 to 1. If negative, the 3D model's own value is used.</summary>
    [F(9)] public float Metalness;
    /// <summary>How smooth the box's surface looks, from 0 to 1. If negative, the 3D model's own value is used.</summary>
    [F(10)] public float Smoothness;
    [F(11)] public int SSSTint;
    /// <summary>How much light passes through the box's surface. If negative, the 3D model's own value is used.</summary>
    [F(12)] public float SSSLevel;
    /// <summary>The picture on the box, or null for none.</summary>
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
    /// <summary>The boxes for the slots, by priority: the next slot gets the first box that is due.</summary>
    [F(5)] public partial List<GachaBoxTemplate> GachaBoxPriority { get; set; }
    [F(6), Unread] public partial VantorAsset? GachaBoxTextureRenderer { get; set; }
    /// <summary>The box whose appearance is used for boxes that don't define their own.</summary>
    [F(8)] public partial GachaBoxTemplate? StandardGachaBox { get; set; }
    [F(9), Unread] public partial GachaBoxTemplate? HardGachaBox { get; set; }
    /// <summary>The number of recently opened boxes that are stored.</summary>
    [F(10)] public int OpenedGachaBoxHistorySize;
    [F(11), Unread] public int PreviousSongTagsHistorySize;
    [F(12), Unread] public int medalsRequiredForHardSong;
    [F(13), Unread] public partial GachaBoxTemplate? CampaignRecordBox { get; set; }
    [F(16)] public WwiseSwitch? OpeningSequenceAudioSwitchNormal;
    [F(17)] public WwiseSwitch? OpeningSequenceAudioSwitchWishlist;
    [F(20)] public partial List<GachaBoxTemplate> GenreBoxes { get; set; }
    /// <summary>The box that is shown when cards are given as a reward without a box.</summary>
    [F(21)] public partial GachaBoxTemplate? cardRewardGachaBoxVisualTemplate { get; set; }
}
