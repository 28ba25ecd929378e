using System.Globalization;
using static Kestrine.Rules.Execution.KestrineAnalyticsConstants;

namespace Kestrine.Rules.Boxes;

/// <summary>The slots that playing fills, each with its box, and the box that the next full slot will get.</summary>
public sealed class UserCampaignGachaBoxSlots(MyProfileTO profileTO)
{
    const string Channel = "CampaignGachaBoxes";

    [Inject] readonly GameConfig gameConfig = null!;
    [Inject] readonly GachaBoxSystem gachaBoxSystem = null!;
    [Inject] readonly UserGachaBoxes userGachaBoxes = null!;
    [Inject] readonly CampaignGachaBoxesSystem campaignGachaBoxes = null!;
    [Inject] readonly StarMilestoneGachaBoxSystem starMilestoneGachaBoxes = null!;
    [Inject] readonly CasesSystem cases = null!;
    [Inject] readonly BeatmapPickerSystem beatmapPicker = null!;
    [Inject] readonly CampaignSongsSystem campaignSongs = null!;
    [Inject] readonly DeluxeBeatmaps deluxeBeatmaps = null!;
    [Inject] readonly RequirementsUtils requirementsUtils = null!;
    [Inject] readonly IMorvicAnalytics analytics = null!;
    [Inject] readonly IMorvicEventDispatcher events = null!;

    public CampaignGachaBoxSlotsTO Data { get; } = profileTO.campaignGachaBoxSlots ??= new(profileTO.Root);

    /// <summary>The configured slots. A slot removed from the configuration keeps its contents in case the slot returns.</summary>
    public List<CampaignGachaBoxSlotTO> ActiveSlots =>
        Data.slots.FindAll(slot => gameConfig.CampaignGachaBoxesSettings.slots.Contains(slot.template));

    public CampaignGachaBoxSlotTO? GetSlotTO(CampaignGachaBoxSlotTemplate? template) =>
        template == null ? null : Data.slots.Find(slot => slot.template == template);

    public void AddSlotTO(CampaignGachaBoxSlotTemplate? template)
    {
        if (template == null)
            Logger.ErrorCh(Channel, ErrorCodes.NullInCms, "Trying to add campaign gacha box slot that is invalid");
        else if (GetSlotTO(template) != null)
            Logger.ErrorCh(Channel, ErrorCodes.CampaignGachaBoxesAddingSlotAlreadyExists,
                "Trying to add campaign gacha box slot that already exists -", template.id);
        else
            Data.slots.Add(new(Data.Root) { template = template, requiredAmount = GetAmountToStartCountdown() });
    }

    /// <summary>The amount that it now takes to fill an empty slot. It depends on the player's progress.</summary>
    public int GetAmountToStartCountdown() =>
        requirementsUtils.PickLastFromRequirementValueList(gameConfig.CampaignGachaBoxesSettings.startCountdownAmountList);

    /// <summary>Updates the required amount of empty slots. A slot that has begun to fill keeps its amount.</summary>
    public void Cmd_SetRequiredForAnyEmptySlots()
    {
        var required = GetAmountToStartCountdown();
        foreach (var slot in Data.slots)
        {
            if (slot.currentAmount != 0 || slot.requiredAmount == required) continue;
            Logger.LogCh(Channel, "Setting slot, id:", slot.template?.idLabel, ", with no progress to amount required:", required);
            slot.requiredAmount = required;
        }
    }

