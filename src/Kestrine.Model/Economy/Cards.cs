namespace Kestrine.Model.Economy;

/// <summary>A kind of card. Enough cards of one kind open a case.</summary>
[Record]
public partial class CardTemplate : TesselItem
{
    [F(1, Always)] public uint id;
    [F(2)] public string idLabel;
    /// <summary>The genre of the songs that the card's case gives.</summary>
    [F(3)] public partial SongTag? songTag { get; set; }
    /// <summary>The difficulty of the songs that the card's case gives.</summary>
    [F(4)] public partial SongDifficulty? difficulty { get; set; }
    [F(5)] public partial CurrencyDefinition? currency { get; set; }
    [F(6)] public partial VantorAsset? texture { get; set; }
    [F(8)] public string rimColor;
    [F(9)] public string cardColor;
    [F(10)] public string iconColor;
    [F(11)] public WwiseSwitch? AudioSwitch;
    [F(12)] public WwiseRtpc? FlockSeqPercentAudioRTPC;
    /// <summary>Played when the cards begin to fly to the case.</summary>
    [F(13)] public partial AudioEvent? FlockStartAudio { get; set; }
    /// <summary>Played when the last card has landed in the case.</summary>
    [F(14)] public partial AudioEvent? FlockFinishAudio { get; set; }
    /// <summary>Played when a card comes out of the box.</summary>
    [F(15)] public partial AudioEvent? FlockSpawnAudio { get; set; }
    /// <summary>Played when a card lands in the case.</summary>
    [F(16)] public partial AudioEvent? FlockBankAudio { get; set; }
    /// <summary>Whether the card's case gives songs that the player has liked and doesn't own.</summary>
    [F(17)] public bool GiveLikedSong;
    [F(18)] public partial CaseTemplate[] CaseChoices { get; set; }
    /// <summary>Whether the card's case gives deluxe songs.</summary>
    [F(20)] public bool GiveDeluxeSong;
    [F(21)] public partial VantorAsset? largeQtySprite { get; set; }
    [F(22)] public int largeQtyThreshold;
}

/// <summary>A case, which opens as soon as the player has enough cards of one kind.</summary>
[Record]
public partial class CaseTemplate : TesselItem
{
    [F(1, Always)] public uint id;
    [F(2)] public string idLabel;
    [F(3)] public partial CardTemplate? card { get; set; }
    /// <summary>The box that the player gets each time the case opens.</summary>
    [F(4)] public partial GachaBoxTemplate? gachaBoxToGenerate { get; set; }
    /// <summary>
    /// The number of cards that open the case the first time, the second time, and so on. The last number applies from then on.
    /// </summary>
    [F(5, Repeated)] public int[] countRequiredToOpenCase;
    /// <summary>How often this case is chosen at random for a drop, relative to the weights of the other cases.</summary>
    [F(6)] public int pickWeight;
    [F(8)] public RequirementTemplate? requirement;
    [F(9)] public partial Translation? displayNameLoc { get; set; }
    /// <summary>The factor for the number of this case's cards in a drop. The result is rounded up.</summary>
    [F(10)] public float dropCountMultiplier = 1.0f;
    [F(11)] public bool forceOtherOptionsOnDrop;
    [F(12)] public float fixedPickProbability;
    /// <summary>The smallest number of this case's cards in a drop, after dropCountMultiplier was applied.</summary>
    [F(13)] public int dropCountAdjMin;
}

[Record]
public partial class CardPickerTemplate : TesselItem
{
    [F(1, Always)] public uint id;
    [F(2)] public string idLabel;
    /// <summary>The smallest number of cards of each kind in the drop.</summary>
    [F(3)] public int cardsMin;
    /// <summary>The largest number of cards of each kind in the drop, inclusive.</summary>
    [F(4)] public int cardsMax;
    /// <summary>The number of kinds of cards in the drop. If fewer kinds are available, another picker is preferred.</summary>
    [F(5)] public uint numCardTypes;
    /// <summary>Whether the player chooses one kind of card from the drop, instead of getting all kinds.</summary>
    [F(6)] public bool allowChoice;
    /// <summary>
    /// How often this picker is chosen at random, relative to the weights of the other pickers. With 0, it is never chosen.
    /// </summary>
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
    /// <summary>The cards in the box. If empty, the cards are chosen at random.</summary>
    [F(2)] public CardAndCountTO[] fixedCards;
    /// <summary>Whether the player chooses one of the fixed cards, instead of getting all of them.</summary>
    [F(3)] public bool fixedCardsIsChoice;
    /// <summary>
    /// Card pickers for this box, which are tried in order. If none can be used, a picker from CaseSettings is chosen at random.
    /// </summary>
    [F(4)] public partial CardPickerTemplate[] fixedOptions { get; set; }
}

[Record]
public partial class CaseSettings : TesselItem
{
    [F(1)] public partial CardPickerTemplate[] cardPickers { get; set; }
    /// <summary>All cases that are in use.</summary>
    [F(2, Repeated)] public partial CaseTemplate[] allCardBoxes { get; set; }
    /// <summary>
    /// If this is 2 or less, a picker needs as many available kinds of cards as its numCardTypes. With 3, it needs one kind more, with 4
    /// two kinds more, and so on.
    /// </summary>
    [F(5)] public int minCardVarietyRequiredToOfferChoices;
    /// <summary>Replaces cards that can't be given.</summary>
    [F(8)] public partial CardTemplate? cardRewardPrimaryReplacement { get; set; }
    /// <summary>Further replacements, which are tried in order if the primary one can't be given either.</summary>
    [F(10)] public partial CardTemplate[] cardRewardSecondaryReplacements { get; set; }
    /// <summary>Rewards that replace a song if no songs are left to give. The first one that can be given is used.</summary>
    [F(11)] public BaseRewardTemplate[] songRewardReplacements;
    [F(12), Unread] public partial VantorAsset? cardsFanPrefab { get; set; }
    [F(13)] public int[] cardsFanCounts;
}
