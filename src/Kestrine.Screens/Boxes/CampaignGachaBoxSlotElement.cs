using Kestrine.Game.Ads;
using Kestrine.Game.Tutorials;
using Kestrine.Game.Widgets.Currencies;
using Kestrine.Screens.PrizeStage;
using Kestrine.Screens.Rewards;

namespace Kestrine.Screens.Boxes;

public sealed class CampaignGachaBoxSlotElementState : TypedFlowMultiToggle<CampaignGachaBoxSlotElementState.State>
{
    /// <summary>
    /// What a slot shows. Slots are filled one after another, and stay locked if no box is left to win. The box in a full slot waits for
    /// its turn, counts down, and can then be claimed.
    /// </summary>
    public enum State
    {
        Empty, CanCountdown, CountingDown, CanClaim, HasBox, Locked, OtherSlotCountingDown, ShowBoxWatermark, VideoAdSpeedUpAvailable,
    }
}

/// <summary>One slot for a record box.</summary>
public sealed class CampaignGachaBoxSlotElement : UIElement
{
    [Inject] readonly CampaignGachaBoxesSystem campaignGachaBoxSystem = null!;
    [Inject] readonly GachaBoxSystem gachaBoxSystem = null!;
    [Inject] readonly CampaignGachaBoxesVisualController controller = null!;
    [Inject] readonly UserTransactions userTransactions = null!;
    [Inject] readonly IMorvicTime morvicTime = null!;
    [Inject] readonly GameCanvas gameCanvas = null!;

    [Inject(Optional = true)] readonly VideoAdShowHelper? videoAdShowHelper = null;

    [Authored] UIButton selectButton = null!;
    [Authored] CampaignGachaBoxSlotElementState toggleState = null!;
    [Authored] TamberText valueLabel = null!;
    /// <summary>The amount that fills the slot. If this label is null, valueLabel also shows this amount.</summary>
    [Authored] TamberText? requiredLabel = null;
    [Authored] Image progressImage = null!;
    [Authored] GachaBox2DElement gachaBox = null!;
    [Authored] TamberText countdownLabel = null!;
    /// <summary>Shows how long the whole countdown takes, even while it is running.</summary>
    [Authored] TamberText? countdownDurationLabel = null;
    [Authored] UIRect currencyFlyToRect = null!;
    [Authored] FlowMotion recordBoxShowAnimation = null!;
    /// <summary>Played when the countdown has ended.</summary>
    [Authored] FlowMotion? claimableAnimation = null;
    /// <summary>The price for opening the box now.</summary>
    [Authored] CostElement? skipCostElement = null;
    /// <summary>Marks a box that can be opened and has a song to give.</summary>
    [Authored] Rooster? rooster = null;
    /// <summary>Shown when the player taps a slot without a box.</summary>
    [Authored] RewardDetailsPopup? explanation = null;
    /// <summary>Targets for tutorials: this slot, and the kind of box that is in it.</summary>
    [Authored] FtueUiElement? ftueElement = null, ftueBoxIdElement = null;

    /// <summary>The box in the slot, and the box that is shown. A new box is shown only after the coins for it have landed.</summary>
    GachaBoxTemplate? heldBox, shownBox;
    int lastSeenValue;
    long drawnSecond;
    bool homescreenAnimating, isKnownReady, isLessonDue, allVinylCollectionComplete;

    public UIRect CurrencyFlyToRect => currencyFlyToRect;
    public CampaignGachaBoxSlotTemplate SlotTemplate { get; private set; } = null!;

    /// <summary>
    /// Whether home is showing the rewards of a play. Meanwhile, the slot doesn't offer to open its box, and no countdown starts.
    /// </summary>
    public bool HomescreenAnimating
    {
        set
        {
            homescreenAnimating = value;
            Refresh();
        }
    }

    public void Setup(CampaignGachaBoxSlotTemplate slotTemplate)
    {
        SlotTemplate = slotTemplate;
        if (ftueElement) ftueElement.SetElementId($"campaignbox-{slotTemplate.id}");
        selectButton.AddListener(OnSelected);
        lastSeenValue = campaignGachaBoxSystem.GetLastSeenAmount(slotTemplate);
        Refresh();
    }

