namespace Kestrine.Model.Economy;

[Record]
public partial class FlyingCurrencyDefinition : TesselItem
{
    [F(1, Always)] public uint id;
    [F(2)] public partial VantorAsset? prefab { get; set; }
    [F(3, Always)] public string idLabel;
    [F(4)] public WwiseSwitch? AudioSwitch;
    [F(5)] public WwiseRtpc? FlockSeqPercentAudioRTPC;
    [F(6)] public partial AudioEvent? FlockStartAudio { get; set; }
    [F(7)] public partial AudioEvent? FlockFinishAudio { get; set; }
    [F(8)] public partial AudioEvent? FlockSpawnAudio { get; set; }
    [F(9)] public partial AudioEvent? FlockBankAudio { get; set; }
    [F(10)] public partial VantorAsset? ElementPrefab { get; set; }
    [F(11, Always)] public int PrefabPoolCount;
    [F(12, Always)] public int ElementPrefabPoolCount;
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
    [F(8)] public int SpriteIndex = 4;
    [F(9)] public partial PopupText? HowToGetHelpText { get; set; }
    [F(11)] public partial AudioTrigger? AudioOnChange { get; set; }
    [F(12, Always)] public string idLabel;
    [F(13)] public partial VantorAsset? FlyingCurrencyPrefab { get; set; }
    [F(14)] public int FlyingCurrencyPrepoolSize;
    [F(15)] public partial VantorAsset? FlyingCurrenciesGroupElementPrefab { get; set; }
    [F(16)] public int FlyingCurrenciesGroupElementPrepoolSize;
    [F(17)] public int MaxFlyingElements;
    [F(18)] public partial FlyingCurrencyDefinition? flyingCurrenciesSmallPile { get; set; }
    [F(19)] public int flyingCurrenciesSmallCount;
    [F(20)] public partial FlyingCurrencyDefinition? flyingCurrenciesMediumPile { get; set; }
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
    [F(1)] public partial CurrencyDefinition? SoftCurrency { get; set; }
    [F(2)] public partial CurrencyDefinition? HardCurrency { get; set; }
    [F(11)] public partial CurrencyDefinition? Experience { get; set; }
    [F(17)] public partial CurrencyDefinition? StarsCurrency { get; set; }
    [F(18)] public partial CurrencyDefinition? EnergyCurrency { get; set; }
    [F(19)] public partial CurrencyDefinition? SeasonPassCurrency { get; set; }
    [F(20)] public partial CurrencyDefinition? MusicPreferenceChangeCurrency { get; set; }
    [F(21)] public partial CurrencyDefinition? LeaderboardEventTokenCurrency { get; set; }
    [F(22)] public partial CurrencyDefinition? PlayerNameChangeCurrency { get; set; }
}

[Record]
public partial class FlyingCurrencySettings : TesselItem
{
    [F(2)] public int FlyingCurrenciesGroupElementPrepoolSize;
    [F(3)] public float QuestScreenSpeedModifier;
}

[Record]
public partial class CurrencyConversionLookup : TesselItem
{
    [F(1, ZigZag | Always)] public int from;
    [F(2, Always)] public float multiplier;
}
