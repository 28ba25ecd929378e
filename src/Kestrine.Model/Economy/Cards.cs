namespace Kestrine.Model.Economy;

/// <summary>A kind of card. Enough of them open a case.</summary>
[Record]
public partial class CardTemplate : TesselItem
{
    [F(1, Always)] public uint id;
    [F(2)] public string idLabel;
    [F(3)] public partial SongTag? songTag { get; set; }
    [F(4)] public partial SongDifficulty? difficulty { get; set; }
    [F(5)] public partial CurrencyDefinition? currency { get; set; }
    [F(6)] public partial VantorAsset? texture { get; set; }
    [F(8)] public string rimColor;
    [F(9)] public string cardColor;
    [F(10)] public string iconColor;
    [F(11)] public WwiseSwitch? AudioSwitch;
    [F(12)] public WwiseRtpc? FlockSeqPercentAudioRTPC;
    [F(13)] public partial AudioEvent? FlockStartAudio { get; set; }
    [F(14)] public partial AudioEvent? FlockFinishAudio { get; set; }
    [F(15)] public partial AudioEvent? FlockSpawnAudio { get; set; }
    [F(16)] public partial AudioEvent? FlockBankAudio { get; set; }
    [F(17)] public bool GiveLikedSong;
    [F(18)] public partial CaseTemplate[] CaseChoices { get; set; }
    [F(20)] public bool GiveDeluxeSong;
    [F(21)] public partial VantorAsset? largeQtySprite { get; set; }
    [F(22)] public int largeQtyThreshold;
}

/// <summary>What enough cards of one kind open.</summary>
[Record]
public partial class CaseTemplate : TesselItem
{
    [F(1, Always)] public uint id;
    [F(2)] public string idLabel;
    [F(3)] public partial CardTemplate? card { get; set; }
    [F(4)] public partial GachaBoxTemplate? gachaBoxToGenerate { get; set; }
    [F(5, Repeated)] public int[] countRequiredToOpenCase;
    [F(6)] public int pickWeight;
    [F(8)] public RequirementTemplate? requirement;
    [F(9)] public partial Translation? displayNameLoc { get; set; }
    [F(10)] public float dropCountMultiplier = 1.0f;
    [F(11)] public bool forceOtherOptionsOnDrop;
    [F(12)] public float fixedPickProbability;
    [F(13)] public int dropCountAdjMin;
}

[Record]
public partial class CardPickerTemplate : TesselItem
{
    [F(1, Always)] public uint id;
    [F(2)] public string idLabel;
    [F(3)] public int cardsMin;
    [F(4)] public int cardsMax;
    [F(5)] public uint numCardTypes;
    [F(6)] public bool allowChoice;
    [F(7)] public int pickWeight;
    [F(13)] public partial CardCaseRarity? rarity { get; set; }
    [F(15)] public CardPickerAmountProbabilty? cardAmountProbability;
}

[Record]
public partial class CardPickerAmountProbabilty : TesselItem
{
    [F(1, Repeated)] public CardPickerAmountProbabiltyEntry[] entries;
}

[Record]
public partial class CardPickerAmountProbabiltyEntry : TesselItem
{
    [F(1, ZigZag)] public int cardAmount;
    [F(2, ZigZag)] public int weight;
}

[Record]
public partial class CardCaseRarity : TesselItem
{
    [F(1, Always)] public uint id;
    [F(2)] public string idLabel;
    [F(4)] public string boxTint1;
    [F(5)] public string boxTint2;
    [F(6)] public string boxTint3;
    [F(7)] public string boxTint4;
    [F(8)] public partial Translation? nameLoc { get; set; }
}

[Record]
public partial class CardGachaBoxOptions : TesselItem
{
    [F(2)] public CardAndCountTO[] fixedCards;
    [F(3)] public bool fixedCardsIsChoice;
    [F(4)] public partial CardPickerTemplate[] fixedOptions { get; set; }
}

[Record]
public partial class CaseSettings : TesselItem
{
    [F(1)] public partial CardPickerTemplate[] cardPickers { get; set; }
    [F(2, Repeated)] public partial CaseTemplate[] allCardBoxes { get; set; }
    [F(5)] public int minCardVarietyRequiredToOfferChoices;
    [F(8)] public partial CardTemplate? cardRewardPrimaryReplacement { get; set; }
    [F(10)] public partial CardTemplate[] cardRewardSecondaryReplacements { get; set; }
    [F(11)] public BaseRewardTemplate[] songRewardReplacements;
    [F(12)] public partial VantorAsset? cardsFanPrefab { get; set; }
    [F(13)] public int[] cardsFanCounts;
}