    void OnSelected()
    {
        if (!toggleState[CampaignGachaBoxSlotElementState.State.ShowBoxWatermark]) controller.Select(SlotTemplate);
        else if (explanation && !toggleState[CampaignGachaBoxSlotElementState.State.Locked])
            explanation.Show(TamberLang.GetTranslator("record-box-fills"), Rect);
    }

    /// <summary>Shows the amount that the player saw last. What was earned since then flies in, or fills the slot gradually.</summary>
    public void ShowAsLastSeen()
    {
        allVinylCollectionComplete = false;
        lastSeenValue = Math.Min(lastSeenValue, campaignGachaBoxSystem.GetLastSeenAmount(SlotTemplate));
        Refresh();
    }

    /// <summary>Updates the slot when no currency is flying to any slot any more.</summary>
    public void AllVinylsFlyingInComplete()
    {
        allVinylCollectionComplete = true;
        Refresh();
    }

    /// <summary>Sets the amount shown. It may be lower than the true one while currency flies in, or while the slot is hidden.</summary>
    public void SetNewValue(int value)
    {
        if (IsOnShow) lastSeenValue = value;
        Refresh();
    }

    bool IsOnShow => Object.ActiveInHierarchy && (!gameCanvas.ShowingDialogs || Object.GetInParents<UIDialog>());

    protected override void OnUpdate()
    {
        FillUp();
        var second = morvicTime.ExecutionTimestamp.Ticks / TimeSpan.TicksPerSecond;
        if (second == drawnSecond) return;
        drawnSecond = second;
        // The countdown doesn't start before the box's last coins have flown in.
        if (shownBox != null && !homescreenAnimating) controller.StartCountdownInQueue(SlotTemplate);
        Refresh();
        TellWhenReady();
    }

    /// <summary>Gradually adds coins that don't fly to the slot, such as those from the season. Only coins from songs fly there.</summary>
    void FillUp()
    {
        if (lastSeenValue >= campaignGachaBoxSystem.GetCurrentAmount(SlotTemplate) || !IsOnShow) return;
        var landed = campaignGachaBoxSystem.GetLastSeenAmount(SlotTemplate);
        // Filling a whole box takes two seconds, so that the player notices.
        var step = (int)MathF.Ceiling(campaignGachaBoxSystem.GetAmountRequired(SlotTemplate) * Time.Delta / 2);
        if (lastSeenValue < landed) SetNewValue(Math.Min(lastSeenValue + step, landed));
    }

    /// <summary>
    /// Reports that the slot's box has become ready to be opened, and starts the tutorial about this as soon as the player can see the
    /// slot.
    /// </summary>
    void TellWhenReady()
    {
        var isReady = shownBox != null && campaignGachaBoxSystem.CanBeClaimed(SlotTemplate);
        if (isReady && !isKnownReady) controller.TrackReadyToClaim(SlotTemplate);
        if (isReady != isKnownReady)
        {
            isKnownReady = isReady;
            isLessonDue = isReady;
        }
        if (!isLessonDue || homescreenAnimating || gameCanvas.ShowingDialogs) return;
        isLessonDue = false;
        controller.TeachToClaim();
    }

