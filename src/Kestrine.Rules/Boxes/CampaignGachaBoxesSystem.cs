/*
 * Tracks the campaign slots and runs the countdowns of their boxes, working on the records in
 * slots.ActiveSlots. Queries take a slot template, look up its record through Find and fall back
 * to a fixed value if there is none. IsFull, IsWaiting and IsCountingDown define the states on a
 * record: a slot fills, waits with countingDown off, counts down, and is claimable once its end
 * time is reached. The countingDown flag stays on in that last state, so it must be read together
 * with a time. Countdown times are stored as absolute moments, which the Cmd_ methods shift to
 * skip time.
 */
namespace Kestrine.Rules.Boxes;

/// <summary>
/// GetSlotStatus tests the other cases first, so Claimable is what remains. It is also the enum's
/// default value, so a SlotStatus that was never assigned reads as claimable.
/// </summary>
public enum SlotStatus { Claimable = 0, SlotTemplateIdNotFound = 1, SlotNotCountingDown = 2, SlotCountdownNotFinished = 3 }

/// <summary>Fills the slots with the currency that playing earns, runs the countdowns of their boxes, and opens them.</summary>
public sealed partial class CampaignGachaBoxesSystem
{
    const string Channel = "CampaignGachaBoxes";
    /// <summary>Boxes with countdowns up to this length aren't queued: the player starts them.</summary>
    static readonly TimeSpan longestCountdownNotQueued = TimeSpan.FromSeconds(20);

    [Inject] readonly GameConfig gameConfig = null!;
    /// <summary>
    /// Holds the slot records. The countdown methods change those records in place.
    /// </summary>
    [Inject] readonly UserCampaignGachaBoxSlots slots = null!;
    [Inject] readonly IMorvicTime morvicTime = null!;
    [Inject] readonly UserTransactions userTransactions = null!;
    [Inject] readonly IRewardSystem rewardSystem = null!;
    [Inject] readonly IUnlockSongProcess unlockSongProcess = null!;
    [Inject] readonly UserCurrencies userCurrencies = null!;
    [Inject] readonly FeatureFlags featureFlags = null!;
    [Inject] readonly Requirements requirements = null!;
    [Inject] readonly GachaBoxSystem gachaBoxSystem = null!;
    [Inject] readonly CardGachaBoxSystem cardGachaBoxes = null!;
    [Inject] readonly LikedBeatmapsSystem likedBeatmaps = null!;
    [Inject] readonly StarMilestoneGachaBoxSystem starMilestoneGachaBoxes = null!;
    [Inject] readonly IMorvicEventDispatcher events = null!;

    CampaignGachaBoxesSettings Settings => gameConfig.CampaignGachaBoxesSettings;
    /// <summary>
    /// Methods whose time argument is left out use this timestamp, so their answers follow the time
    /// service and not the system clock.
    /// </summary>
    DateTime Now => morvicTime.ExecutionTimestamp;

    public CurrencyDefinition? CurrencyForCampaignGachaBoxes() => gameConfig.CommonCurrencies.SoftCurrency;
    /// <summary>
    /// Without the null check, a missing currency would match if no soft currency were configured,
    /// since null equals null.
    /// </summary>
    public bool IsCurrencyForCampaignGachaBoxes(CurrencyDefinition? currency) =>
        currency != null && currency == CurrencyForCampaignGachaBoxes();

    // The slots

