namespace Kestrine.Rules.Rewards;

/// <summary>A step that is shown as a box being opened.</summary>
public interface IBoxOpeningVisualsTransactionStepWrapper
{
    BoxOpeningVisual? BoxOpeningVisual { get; }
    TransactionStep TransactionStep { get; }
}

/// <summary>Combines any step with the look of the box that opens when the step is shown.</summary>
public sealed class StaticBoxOpeningVisualsTransactionStepWrapper(BoxOpeningVisual? boxOpeningVisual, TransactionStep transactionStep)
    : IBoxOpeningVisualsTransactionStepWrapper
{
    public BoxOpeningVisual? BoxOpeningVisual { get; set; } = boxOpeningVisual;
    public TransactionStep TransactionStep { get; set; } = transactionStep;
}

public sealed class GachaBoxTransactionStep
    : AnnouncedTransactionStep<GachaBoxTransactionStep, GachaBoxTransactionStepTO>, IBoxOpeningVisualsTransactionStepWrapper
{
    public GachaBoxTransactionStep() { }
    public GachaBoxTransactionStep(GachaBoxTO gachaBoxTO, BoxOpeningVisual? visuals = null) =>
        StepTO = new(gachaBoxTO.Root) { gachaBox = gachaBoxTO, openingVisuals = visuals };

    public GachaBoxTO? GachaBox => StepTO?.gachaBox;
    /// <summary>Whether analytics have already reported the box.</summary>
    public bool SkipAnalytics { get; set; }
    public BoxOpeningVisual? BoxOpeningVisual => StepTO?.openingVisuals ?? GachaBox?.box?.boxOpeningVisualRef?.OpeningVisual;
    TransactionStep IBoxOpeningVisualsTransactionStepWrapper.TransactionStep => this;
    /// <summary>Whether the player must still choose a song or a card.</summary>
    public override bool StillOwes =>
        !Seen
            && (GachaBox?.beatmapSelection is { beatmapsAreOptions: true, beatmaps_id.Count: > 0 }
                || GachaBox.PopulatedRewardHasUserInteraction());

    public bool HasCardRewards() => GachaBox.IsCardRewards();
    public bool IsDeluxeBox() => GachaBox.TestIsDeluxeBox();

    public override string? GetAnalyticsItemId() => GachaBox?.box?.idLabel;

    public override void SendAnalytic(Transaction parent, IMorvicAnalytics analytics)
    {
        if (SkipAnalytics || GetAnalyticsItemId() is not { } item || item == parent.Analytics_RewardSourceString) return;
        TrackCollected(parent, analytics, item);
    }

    public override string ToString() => $"GachaBoxTransactionStep id: {GachaBox?.box_id}";
}

/// <summary>A box that only shows other rewards. Their steps have this step as their parent.</summary>
public sealed class GenericBoxTransactionStep
    : AnnouncedTransactionStep<GenericBoxTransactionStep, GenericBoxTransactionStepTO>, IBoxOpeningVisualsTransactionStepWrapper
{
    public GenericBoxTransactionStep() { }
    public GenericBoxTransactionStep(TesselRoot root, BoxOpeningVisual? boxOpeningVisual) =>
        StepTO = new(root) { openingVisuals = boxOpeningVisual };

    /// <summary>The box's name in analytics.</summary>
    public string? ItemId { get; set; }
    public BoxOpeningVisual? BoxOpeningVisual => StepTO?.openingVisuals;
    TransactionStep IBoxOpeningVisualsTransactionStepWrapper.TransactionStep => this;

    public override void SendAnalytic(Transaction parent, IMorvicAnalytics analytics)
    {
        if (string.IsNullOrEmpty(parent.Analytics_RewardSourceString)) return;
        TrackCollected(parent, analytics, string.IsNullOrEmpty(ItemId) ? parent.Analytics_IAP_ProductId : ItemId);
    }

    public override string ToString() => "GenericBoxTransactionStep";
}

/// <summary>Several boxes that were given together.</summary>
public sealed class GachaBoxCollectionTransactionStep
    : AnnouncedTransactionStep<GachaBoxCollectionTransactionStep, GachaBoxCollectionTransactionStepTO>
{
    public GachaBoxCollectionTransactionStep() { }
    public GachaBoxCollectionTransactionStep(TesselRoot root) => StepTO = new(root);
}

/// <summary>A box that opens when the player has liked enough songs.</summary>
public sealed class LikeSongsToOpenWishlistTransactionStep
    : AnnouncedTransactionStep<LikeSongsToOpenWishlistTransactionStep, LikeSongsToOpenWishlistTransactionStepTO>
{
    public LikeSongsToOpenWishlistTransactionStep() { }
    public LikeSongsToOpenWishlistTransactionStep(GachaBoxTO gachaBoxTO) => StepTO = new(gachaBoxTO.Root) { gachaBox = gachaBoxTO };

    public GachaBoxTO? GachaBox => StepTO?.gachaBox;
    /// <summary>
    /// Whether the player must still open the box. False if the kind of box was removed from the game, since it can't be opened any more.
    /// </summary>
    public override bool StillOwes => !Seen && GachaBox?.box != null;

    public override string ToString() => $"LikeSongsToOpenWishlistTransactionStep id: {GachaBox?.box_id?.ToString() ?? "unknown box"}";
}

/// <summary>How much currency was added to a slot for a record box.</summary>
public sealed class CampaignGachaBoxSlotTransactionStep : TransactionStepWithTO<CampaignGachaBoxSlotTransactionStepTO>
{
    public CampaignGachaBoxSlotTransactionStep() { }
    public CampaignGachaBoxSlotTransactionStep(CampaignGachaBoxSlotTemplate slot, int amountGained, int amountBefore) =>
        StepTO = new(slot.Root) { slot = slot, amountBefore = amountBefore, amountGained = amountGained };

    public CampaignGachaBoxSlotTemplate? SlotTemplate => StepTO?.slot;
    public int AmountBefore => StepTO?.amountBefore ?? 0;
    public int AmountGained => StepTO?.amountGained ?? 0;
    public int AmountAfter => AmountBefore + AmountGained;
}

/// <summary>The cards taken from a box, and how many of each the player had before.</summary>
public sealed class CardsClaimedTransactionStep : TransactionStepWithTO<CardsClaimedTransactionStepTO>
{
    public CardsClaimedTransactionStep() { }
    public CardsClaimedTransactionStep(GachaBoxTO gachaBoxTO, int optionIndex) =>
        StepTO = new(gachaBoxTO.Root) { box = gachaBoxTO, optionIndex = optionIndex };

    public GachaBoxTO? GachaBox => StepTO?.box;
    public List<CardAndCountTO> CardsBefore => StepTO?.cardsBefore ?? [];
    public List<CardAndCountTO> RequiredCardsBefore => StepTO?.requiredCardsBefore ?? [];
    public CardAndCountTO? ChosenOption =>
        StepTO == null ? null : CardGachaBoxSystem.GetCardSelectionFromOptionIndex(StepTO.box, StepTO.optionIndex);
    /// <summary>The source of the cards, for analytics. Not stored.</summary>
    public string? Analytics_RewardSourceString { get; set; }
}