    void Refresh()
    {
        var required = campaignGachaBoxSystem.GetAmountRequired(SlotTemplate);
        var held = campaignGachaBoxSystem.GetGachaBox(SlotTemplate)?.box;
        if (held != heldBox)
        {
            // After a box was taken out, the slot fills again from 0.
            if (heldBox != null) lastSeenValue = 0;
            heldBox = held;
            if (ftueBoxIdElement) ftueBoxIdElement.SetElementId(held == null ? "" : $"campaignbox-boxid-{held.id}");
        }
        var box = lastSeenValue >= required ? held : null;
        if (box != shownBox)
        {
            shownBox = box;
            gachaBox.Setup(box);
            // A box that was there before isn't animated.
            if (box != null && toggleState[CampaignGachaBoxSlotElementState.State.Empty]) recordBoxShowAnimation.PlayFromStart();
        }
        ShowProgress(required);

        var claimable = box != null && campaignGachaBoxSystem.CanBeClaimed(SlotTemplate);
        var first = box != null && campaignGachaBoxSystem.IsFirstInCountingDownQueue(SlotTemplate);
        var isLocked = campaignGachaBoxSystem.GetGachaBox(SlotTemplate) == null && !campaignGachaBoxSystem.CanContributeToSlots();
        Show(CampaignGachaBoxSlotElementState.State.Locked, isLocked);
        Show(CampaignGachaBoxSlotElementState.State.ShowBoxWatermark, box == null);
        Show(CampaignGachaBoxSlotElementState.State.OtherSlotCountingDown,
            box != null && !first && !claimable && campaignGachaBoxSystem.AnyActiveSlotCountingDown(morvicTime.ExecutionTimestamp));
        Show(CampaignGachaBoxSlotElementState.State.VideoAdSpeedUpAvailable, first && videoAdShowHelper?.CanSpeedUp(box) == true);
        Show(CampaignGachaBoxSlotElementState.State.Empty, box == null && !isLocked && (lastSeenValue > 0 || IsNextToFill));
        Show(CampaignGachaBoxSlotElementState.State.HasBox, box != null);
        Show(CampaignGachaBoxSlotElementState.State.CountingDown, first);
        Show(CampaignGachaBoxSlotElementState.State.CanCountdown,
            box != null && !homescreenAnimating && campaignGachaBoxSystem.CanCountdownBegin(SlotTemplate));
        if (claimableAnimation && claimable && !toggleState[CampaignGachaBoxSlotElementState.State.CanClaim] && !homescreenAnimating)
            claimableAnimation.PlayFromStart();
        Show(CampaignGachaBoxSlotElementState.State.CanClaim, claimable && !homescreenAnimating);
        if (rooster)
        {
            var calls = claimable && !homescreenAnimating
                && gachaBoxSystem.HasSongToGiveFrom(campaignGachaBoxSystem.GetGachaBox(SlotTemplate), SlotTemplate);
            rooster.SetAlertRooster(calls, calls ? 1 : 0);
        }
        if (skipCostElement && campaignGachaBoxSystem.GetAmountToSkip(SlotTemplate, morvicTime.ExecutionTimestamp) is var price
            && price.IsSuccess())
            skipCostElement.Initialise(price.Currency, price.Amount);
        // For a box that waits in the queue, the time includes the countdowns of the boxes before it.
        if (box != null && campaignGachaBoxSystem.IsCountingDown(SlotTemplate))
            countdownLabel.SetLoc(campaignGachaBoxSystem.GetCountdownEndTime(SlotTemplate) - morvicTime.ExecutionTimestamp);
        else if (box != null) countdownLabel.SetLoc(box.CampaignBoxCountdownDuration);
        if (countdownDurationLabel && box != null) countdownDurationLabel.SetLoc(box.CampaignBoxCountdownDuration);
    }

    void ShowProgress(int required)
    {
        progressImage.FillAmount = required < 1 ? 0 : Math.Clamp((float)lastSeenValue / required, 0, 1);
        UIUtils.TrySetLoc(requiredLabel, required);
        if (requiredLabel) valueLabel.SetLoc(lastSeenValue);
        else
            valueLabel.SetLoc(
                TamberLang.GetTranslator("case-element-counter-and-required").Bind("counter", lastSeenValue).Bind("required", required));
    }

    /// <summary>Whether this is the slot that fills next. Slots to which currency is still flying come first.</summary>
    bool IsNextToFill => SlotTemplate == (
        !allVinylCollectionComplete && userTransactions.GetUnseenSteps<CampaignGachaBoxSlotTransactionStep>().FirstOrDefault() is { } coming
            ? coming.SlotTemplate : campaignGachaBoxSystem.GetNextActiveSlot()?.template);

    void Show(CampaignGachaBoxSlotElementState.State state, bool on) => toggleState[(int)state] = on;
}
