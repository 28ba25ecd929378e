/*
 * Holds the player's state of boxes, card selections, cases and tiered gacha claims. A GachaBoxTO
 * refers to its template and can also carry a beatmap selection or a card selection. The same type
 * serves as the next box, both in general and for the campaign's slots, and as the content of a
 * slot.
 */
namespace Kestrine.Model.Player;

[Record]
public partial class GachaBoxTO : TesselItem
{
    [F(3)] public partial GachaBoxTemplate? box { get; set; }
    [F(5)] public BeatmapSelectionTO? beatmapSelection;
    [F(6)] public CardSelectionTO? cardSelection;
}

[Record]
public partial class GachaBoxesTO : TesselItem
{
    [F(7)] public GachaBoxTO? nextGachaBox;
    /// <summary>
    /// These are templates and not GachaBoxTO objects, so the selections of opened boxes aren't
    /// kept here.
    /// </summary>
    [F(12)] public partial List<GachaBoxTemplate> previouslyOpenedGachaBoxes { get; set; }
}

[Record]
public partial class CampaignGachaBoxSlotsTO : TesselItem
{
    [F(1)] public List<CampaignGachaBoxSlotTO> slots;
    /// <summary>
    /// The slots have a next box of their own, apart from nextGachaBox in GachaBoxesTO.
    /// </summary>
    [F(2)] public GachaBoxTO? nextGachaBoxForSlot;
    [F(3)] public int numBoxesAllocated;
    [F(4)] public int numWishlistBoxesAllocated;
    [F(5)] public int numVenueBoxesOpenedSinceNewVenueUnlock;
}

[Record]
public partial class CampaignGachaBoxSlotTO : TesselItem
{
    [F(1)] public partial CampaignGachaBoxSlotTemplate? template { get; set; }
    [F(2)] public GachaBoxTO? gachaBox;
    [F(3)] public int currentAmount;
    /// <summary>
    /// With a currentAmount of 3 and a requiredAmount of 10, the slot is 7 short.
    /// </summary>
    [F(4)] public int requiredAmount;
    [F(5)] public partial DateTime countingDownStartTime { get; set; }
    [F(6)] public partial DateTime countingDownEndTime { get; set; }
    /// <summary>
    /// Neither of the two times can be null, so their presence doesn't show that a countdown is
    /// running. This flag does.
    /// </summary>
    [F(7)] public bool countingDown;
}

[Record]
public partial class CardSelectionTO : TesselItem
{
    [F(1)] public List<CardAndCountTO> cardOptions;
    [F(2)] public bool needsToChoose;
    [F(3)] public partial CardPickerTemplate? cardPicker { get; set; }
    [F(4)] public int seed;
}

[Record]
public partial class CardAndCountTO : TesselItem
{
    [F(1)] public partial CardTemplate? card { get; set; }
    [F(2)] public int count;
}

[Record]
public partial class CasesTO : TesselItem
{
    [F(1)] public List<CaseAndCountTO> cards;
    /// <summary>
    /// Has the same type as cards, but its counts are requirements. Entries name their case, so the
    /// two lists can be matched by caseTemplate and not by position.
    /// </summary>
    [F(2)] public List<CaseAndCountTO> countRequiredToOpenCase;
    [F(3)] public int numCasesOpened;
    [F(4)] public List<CardPickerAndInt> pickersOpenedAt;
}

[Record]
public partial class CaseAndCountTO : TesselItem
{
    [F(1)] public partial CaseTemplate? caseTemplate { get; set; }
    [F(2)] public int count;
}

[Record]
public partial class CardPickerAndInt : TesselItem
{
    [F(1)] public partial CardPickerTemplate? picker { get; set; }
    [F(2)] public int value;
}

[Record]
public partial class TieredGachaDataTO : TesselItem
{
    /// <summary>
    /// Rewards are recorded by index, so reordering the rewards that these refer to would change
    /// which ones count as claimed.
    /// </summary>
    [F(1)] public List<int> claimedUniqueRewardIndexes;
    [F(2)] public int claimsSinceLastUniqueReward;
    [F(3)] public int totalClaimCount;
}
