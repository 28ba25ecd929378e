namespace Kestrine.Rules.Boxes;

/// <summary>A snapshot of the player's songs and boxes, taken to draw a box, and the random generator for the draw.</summary>
public sealed class CampaignGachaBoxSetupProfileInfo
{
    /// <summary>The campaign's songs that aren't promised elsewhere, in the campaign's order.</summary>
    public required List<BeatmapTemplate> campaignBeatmaps;
    public required List<BeatmapTemplate> currentlyAllocatedBeatmaps;
    public required List<GachaBoxTemplate> previouslyAllocatedGachaBoxes;
    public required MorvicRandom gachaRandom;
}