    public List<CampaignGachaBoxSlotTO> GetActiveSlots() => slots.ActiveSlots;
    /// <summary>
    /// An unknown slot gives -1, which can't be confused with the 0 of a slot that has earned
    /// nothing yet.
    /// </summary>
    public int GetCurrentAmount(CampaignGachaBoxSlotTemplate? template) => Find(template, nameof(GetCurrentAmount))?.currentAmount ?? -1;
    public int GetAmountRequired(CampaignGachaBoxSlotTemplate? template) => Find(template, nameof(GetAmountRequired))?.requiredAmount ?? -1;
    public bool IsAmountFull(CampaignGachaBoxSlotTemplate? template) => Find(template, nameof(IsAmountFull)) is { } slot && IsFull(slot);
    /// <summary>
    /// Empty means not yet full: a slot with 40 of 100 counts as empty. This is not the exact
    /// opposite of IsAmountFull, since both are false for an unknown slot.
    /// </summary>
    public bool IsEmpty(CampaignGachaBoxSlotTemplate? template) => Find(template, nameof(IsEmpty)) is { } slot && !IsFull(slot);
    public GachaBoxTO? GetGachaBox(CampaignGachaBoxSlotTemplate? template) => Find(template, nameof(GetGachaBox))?.gachaBox;
    /// <summary>
    /// Both parts are needed, since a box record can be present while its template is null.
    /// </summary>
    public static bool SlotHasGachaBox(CampaignGachaBoxSlotTO slot) => slot.gachaBox?.box != null;
    /// <summary>
    /// Now stands in only for an unknown slot. For a slot that isn't counting down, this returns
    /// whatever time its record holds, so check the state first.
    /// </summary>
    public DateTime GetCountdownStartTime(CampaignGachaBoxSlotTemplate? template) =>
        Find(template, nameof(GetCountdownStartTime))?.countingDownStartTime ?? Now;
    public DateTime GetCountdownEndTime(CampaignGachaBoxSlotTemplate? template) =>
        Find(template, nameof(GetCountdownEndTime))?.countingDownEndTime ?? Now;

    public bool IsCountingDown(CampaignGachaBoxSlotTemplate? template, DateTime? now = null) =>
        Find(template, nameof(IsCountingDown)) is { } slot && IsCountingDown(slot, now ?? Now);

    /// <summary>
    /// Whether the countdown can be skipped. This is still allowed shortly after its end, since the player may have seen it running.
    /// </summary>
    public bool IsCountingDownWithSkipThresholdWindow(CampaignGachaBoxSlotTemplate? template, DateTime auditTimestamp) =>
        IsCountingDown(template, auditTimestamp - Settings.skipThresholdTimespan);

    /// <summary>
    /// A slot whose countdown has ended but whose box is unopened doesn't count, so it doesn't hold
    /// up the others.
    /// </summary>
    public bool AnyActiveSlotCountingDown(DateTime now) => GetActiveSlots().Exists(slot => IsCountingDown(slot, now));

    /// <summary>
    /// Allows one countdown at a time. Cmd_BeginCountdown doesn't make this test itself.
    /// </summary>
    public bool CanCountdownBegin(CampaignGachaBoxSlotTemplate? template, DateTime? now = null) =>
        Find(template, nameof(CanCountdownBegin)) is { } slot && IsWaiting(slot) && !AnyActiveSlotCountingDown(now ?? Now);

    /// <summary>Whether the slot is full and waits behind one that counts down.</summary>
    public bool CanSlotBeForceOpened(CampaignGachaBoxSlotTemplate? template, DateTime? now = null) =>
        Find(template, nameof(CanSlotBeForceOpened)) is { } slot && IsWaiting(slot) && AnyActiveSlotCountingDown(now ?? Now);

    /// <summary>
    /// The flag is tested before the time, since IsCountingDown is also false for a slot that never
    /// started. With an end time of 12:00:00, the slot is unfinished at 11:59:59 and claimable at
    /// exactly 12:00:00.
    /// </summary>
    public SlotStatus GetSlotStatus(CampaignGachaBoxSlotTemplate? template, DateTime now) => Find(template, nameof(CanBeClaimed)) switch
    {
        null => SlotStatus.SlotTemplateIdNotFound,
        { countingDown: false } => SlotStatus.SlotNotCountingDown,
        var slot when IsCountingDown(slot, now) => SlotStatus.SlotCountdownNotFinished,
        _ => SlotStatus.Claimable,
    };

    public bool CanBeClaimed(CampaignGachaBoxSlotTemplate? template, DateTime? now = null) =>
        GetSlotStatus(template, now ?? Now) == SlotStatus.Claimable;