    /// <summary>
    /// Adds progress to the slot. If this fills the slot, it gets the box that was drawn in advance, and the box for the next slot is
    /// drawn.
    /// </summary>
    public void Cmd_AddProgressToSlot(CampaignGachaBoxSlotTO slot, int amountToGive)
    {
        if (amountToGive > slot.requiredAmount - slot.currentAmount)
        {
            Logger.ErrorCh(Channel, ErrorCodes.CampaignGachaBoxesGivingTooMuchToASlot,
                "Trying to give too much progress to a slot. Current =", slot.currentAmount,
                ", giving =", amountToGive, ", required =", slot.requiredAmount);
            amountToGive = Math.Max(0, slot.requiredAmount - slot.currentAmount);
        }
        slot.currentAmount += amountToGive;
        if (slot.currentAmount != slot.requiredAmount) return;

        if (!HasNextGachaBoxForSlots())
        {
            Logger.ErrorCh(Channel, ErrorCodes.CampaignGachaBoxesNoNextBox, "There was no next box precalculated.");
            Cmd_CheckNextGachaBoxIsValid();
        }
        slot.gachaBox = Data.nextGachaBoxForSlot;
        if (slot.gachaBox != null) CountAllocated(slot.gachaBox);
        Cmd_RefreshNextGachaBox();
        if (slot.template is not { } template) return;
        events.Dispatch(new CampaignGachaBoxSlotReadyToUnlockEvent(template, slot.gachaBox?.box));
        Logger.LogCh(
            Channel, "Reached amount required for slot:", template.idLabel, ", amount:", slot.currentAmount, ", assigning gachaBox:",
            slot.gachaBox?.box?.idLabel, ", nextBox:", Data.nextGachaBoxForSlot?.box?.idLabel ?? "{none}");
        if (!campaignGachaBoxes.IsAutoQueueEnabled()) return;
        campaignGachaBoxes.Cmd_BeginCountdown(template, fromAutoQueueLogic: true);
        starMilestoneGachaBoxes.Cmd_StartedCampaignBoxUnlocking();
    }

    public bool HasNextGachaBoxForSlots() => Data.nextGachaBoxForSlot != null;

    public void Cmd_SetNextGachaBox(GachaBoxTO? box)
    {
        var changed = HasNextGachaBoxForSlots() != (box != null);
        Data.nextGachaBoxForSlot = box;
        if (changed) events.Dispatch(new RefreshCampaignGachaBoxVisuals());
    }

    public void Cmd_RefreshNextGachaBox() => Cmd_SetNextGachaBox(gachaBoxSystem.CalculateNextCampaignGachaBox());

    public void Cmd_CheckNextGachaBoxIsValid() =>
        Cmd_SetNextGachaBox(Cmd_CheckAndRegenerateGachaBox(Data.nextGachaBoxForSlot, checkingNextGachaBox: true));

    public void Cmd_SanitiseNextGachaBox() => Data.nextGachaBoxForSlot = null;

    /// <summary>Returns the box, with its songs redrawn if necessary. If it has nothing left to give, returns another box.</summary>
    public GachaBoxTO? Cmd_CheckAndRegenerateGachaBox(GachaBoxTO? box, bool checkingNextGachaBox)
    {
        if (box?.box == null || !CanStillBeFilled(box, checkingNextGachaBox)) return gachaBoxSystem.CalculateNextCampaignGachaBox();
        if (GachaBoxValid(box, checkingNextGachaBox)) return box;
        if (box is { beatmapSelection: { } selection, box.BeatmapPicker: { } picker })
            beatmapPicker.ReEvaluate(selection, picker, null, reEvaluateIfEmptyBeatmapList: false);
        // The box mustn't hold songs that another slot promises: if that one is opened first, this box would be left empty.
        if (GachaBoxValid(box, checkForBeatmapsInActiveSlots: true)) return box;
        return checkingNextGachaBox ? gachaBoxSystem.CalculateNextCampaignGachaBox() : gachaBoxSystem.CalculateGachaBoxInPlaceOf(box.box);
    }

    /// <summary>
    /// Whether all songs drawn for the box can still be given. Always true for boxes of cards, and for boxes that are only filled when they
    /// are opened.
    /// </summary>
    public bool GachaBoxValid(GachaBoxTO? box, bool checkForBeatmapsInActiveSlots)
    {
        if (box?.box == null) return false;
        if (box.box.PopulationSetting == GachaBoxPopulationSettingType.WhenOpened || box.IsCardRewards()) return true;
        if (box.beatmapSelection is not { beatmaps.Count: > 0 } selection) return false;
        var reserved = gachaBoxSystem.GetBeatmapsReservedByPurchases();
        return selection.beatmaps.TrueForAll(beatmap => beatmap != null && gachaBoxSystem.CanBeWon(beatmap)
            && !(checkForBeatmapsInActiveSlots && WithinActive(box, beatmap)) && !reserved.Contains(beatmap)
            && campaignSongs.AllUserPlayableBeatmaps.HasBeatmap(beatmap));
    }

