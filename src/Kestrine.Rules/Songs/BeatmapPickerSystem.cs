/*
 * Answers requests for song selections without drawing songs. Each Evaluate returns a new
 * selection made on the template's root, and neither the evaluator, the random source nor the
 * profile information affects it. The ReEvaluate methods leave the given selection as it is. The
 * full pool is an empty list, and IsOwnedOrDisabledOrPendingIAP is false for every song, so
 * callers can't use it to exclude any.
 */
namespace Kestrine.Rules.Songs;

/// <summary>Chooses songs for boxes, cards and offers, the same on every machine.</summary>
public sealed class BeatmapPickerSystem
{
    // empty yet: all of these
    public BeatmapSelectionTO Evaluate(BeatmapPickerTemplate template, IBeatmapRatingEvaluator? evaluator = null) => new(template.Root);
    public BeatmapSelectionTO Evaluate(BeatmapPickerTemplate template, MorvicRandom random, IBeatmapRatingEvaluator? evaluator) => new(template.Root);
    public BeatmapSelectionTO Evaluate(BeatmapPickerTemplate template, IBeatmapRatingEvaluator? evaluator, CampaignGachaBoxSetupProfileInfo profileInfo) => new(template.Root);
    public void ReEvaluate(BeatmapSelectionTO selection, BeatmapPickerTemplate template, IBeatmapRatingEvaluator? evaluator, bool reEvaluateIfEmptyBeatmapList) { }
    public void ReEvaluateWithFixedPullCount(
        BeatmapSelectionTO selection, int pullCount, IBeatmapRatingEvaluator? evaluator, bool reEvaluateIfEmptyBeatmapList, bool forceReEvaluate) { }
    public List<BeatmapTemplate> CalculateFullBeatmapPool(
        BeatmapPickerSelectionGroupTemplate group, IReadOnlyCollection<BeatmapTemplate> pool, IReadOnlyCollection<BeatmapTemplate> allocatedBeatmaps) => [];
    public bool IsOwnedOrDisabledOrPendingIAP(BeatmapTemplate beatmap) => false;
}
