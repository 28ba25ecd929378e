namespace Kestrine.Rules.Boxes;

// Keeps every box worth opening when songs are won elsewhere, venues open or the configuration changes.
public sealed partial class CampaignGachaBoxesSystem
{
    public void OnSessionStarted()
    {
        foreach (var template in Settings.slots)
        {
            if (slots.GetSlotTO(template) != null) continue;
            Logger.LogCh(Channel, "Creating new slot for template:", template.idLabel);
            slots.AddSlotTO(template);
        }
        Cmd_CheckNextGachaBoxIsValid();
        slots.Cmd_SetRequiredForAnyEmptySlots();
    }

    public void Cmd_CheckNextGachaBoxIsValid() => slots.Cmd_CheckNextGachaBoxIsValid();
    public void Cmd_RefreshAfterSongAllocation() => Cmd_EnsureGachaBoxesAreValid();
    public void Cmd_NewVenueUnlocked() => slots.Cmd_NewVenueUnlocked();

    /// <summary>
    /// Exchanges boxes that have nothing left to give. If no other box can take a box's place, the player gets a compensation.
    /// </summary>
    public void Cmd_EnsureGachaBoxesAreValid()
    {
        var changed = false;
        // Repeated, since a new box may take the last song that another box could have given.
        for (var i = 0; i < GetActiveSlots().Count && ExchangeEmptyBoxes(); i++) changed = true;
        Cmd_CheckNextGachaBoxIsValid();

        if (TooManyBoxesInSlots())
        {
            Logger.LogCh(Channel, "There are too many gacha boxes in the slots for the amount of songs left in the campaign.");
            RemoveBoxesToMatchSongsLeftInCampaign();
            if (TooManyBoxesInSlots())
                Logger.ErrorCh(Channel, ErrorCodes.CampaignGachaBoxesTriedRemovingGachaBoxesFromSlotsButDidntSucceed,
                    "We detected that there were too many gacha boxes for the amount of songs left in the campaign. "
                    + "We didn't succeed in our efforts though.");
            changed = true;
        }

        if (changed) events.Dispatch(new RefreshCampaignGachaBoxVisuals());
    }

    /// <summary>
    /// Exchanges boxes with nothing left to give. Boxes that already hold songs are checked first, since boxes that are filled when they
    /// are opened can't give the same songs.
    /// </summary>
    bool ExchangeEmptyBoxes()
    {
        var changed = false;
        foreach (var slot in GetActiveSlots().OrderBy(slot => slot.gachaBox?.box?.PopulationSetting))
        {
            if (slot.gachaBox is not { } box) continue;
            slot.gachaBox = slots.Cmd_CheckAndRegenerateGachaBox(box, checkingNextGachaBox: false);
            changed |= slot.gachaBox != box;
            if (SlotHasGachaBox(slot)) continue;
            Logger.LogCh(Channel, "Resetting gacha box because it no longer has a gacha box in. Slot:", slot.template?.id);
            PayForBox(slot, box);
        }
        return changed;
    }

    public int GetNumSlotsWithGachaBoxes() => GetActiveSlots().Count(SlotHasGachaBox);

    /// <summary>Whether there are more boxes of songs than songs left. Boxes of cards don't count, since cards never run out.</summary>
    public bool TooManyBoxesInSlots()
    {
        if (CanContributeToSlots() || gachaBoxSystem.HaveEnoughSongsLeftInCampaign()) return false;
        var boxes = GetActiveSlots().Count(HasSongBox);
        var songs = gachaBoxSystem.GetNumCampaignSongsLeft();
        Logger.LogCh(Channel, "Checking if there's TooManyBoxesInSlots.", "slotsWithGachaBoxes:", boxes, ", numCampaignSongsLeft:", songs,
            ", result:", songs < boxes);
        return songs < boxes;
    }

    /// <summary>
    /// Sorts the slots in the order in which their boxes are removed: waiting boxes, then those counting down, then those ready to be
    /// opened.
    /// </summary>
    public List<CampaignGachaBoxSlotTO> GetSortedSlotsForRemoval(IEnumerable<CampaignGachaBoxSlotTO> records) =>
        [.. records.OrderByDescending(CalculateRemovalScoreForSlot)];

