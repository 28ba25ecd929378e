namespace Kestrine.Model.Economy;

[Record]
public partial class FlyingCurrencyDefinition : TesselItem
{
    [F(1, Always)] public uint id;
    [F(2)] public partial VantorAsset? prefab { get; set; }
    [F(3, Always)] public string idLabel;
    [F(4)] public WwiseSwitch? AudioSwitch;
    [F(5)] public WwiseRtpc? FlockSeqPercentAudioRTPC;
    /// <summary>Played when the currency icons begin to fly.</summary>
    [F(6)] public partial AudioEvent? FlockStartAudio { get; set; }
    /// <summary>Played when the last of the flying currency icons has arrived.</summary>
    [F(7)] public partial AudioEvent? FlockFinishAudio { get; set; }
    /// <summary>Played when each of the flying currency icons starts.</summary>
    [F(8)] public partial AudioEvent? FlockSpawnAudio { get; set; }
    /// <summary>Played when each of the flying currency icons arrives.</summary>
    [F(9)] public partial AudioEvent? FlockBankAudio { get; set; }
    [F(10)] public partial VantorAsset? ElementPrefab { get; set; }
    /// <summary>The number of groups of flying icons that are created in advance.</summary>
    [F(11, Always)] public int PrefabPoolCount;
    /// <summary>The number of flying icons that are created in advance, at most 5.</summary>
    [F(12, Always)] public int ElementPrefabPoolCount;
    /// <summary>The speed of the flying icons. 0 means the normal speed, 1.</summary>
    [F(13)] public float SpeedMultiplier;
}

/// <summary>A currency that players collect and spend.</summary>
[Record]
public partial class CurrencyDefinition : TesselItem
{
    [F(1, Always)] public uint id;
    [F(4, Always)] public string Colour;
    [F(6)] public partial VantorAsset? IconAsset { get; set; }
    [F(7)] public partial VantorAsset? IconRawTextureAsset { get; set; }
    /// <summary>The index of the icon that stands for the currency in texts.</summary>
    [F(8)] public int SpriteIndex = 4;
    /// <summary>The text that a tap on the currency's counter shows. If null, a tap does nothing.</summary>
    [F(9)] public partial PopupText? HowToGetHelpText { get; set; }
    [F(11), Unread] public partial AudioTrigger? AudioOnChange { get; set; }
    [F(12, Always)] public string idLabel;
    [F(13), Unread] public partial VantorAsset? FlyingCurrencyPrefab { get; set; }
    [F(14), Unread] public int FlyingCurrencyPrepoolSize;
    [F(15), Unread] public partial VantorAsset? FlyingCurrenciesGroupElementPrefab { get; set; }
    [F(16), Unread] public int FlyingCurrenciesGroupElementPrepoolSize;
    [F(17), Unread] public int MaxFlyingElements;
    [F(18)] public partial FlyingCurrencyDefinition? flyingCurrenciesSmallPile { get; set; }
    /// <summary>Gains up to this amount are shown with flyingCurrenciesSmallPile.</summary>
    [F(19)] public int flyingCurrenciesSmallCount;
    [F(20)] public partial FlyingCurrencyDefinition? flyingCurrenciesMediumPile { get; set; }
    /// <summary>Gains up to this amount are shown with flyingCurrenciesMediumPile.</summary>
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
    /// <summary>The currency that players collect to fill the slots for boxes on the home screen.</summary>
    [F(1)] public partial CurrencyDefinition? SoftCurrency { get; set; }
    [F(2)] public partial CurrencyDefinition? HardCurrency { get; set; }
    [F(11), Unread] public partial CurrencyDefinition? Experience { get; set; }
    [F(17)] public partial CurrencyDefinition? StarsCurrency { get; set; }
    [F(18), Unread] public partial CurrencyDefinition? EnergyCurrency { get; set; }
    [F(19)] public partial CurrencyDefinition? SeasonPassCurrency { get; set; }
    /// <summary>The currency in which players pay for changing their music preferences.</summary>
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
    /// <summary>
    /// The row's price applies from this amount up to the next row's amount. If time is sold, the amounts are in seconds.
    /// </summary>
    [F(1, ZigZag | Always)] public int from;
    /// <summary>The price of one unit or, if time is sold, of one second.</summary>
    [F(2, Always)] public float multiplier;
}
