namespace Kestrine.Rules.Boxes;

/// <summary>Makes boxes: decides which comes next, draws what is in it, and knows whether a box has anything left to give.</summary>
public sealed class GachaBoxSystem
{
    // empty yet: all of these
    public void Cmd_RefreshNextGachaBox() { }
    public void Cmd_RefreshAfterSongAllocation() { }
    public GachaBoxTO? CalculateNextCampaignGachaBox() => null;
    public GachaBoxTO? CalculateNextCampaignGachaBox(CampaignGachaBoxSetupProfileInfo profileInfo) => null;
    public GachaBoxTO? GenerateGachaBox(GachaBoxTemplate box) => null;
    public GachaBoxTO? GenerateGachaBox(GachaBoxTemplate box, MorvicRandom gachaRandom) => null;
    public GachaBoxTO? GenerateGachaBox(GachaBoxTemplate box, bool forceValid, CampaignGachaBoxSetupProfileInfo profileInfo) => null;
    public CampaignGachaBoxSetupProfileInfo GenerateCampaignGachaBoxSetupProfileInfo() => GenerateCampaignGachaBoxSetupProfileInfo(new(0));
    public CampaignGachaBoxSetupProfileInfo GenerateCampaignGachaBoxSetupProfileInfo(MorvicRandom gachaRandom) => new()
    {
        campaignBeatmaps = [],
        currentlyAllocatedBeatmaps = [],
        previouslyAllocatedGachaBoxes = [],
        gachaRandom = gachaRandom,
    };
    public void EvaluateGachaBoxBeatmaps(GachaBoxTO gachaBox) { }
    public void EvaluateGachaBoxBeatmaps(GachaBoxTO gachaBox, MorvicRandom morvicRandom) { }
    public int GetNumCampaignSongsLeft() => 0;
    public int GetNumCampaignSongsLeftUsingSongsInBoxes() => 0;
    public int GetNumCampaignSongsLeftMinusAllocated(CampaignGachaBoxSlotTemplate? slotToIgnore = null) => 0;
    public bool HaveEnoughSongsLeftInCampaign() => false;
    public bool HasSongToGiveFrom(GachaBoxTO? gachaBoxTO, CampaignGachaBoxSlotTemplate? slotUsed) => false;
    public bool HasSongToGiveFromGachaBoxTO(GachaBoxTO? gachaBoxTO, CampaignGachaBoxSlotTemplate? slotToIgnore = null) => false;
    public bool HasSongToGiveFromGachaBox(GachaBoxTemplate? gachaBox) => false;
    public bool IsGachaBoxRewardValid(GachaBoxRewardTemplate? rewardTemplate) => false;
    public bool CanGiveReplacementReward(GachaBoxRewardTemplate? gachaBoxRewardTemplate) => false;
    public BaseRewardTemplate? TryCreateReplacementRewardTemplate(GachaBoxRewardTemplate? gachaBoxRewardTemplate) => null;
    public List<BeatmapTemplate> CalculateFullBeatmapPool(GachaBoxTO box) => [];
}
