namespace Kestrine.Model.Economy;

[Record]
public partial class FlyingCurrencyDefinition : TesselItem
{
    [F(1, Always)] public uint id;
    [F(2)] public partial VantorAsset? prefab { get; set; }
    [F(3, Always)] public string idLabel;
    [F(4)] public WwiseSwitch? AudioSwitch;
    [F(5)] public WwiseRtpc? FlockSeqPercentAudioRTPC;
    /// <summary>Played when the flock sets off.</summary>
    [F(6)] public partial AudioEvent? FlockStartAudio { get; set; }
    /// <summary>Played when the whole flock has arrived.</summary>
    [F(7)] public partial AudioEvent? FlockFinishAudio { get; set; }
    /// <summary>Played when each element of the flock sets off.</summary>
    [F(8)] public partial AudioEvent? FlockSpawnAudio { get; set; }
    /// <summary>Played when each element of the flock arrives.</summary>
    [F(9)] public partial AudioEvent? FlockBankAudio { get; set; }
    [F(10)] public partial VantorAsset? ElementPrefab { get; set; }
    /// <summary>How many flocks are made in advance.</summary>
    [F(11, Always)] public int PrefabPoolCount;
    /// <summary>How many elements are made in advance, 5 at most.</summary>
    [F(12, Always)] public int ElementPrefabPoolCount;
    /// <summary>0 flies as fast as 1.</summary>
    [F(13)] public float SpeedMultiplier;
}

/// <summary>Something that players collect and spend.</summary>
[Record]
public partial class CurrencyDefinition : TesselItem
{
    [F(1, Always)] public uint id;
    [F(4, Always)] public string Colour;
    [F(6)] public partial VantorAsset? IconAsset { get; set; }
    [F(7)] public partial VantorAsset? IconRawTextureAsset { get; set; }
    /// <summary>The index of the icon that stands for the currency in texts.</summary>
    [F(8)] public int SpriteIndex = 4;
    /// <summary>What a tap on its counter tells. With none, a tap does nothing.</summary>
    [F(9)] public partial PopupText? HowToGetHelpText { get; set; }
    [F(11), Unread] public partial AudioTrigger? AudioOnChange { get; set; }
    [F(12, Always)] public string idLabel;
    [F(13), Unread] public partial VantorAsset? FlyingCurrencyPrefab { get; set; }
    [F(14), Unread] public int FlyingCurrencyPrepoolSize;
    [F(15), Unread] public partial VantorAsset? FlyingCurrenciesGroupElementPrefab { get; set; }
    [F(16), Unread] public int FlyingCurrenciesGroupElementPrepoolSize;
    [F(17), Unread] public int MaxFlyingElements;
    [F(18)] public partial FlyingCurrencyDefinition? flyingCurrenciesSmallPile { get; set; }
    /// <summary>The largest gain that flies as the small pile.</summary>
    [F(19)] public int flyingCurrenciesSmallCount;
    [F(20)] public partial FlyingCurrencyDefinition? flyingCurrenciesMediumPile { get; set; }
    /// <summary>The largest gain that flies as the medium pile.</summary>
    [F(21)] public int flyingCurrenciesMediumCount;
    [F(22)] public partial FlyingCurrencyDefinition? flyingCurrenciesLargePile { get; set; }
    [F(23)] public bool deprecated;
    [F(24)] public partial Translation? NameLoc { get; set; }
    [F(25)] public partial AudioTrigger? AudioOnResultsRadialCollect { get; set; }
    [F(26)] public partial Translation? DescLoc { get; set; }
}

[Record]
public partial class CommonCurrencies : TesselItem
{
    /// <summary>What fills the boxes of the home screen.</summary>
    [F(1)] public partial CurrencyDefinition? SoftCurrency { get; set; }
    [F(2)] public partial CurrencyDefinition? HardCurrency { get; set; }
    [F(11), Unread] public partial CurrencyDefinition? Experience { get; set; }
    [F(17)] public partial CurrencyDefinition? StarsCurrency { get; set; }
    [F(18), Unread] public partial CurrencyDefinition? EnergyCurrency { get; set; }
    [F(19)] public partial CurrencyDefinition? SeasonPassCurrency { get; set; }
    /// <summary>Pays for changes of the player's taste in music.</summary>
    [F(20)] public partial CurrencyDefinition? MusicPreferenceChangeCurrency { get; set; }
    [F(21)] public partial CurrencyDefinition? LeaderboardEventTokenCurrency { get; set; }
    [F(22)] public partial CurrencyDefinition? PlayerNameChangeCurrency { get; set; }
}

[Record]
public partial class FlyingCurrencySettings : TesselItem
{
    [F(2), Unread] public int FlyingCurrenciesGroupElementPrepoolSize;
    [F(3), Unread] public float QuestScreenSpeedModifier;
}

[Record]
public partial class CurrencyConversionLookup : TesselItem
{
    /// <summary>The rate holds from here to where the next row begins. In seconds where time is sold.</summary>
    [F(1, ZigZag | Always)] public int from;
    /// <summary>The price of one unit, or of one second.</summary>
    [F(2, Always)] public float multiplier;
}
