namespace Kestrine.Rules.Boxes;

/// <summary>The player's songs and boxes as they are while one box is drawn. All attempts to draw it share one generator.</summary>
public sealed class CampaignGachaBoxSetupProfileInfo
{
    /// <summary>The campaign's songs that aren't promised elsewhere, in the campaign's order.</summary>
    public required List<BeatmapTemplate> campaignBeatmaps;
    public required List<BeatmapTemplate> currentlyAllocatedBeatmaps;
    public required List<GachaBoxTemplate> previouslyAllocatedGachaBoxes;
    public required MorvicRandom gachaRandom;
}