    /// <summary>Whether another slot promises the song.</summary>
    public bool WithinActive(GachaBoxTO box, BeatmapTemplate beatmap) =>
        ActiveSlots.Exists(slot =>
            slot.gachaBox != null && slot.gachaBox != box && slot.gachaBox.beatmapSelection?.beatmaps.Contains(beatmap) == true);

    /// <summary>Empties the slot. It still needs the same amount to become full.</summary>
    public void Cmd_ResetSlot(CampaignGachaBoxSlotTO slot)
    {
        slot.gachaBox = null;
        slot.currentAmount = 0;
        slot.countingDown = false;
        slot.countingDownStartTimeMsecs = 0;
        slot.countingDownEndTimeMsecs = 0;
    }

    public void Cmd_IncreaseVenueBoxesCounter(GachaBoxTemplate? boxTemplate)
    {
        if (boxTemplate.TestPicksFromCurrentVenue()) Data.numVenueBoxesOpenedSinceNewVenueUnlock++;
    }

    public void Cmd_NewVenueUnlocked() => Data.numVenueBoxesOpenedSinceNewVenueUnlock = 0;

    public int GetNumVenueBoxesOpenedSinceVenueUnlock() => Data.numVenueBoxesOpenedSinceNewVenueUnlock;

    /// <summary>Shortens the slot's countdown after a watched ad. Returns false if no countdown is running.</summary>
    public bool Cmd_SpeedUpSlotFromVideoAd(CampaignGachaBoxSlotTemplate? slotTemplate, TimeSpan amountOfTimeToSkip, DateTime timeNow)
    {
        if (GetSlotTO(slotTemplate) is not { countingDown: true } slot) return false;
        var timeLeft = slot.countingDownEndTime - timeNow;
        var justReduce = timeLeft > amountOfTimeToSkip;
        if (analytics.Enabled) FireReductionAnalyticEvent(slot.gachaBox?.box, justReduce ? amountOfTimeToSkip : timeLeft);
        slot.countingDownEndTime = justReduce ? slot.countingDownEndTime - amountOfTimeToSkip : timeNow;
        if (!justReduce && analytics.Enabled) FireInstantOpenAnalyticEvent(slotTemplate!, slot.gachaBox?.box);
        return true;
    }

    void FireReductionAnalyticEvent(GachaBoxTemplate? box, TimeSpan skipped)
    {
        var evt = new MorvicAnalyticEvent(CollectEvent)
            .Add(Item, "chest_timer_reduction:" + box?.idLabel)
            .Add(KestrineAnalyticsConstants.RewardSource, "VideoAdReduceChestTimer")
            .Add(ItemQuantity, ((long)skipped.TotalMinutes).ToString(CultureInfo.InvariantCulture));
        deluxeBeatmaps.PopulateCollectAnalytics(evt);
        analytics.Track(evt);
    }

    void FireInstantOpenAnalyticEvent(CampaignGachaBoxSlotTemplate slotTemplate, GachaBoxTemplate? box) =>
        analytics.Track(campaignGachaBoxes.GenerateAnalyticsEventForSkipOpening(0, slotTemplate, box));

    void CountAllocated(GachaBoxTO box)
    {
        userGachaBoxes.AddOpenedGachaBox(box);
        Cmd_IncreaseVenueBoxesCounter(box.box);
        Data.numBoxesAllocated++;
        if (box.TestIsWishlistBox()) Data.numWishlistBoxesAllocated++;
        cases.Cmd_CampaignGachaBoxFilled();
    }

    /// <summary>
    /// Whether a box that is only filled when it is opened can still be filled. The box for the next slot can't use songs that other boxes
    /// will need.
    /// </summary>
    bool CanStillBeFilled(GachaBoxTO box, bool checkingNextGachaBox)
    {
        if (box.box!.PopulationSetting != GachaBoxPopulationSettingType.WhenOpened) return true;
        if (checkingNextGachaBox && box.box.BeatmapPicker != null && !gachaBoxSystem.HaveEnoughSongsLeftInCampaign()) return false;
        return gachaBoxSystem.HasSongToGiveFrom(box, Data.slots.Find(slot => slot.gachaBox == box)?.template);
    }
}
