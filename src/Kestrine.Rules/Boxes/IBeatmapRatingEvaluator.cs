namespace Kestrine.Rules.Boxes;

/// <summary>Says which songs are drawn before others: those with the lowest rating.</summary>
public interface IBeatmapRatingEvaluator
{
    int GetBeatmapRating(BeatmapTemplate beatmap);
}

/// <summary>For wishlist boxes: the hardest songs come last, as long as the player is new.</summary>
public sealed class CampaignBeatmapRatingEvaluator : IBeatmapRatingEvaluator
{
    [Inject] readonly GameConfig gameConfig = null!;
    [Inject] readonly Requirements requirements = null!;

    public int GetBeatmapRating(BeatmapTemplate beatmap)
    {
        var difficulty = beatmap.GetDifficulty()?.id;
        if (difficulty == null) return 0;
        if (difficulty == gameConfig.CommonDefines.ExtremeDifficulty_id
            && requirements.IsRequirementsMet(gameConfig.FtueConfig.deprioritiseExtremeSongsInWishlistBox)) return 2;
        return difficulty == gameConfig.CommonDefines.HardDifficulty_id
            && requirements.IsRequirementsMet(gameConfig.FtueConfig.deprioritiseHardSongsInWishlistBox) ? 1 : 0;
    }
}

/// <summary>The hardest songs come last.</summary>
public sealed class AdTotaliserBeatmapRatingEvaluator : IBeatmapRatingEvaluator
{
    [Inject] readonly GameConfig gameConfig = null!;

    public int GetBeatmapRating(BeatmapTemplate beatmap)
    {
        var difficulty = beatmap.GetDifficulty()?.id;
        if (difficulty == null) return 0;
        if (difficulty == gameConfig.CommonDefines.ExtremeDifficulty_id) return 2;
        return difficulty == gameConfig.CommonDefines.HardDifficulty_id ? 1 : 0;
    }
}
