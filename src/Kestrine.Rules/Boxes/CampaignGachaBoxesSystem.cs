namespace Kestrine.Rules.Boxes;

/// <summary>Fills the slots with what playing earns, counts their boxes down, and opens them.</summary>
public sealed class CampaignGachaBoxesSystem
{
    [Inject] readonly GameConfig gameConfig = null!;
    [Inject] readonly UserCampaignGachaBoxSlots slots = null!;

    public CurrencyDefinition? CurrencyForCampaignGachaBoxes() => gameConfig.CommonCurrencies.SoftCurrency;
    public bool IsCurrencyForCampaignGachaBoxes(CurrencyDefinition? currency) => currency != null && currency == CurrencyForCampaignGachaBoxes();
    public List<CampaignGachaBoxSlotTO> GetActiveSlots() => slots.Data.slots;

    // empty yet: all from here on
    public int GetCurrentAmount(CampaignGachaBoxSlotTemplate? template) => -1;
    public int GetAmountRequired(CampaignGachaBoxSlotTemplate? template) => -1;
    public bool IsAmountFull(CampaignGachaBoxSlotTemplate? template) => false;
    public bool IsEmpty(CampaignGachaBoxSlotTemplate? template) => false;
    public GachaBoxTO? GetGachaBox(CampaignGachaBoxSlotTemplate? template) => null;
    public bool IsCountingDown(CampaignGachaBoxSlotTemplate? template, DateTime? now = null) => false;
    public bool CanCountdownBegin(CampaignGachaBoxSlotTemplate? template, DateTime? now = null) => false;
    public bool CanBeClaimed(CampaignGachaBoxSlotTemplate? template, DateTime? now = null) => false;
    public bool IsAutoQueueEnabled() => false;
    public bool CanContributeToSlots() => false;
    public List<BeatmapTemplate> GetBeatmapsFromActiveSlots() => [];
    public List<BeatmapTemplate> GetBeatmapsFromCountingDownSlots() => [];
    public int GetNumBeatmapsFromPopulateOnOpenBoxes(CampaignGachaBoxSlotTemplate? slotToIgnore) => 0;
    public int CalculateNumClaimableSlots() => 0;
    public void Cmd_AddCurrency(CurrencyDefinition? currency, int amount, Transaction? transaction, TransactionStep? parentStep, RewardSource? rewardSource,
        RewardSystemOptions options) { }
    public bool Cmd_BeginCountdown(CampaignGachaBoxSlotTemplate? template, bool fromAutoQueueLogic) => false;
    public bool Cmd_SpeedUpSlotFromVideoAd(CampaignGachaBoxSlotTemplate? template, TimeSpan amountOfTimeToSkip) => false;
    public void Cmd_Cheat_SkipTime(DateTime now, TimeSpan timespan) { }

    public void OnSessionStarted() { }
    public void Cmd_CheckNextGachaBoxIsValid() { }
    public void Cmd_EnsureGachaBoxesAreValid() { }
    public void Cmd_RefreshAfterSongAllocation() { }
    public void Cmd_RefreshAnyVenueBoxes() { }
    public void Cmd_NewVenueUnlocked() { }
    public void Cmd_SanitiseGachaBoxesIfNecessary() { }
}
