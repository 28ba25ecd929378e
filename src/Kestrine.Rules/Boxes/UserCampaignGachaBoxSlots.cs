namespace Kestrine.Rules.Boxes;

/// <summary>The slots that playing fills, each with its box, and the box that the next full slot will get.</summary>
public sealed class UserCampaignGachaBoxSlots(MyProfileTO profileTO)
{
    public CampaignGachaBoxSlotsTO Data { get; } = profileTO.campaignGachaBoxSlots ??= new(profileTO.Root);

    public CampaignGachaBoxSlotTO? GetSlotTO(CampaignGachaBoxSlotTemplate? template) => null; // empty yet: all from here on
    public void AddSlotTO(CampaignGachaBoxSlotTemplate? template) { }
    public int GetAmountToStartCountdown() => 0;
    public void Cmd_SetRequiredForAnyEmptySlots() { }
    public void Cmd_AddProgressToSlot(CampaignGachaBoxSlotTO slot, int amountToGive) { }
    public bool HasNextGachaBoxForSlots() => false;
    public void Cmd_SetNextGachaBox(GachaBoxTO? box) { }
    public void Cmd_RefreshNextGachaBox() { }
    public void Cmd_CheckNextGachaBoxIsValid() { }
    public void Cmd_SanitiseNextGachaBox() { }
    public GachaBoxTO? Cmd_CheckAndRegenerateGachaBox(GachaBoxTO? box, bool checkingNextGachaBox) => box;
    public bool GachaBoxValid(GachaBoxTO? box, bool checkForBeatmapsInActiveSlots) => false;
    public void Cmd_ResetSlot(CampaignGachaBoxSlotTO slot) { }
    public void Cmd_NewVenueUnlocked() { }
    public int GetNumVenueBoxesOpenedSinceVenueUnlock() => Data.numVenueBoxesOpenedSinceNewVenueUnlock;
    public bool Cmd_SpeedUpSlotFromVideoAd(CampaignGachaBoxSlotTemplate? slotTemplate, TimeSpan amountOfTimeToSkip, DateTime timeNow) => false;
}
