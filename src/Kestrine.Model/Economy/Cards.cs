namespace Kestrine.Model.Economy;

/// <summary>A kind of card. Enough of them open a case.</summary>
[Record]
public partial class CardTemplate : TesselItem
{
    [F(1, Always)] public uint id;
    [F(2)] public string idLabel;
    /// <summary>Its case gives songs of this genre.</summary>
    [F(3)] public partial SongTag? songTag { get; set; }
    /// <summary>Its case gives songs of this difficulty.</summary>
    [F(4)] public partial SongDifficulty? difficulty { get; set; }
    [F(5)] public partial CurrencyDefinition? currency { get; set; }
    [F(6)] public partial VantorAsset? texture { get; set; }
    [F(8)] public string rimColor;
    [F(9)] public string cardColor;
    [F(10)] public string iconColor;
    [F(11)] public WwiseSwitch? AudioSwitch;
    [F(12)] public WwiseRtpc? FlockSeqPercentAudioRTPC;
    /// <summary>Played when the cards set off for the case.</summary>
    [F(13)] public partial AudioEvent? FlockStartAudio { get; set; }
    /// <summary>Played when the last card has landed in the case.</summary>
    [F(14)] public partial AudioEvent? FlockFinishAudio { get; set; }
    /// <summary>Played when a card comes out of the box.</summary>
    [F(15)] public partial AudioEvent? FlockSpawnAudio { get; set; }
    /// <summary>Played when a card lands in the case.</summary>
    [F(16)] public partial AudioEvent? FlockBankAudio { get; set; }
    /// <summary>Its case gives songs that the player has liked and doesn't own.</summary>
    [F(17)] public bool GiveLikedSong;
    [F(18)] public partial CaseTemplate[] CaseChoices { get; set; }
    /// <summary>Its case gives deluxe songs that can still be unlocked.</summary>
    [F(20)] public bool GiveDeluxeSong;
    [F(21)] public partial VantorAsset? largeQtySprite { get; set; }
    [F(22)] public int largeQtyThreshold;
}

/// <summary>A case, which opens once the player has enough cards of one kind.</summary>
[Record]
public partial class CaseTemplate : TesselItem
{
    [F(1, Always)] public uint id;
    [F(2)] public string idLabel;
    [F(3)] public partial CardTemplate? card { get; set; }
    /// <summary>The box that the player gets each time the case opens.</summary>
    [F(4)] public partial GachaBoxTemplate? gachaBoxToGenerate { get; set; }
    /// <summary>How many cards open it: the first time, the second time, and so on. The last number stays.</summary>
    [F(5, Repeated)] public int[] countRequiredToOpenCase;
    /// <summary>How often a drop draws this case, against the weights of the others.</summary>
    [F(6)] public int pickWeight;
    [F(8)] public RequirementTemplate? requirement;
    [F(9)] public partial Translation? displayNameLoc { get; set; }
    /// <summary>Multiplies how many of its cards a drop gives, rounded up.</summary>
    [F(10)] public float dropCountMultiplier = 1.0f;
    [F(11)] public bool forceOtherOptionsOnDrop;
    [F(12)] public float fixedPickProbability;
    /// <summary>The fewest of its cards that a drop gives, once dropCountMultiplier is applied.</summary>
    [F(13)] public int dropCountAdjMin;
}

[Record]
public partial class CardPickerTemplate : TesselItem
{
    [F(1, Always)] public uint id;
    [F(2)] public string idLabel;
    /// <summary>The fewest cards of each kind in the drop.</summary>
    [F(3)] public int cardsMin;
    /// <summary>The most cards of each kind in the drop, this number included.</summary>
    [F(4)] public int cardsMax;
    /// <summary>How many kinds of card the drop has. With fewer cases to draw from, the picker isn't used.</summary>
    [F(5)] public uint numCardTypes;
    /// <summary>Whether the player chooses one of the kinds, instead of getting all of them.</summary>
    [F(6)] public bool allowChoice;
    /// <summary>How often this picker is drawn, against the weights of the others; 0 is never drawn.</summary>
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
    /// <summary>The cards in the box. With none, cases are drawn instead.</summary>
    [F(2)] public CardAndCountTO[] fixedCards;
    /// <summary>Whether the player chooses one of the fixed cards, instead of getting all of them.</summary>
    [F(3)] public bool fixedCardsIsChoice;
    /// <summary>Pickers that are tried in order, before those of CaseSettings are drawn.</summary>
    [F(4)] public partial CardPickerTemplate[] fixedOptions { get; set; }
}

[Record]
public partial class CaseSettings : TesselItem
{
    [F(1)] public partial CardPickerTemplate[] cardPickers { get; set; }
    /// <summary>Every case in play.</summary>
    [F(2, Repeated)] public partial CaseTemplate[] allCardBoxes { get; set; }
    /// <summary>
    /// How many kinds of cards have to be available for a choice: with 2, as many as it shows, and one more for each number above.
    /// </summary>
    [F(5)] public int minCardVarietyRequiredToOfferChoices;
    /// <summary>What comes in place of cards that can't be given.</summary>
    [F(8)] public partial CardTemplate? cardRewardPrimaryReplacement { get; set; }
    /// <summary>Tried in order when the primary replacement can't be given either.</summary>
    [F(10)] public partial CardTemplate[] cardRewardSecondaryReplacements { get; set; }
    /// <summary>In place of a song when there is none left to give: the first of these that can be given.</summary>
    [F(11)] public BaseRewardTemplate[] songRewardReplacements;
    [F(12), Unread] public partial VantorAsset? cardsFanPrefab { get; set; }
    [F(13)] public int[] cardsFanCounts;
}