    public int CalculateRemovalScoreForSlot(CampaignGachaBoxSlotTO slot) =>
        (int)(slot.template?.id ?? 0)
            + (slot.countingDown ? 10 : 20)
            + (GetSlotStatus(slot.template, Now) == SlotStatus.Claimable ? 100 : 200);

    public void RemoveBoxesToMatchSongsLeftInCampaign()
    {
        var boxes = GetSortedSlotsForRemoval(GetActiveSlots().Where(HasSongBox));
        var toRemove = boxes.Count - gachaBoxSystem.GetNumCampaignSongsLeft();
        if (toRemove < 1) return;
        Logger.LogCh(Channel, "Sorted boxes ready for removal. haveToRemove:", toRemove);
        foreach (var slot in boxes)
            Logger.LogCh(Channel, " ->", slot.template?.id, ", gacha reward[0]:",
                slot.gachaBox!.beatmapSelection?.beatmaps.FirstOrDefault()?.idLabel ?? "{null}", ", score:",
                CalculateRemovalScoreForSlot(slot), ", PopulationSetting:", slot.gachaBox.box!.PopulationSetting);
        foreach (var slot in boxes.Take(toRemove)) PayForBox(slot, slot.gachaBox!);
    }

    /// <summary>
    /// After a new venue has opened, draws new songs for the boxes that give songs of the current venue. This includes the box prepared for
    /// the next slot.
    /// </summary>
    public void Cmd_RefreshAnyVenueBoxes()
    {
        var venueBoxes = GetActiveSlots().Select(slot => slot.gachaBox).Append(slots.Data.nextGachaBoxForSlot)
            .Where(box => box?.box.TestPicksFromCurrentVenue() == true).ToList();
        foreach (var box in venueBoxes) gachaBoxSystem.EvaluateGachaBoxBeatmaps(box!);
        if (venueBoxes.Count > 0) Cmd_EnsureGachaBoxesAreValid();
    }

    public void Cmd_SanitiseGachaBoxesIfNecessary()
    {
        Cmd_SanitiseNextGachaBoxIfNecessary();
        Cmd_SanitiseGachaBoxSlotIfNecessary();
        Cmd_SanitiseCountdownAutoQueues();
        Cmd_EnsureGachaBoxesAreValid();
    }

    public void Cmd_SanitiseNextGachaBoxIfNecessary()
    {
        if (TestGachaboxNeedsSanitising(slots.Data.nextGachaBoxForSlot)) slots.Cmd_SanitiseNextGachaBox();
    }

    public void Cmd_SanitiseGachaBoxSlotIfNecessary()
    {
        var outdated = GetActiveSlots().FindAll(slot => TestGachaboxNeedsSanitising(slot.gachaBox));
        outdated.ForEach(slots.Cmd_ResetSlot);
        if (outdated.Count > 0) slots.Cmd_SetRequiredForAnyEmptySlots();
    }

    /// <summary>Queues the boxes that are waiting, since the queue may have been switched on meanwhile.</summary>
    public void Cmd_SanitiseCountdownAutoQueues()
    {
        if (!IsAutoQueueEnabled()) return;
        foreach (var slot in GetActiveSlots())
        {
            if (!IsWaiting(slot) || !SlotHasGachaBox(slot)) continue;
            Cmd_BeginCountdown(slot.template, fromAutoQueueLogic: true);
            starMilestoneGachaBoxes.Cmd_StartedCampaignBoxUnlocking();
        }
    }

    /// <summary>Whether the box's template no longer exists in the game.</summary>
    public bool TestGachaboxNeedsSanitising(GachaBoxTO? box) => box != null && box.box == null;

    static bool HasSongBox(CampaignGachaBoxSlotTO slot) => SlotHasGachaBox(slot) && !slot.gachaBox!.box.TestIsCardBox();

    /// <summary>
    /// Empties a slot for whose box there are no songs left, and gives the player a replacement, since they have earned the box.
    /// </summary>
    void PayForBox(CampaignGachaBoxSlotTO slot, GachaBoxTO box)
    {
        slots.Cmd_ResetSlot(slot);
        var transaction = CreateTransaction(box);
        if (TryGiveReplacement(transaction, null)) transaction.Complete();
    }
}