    /// <summary>Whether this slot's countdown ends first. Only that one can be skipped.</summary>
    public bool IsFirstInCountingDownQueue(CampaignGachaBoxSlotTemplate? template, DateTime? auditTimestamp = null)
    {
        if (slots.GetSlotTO(template) is not { } slot) return false;
        // With an audit time, the skip window applies. For a threshold of 5 seconds and an end at
        // 12:00:00, an audit time of 12:00:03 is tested as 11:59:58 and still passes.
        if (!(auditTimestamp is { } time ? IsCountingDownWithSkipThresholdWindow(template, time) : IsCountingDown(slot, Now))) return false;
        // Other slots are compared without the window, so finished ones don't block. Only a
        // strictly earlier end does, so two slots with equal end times both count as first.
        return !GetActiveSlots().Exists(
            other => other != slot && IsCountingDown(other, Now) && other.countingDownEndTime < slot.countingDownEndTime);
    }

    public bool HasWishlistBoxWithoutEnoughLikes(CampaignGachaBoxSlotTemplate? template) => LacksLikes(GetGachaBox(template));

    public bool IsAutoQueueEnabled() => featureFlags.AutoQueueEnabled && requirements.IsRequirementsMet(Settings.autoQueueRequirement);

    public List<BeatmapTemplate> GetBeatmapsFromActiveSlots() => GetBeatmaps(GetActiveSlots());
    /// <summary>
    /// Goes by the flag alone, so songs in boxes that have finished but aren't opened are included.
    /// </summary>
    public List<BeatmapTemplate> GetBeatmapsFromCountingDownSlots() => GetBeatmaps(GetActiveSlots().Where(slot => slot.countingDown));

    /// <summary>How many songs are needed for boxes that are filled only when they are opened.</summary>
    public int GetNumBeatmapsFromPopulateOnOpenBoxes(CampaignGachaBoxSlotTemplate? slotToIgnore) => GetActiveSlots()
        .Where(slot => slotToIgnore == null || slot.template != slotToIgnore)
        .Where(slot => slot.gachaBox?.box?.PopulationSetting == GachaBoxPopulationSettingType.WhenOpened)
        .Sum(slot => slot.gachaBox!.box!.BeatmapPicker?.PullCount ?? 0);

    /// <summary>
    /// A finished countdown isn't enough: a box that has no song to give is left out of the count.
    /// </summary>
    public int CalculateNumClaimableSlots() =>
        GetActiveSlots().Count(slot => CanBeClaimed(slot.template) && gachaBoxSystem.HasSongToGiveFrom(slot.gachaBox, slot.template));

    public bool HasUnseenTransactions(CampaignGachaBoxSlotTemplate template) =>
        userTransactions.GetSteps<CampaignGachaBoxSlotTransactionStep>().Any(step => step.SlotTemplate == template);

    /// <summary>The amount that the player was shown last. Displays fill up from there.</summary>
    public int GetLastSeenAmount(CampaignGachaBoxSlotTemplate template) =>
        userTransactions.GetUnseenSteps<CampaignGachaBoxSlotTransactionStep>(RewardSource.SongEnd).FirstOrDefault(
            step => step.SlotTemplate?.id == template.id)?.AmountBefore
        ?? GetCurrentAmount(template);

    // Countdowns

    /// <summary>
    /// Begins the slot's countdown. With the queue on, it starts only after the countdowns of all other slots have ended.
    /// </summary>
    /// <returns>False only on an error. True even if the countdown wasn't begun because it is too short for the queue.</returns>
    public bool Cmd_BeginCountdown(CampaignGachaBoxSlotTemplate? template, bool fromAutoQueueLogic)
    {
        if (template == null) return Fail(ErrorCodes.NullRef, "Trying to begin countdown of campaign gacha box slot that is null");
        if (slots.GetSlotTO(template) is not { } slot)
            return Fail(ErrorCodes.NullRef, "Trying to begin countdown of campaign gacha box slot that doesn't exist in the profile -");
        if (slot.gachaBox?.box is not { } box)
            return Fail(ErrorCodes.NullRef, "Trying to begin countdown of campaign gacha box slot that doesn't have a valid BoxTO -");
        // Beginning again would overwrite the stored times, so running, queued and finished
        // countdowns are all refused.
        if (slot.countingDown)
            return Fail(ErrorCodes.CampaignGachaBoxesNotReadyToStartCountdown,
                "Trying to begin countdown of campaign gacha box slot that already is counting down");

        Logger.LogCh(Channel, "Beginning box countdown. Slot id:", template.idLabel, ", gachaBox id:", box.idLabel);
        // The limit is inclusive: an automatic start leaves a 20-second box waiting but queues a
        // 21-second one. A start by the player passes this check at either length.
        if (fromAutoQueueLogic && box.CampaignBoxCountdownDuration <= longestCountdownNotQueued) return true;
        var start = Now;
        // Finds the latest end among the other countdowns. At 12:00, with others ending at 12:30
        // and 13:10, a one-hour box runs from 13:10 to 14:10. Ends already past don't move the
        // start. The slot itself is in the list too, but is passed over because its flag is still
        // off.
        if (IsAutoQueueEnabled())
            foreach (var other in GetActiveSlots())
                if (other.countingDown && other.countingDownEndTime > start) start = other.countingDownEndTime;
        slot.countingDown = true;
        slot.countingDownStartTime = start;
        slot.countingDownEndTime = start + box.CampaignBoxCountdownDuration;
        return true;

        // Uses template?.id because the first guard calls this with a null template.
        bool Fail(int error, string message)
        {
            Logger.ErrorCh(Channel, error, message, template?.id);
            return false;
        }
    }

