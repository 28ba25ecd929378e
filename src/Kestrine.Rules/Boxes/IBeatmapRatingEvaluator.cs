namespace Kestrine.Rules.Boxes;

/// <summary>Rates songs for draws. Songs with the lowest rating are drawn first.</summary>
public interface IBeatmapRatingEvaluator
{
    int GetBeatmapRating(BeatmapTemplate beatmap);
}

/// <summary>Rates songs for wishlist boxes. The hardest songs are drawn last, as long as the player is new.</summary>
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

/// <summary>Rates songs for the top reward of an ad ladder. The hardest songs are drawn last.</summary>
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