    public bool Cmd_SpeedUpSlotFromVideoAd(CampaignGachaBoxSlotTemplate? template, TimeSpan amountOfTimeToSkip)
    {
        if (!slots.Cmd_SpeedUpSlotFromVideoAd(template, amountOfTimeToSkip, Now)) return false;
        // Announced only after the slots have accepted the skip; a refusal returns false without
        // an event.
        events.Dispatch(new CampaignGachaBoxSlotSpedUpUsingVideoAdEvent(template!, GetGachaBox(template)?.box, amountOfTimeToSkip));
        return true;
    }

    public void Cmd_SkipTimeForOtherCampaignBoxes(CampaignGachaBoxSlotTemplate template, TimeSpan amountToSkip)
    {
        // Only the end moves, so the stored span gets shorter: a countdown from 13:10 to 14:10
        // with 30 minutes skipped ends at 13:40.
        foreach (var slot in GetActiveSlots())
            if (slot.template != template && slot.countingDown) slot.countingDownEndTime -= amountToSkip;
    }

    public void Cmd_Cheat_SkipTime(DateTime now, TimeSpan timespan)
    {
        foreach (var slot in GetActiveSlots())
        {
            if (!IsCountingDown(slot, Now)) continue;
            // Start and end move together, which keeps the countdown's full length while less of
            // it remains.
            slot.countingDownStartTime -= timespan;
            slot.countingDownEndTime -= timespan;
        }
    }

    /// <summary>
    /// An amount above the requirement still counts as full, and so does 0 of 0.
    /// </summary>
    static bool IsFull(CampaignGachaBoxSlotTO slot) => slot.currentAmount >= slot.requiredAmount;
    /// <summary>
    /// Says nothing about the box, so callers that need one must also check SlotHasGachaBox.
    /// </summary>
    static bool IsWaiting(CampaignGachaBoxSlotTO slot) => IsFull(slot) && !slot.countingDown;
    /// <summary>
    /// Also true for a queued slot whose start is still ahead, since the start time isn't looked
    /// at.
    /// </summary>
    static bool IsCountingDown(CampaignGachaBoxSlotTO slot, DateTime now) => slot.countingDown && now < slot.countingDownEndTime;

    /// <summary>
    /// Slots without a box or a song selection add nothing. A song held by two boxes appears twice.
    /// </summary>
    static List<BeatmapTemplate> GetBeatmaps(IEnumerable<CampaignGachaBoxSlotTO> filledSlots) =>
        [.. filledSlots.SelectMany(slot => slot.gachaBox?.beatmapSelection?.beatmaps ?? [])];

    bool LacksLikes(GachaBoxTO? box) => box.TestIsWishlistBox() && !likedBeatmaps.HasEnoughLikedSongsToOpen();

    /// <summary>
    /// A missing slot is logged under the asker's name and returned as null, so each query picks
    /// its own fallback.
    /// </summary>
    CampaignGachaBoxSlotTO? Find(CampaignGachaBoxSlotTemplate? template, string asker)
    {
        var slot = slots.GetSlotTO(template);
        if (slot == null) Logger.ErrorCh(Channel, ErrorCodes.NullObject, $"{asker}, Couldn't find slot for template id:", template?.id);
        return slot;
    }
}
