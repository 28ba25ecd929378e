/*
 * Tests a song against one filter at a time. Callers hold filters as their base type, so
 * BaseMatches casts to the type that the handler is made for and calls its Matches. The genre,
 * group and curated handlers compare ids through IdsIntersect. The any-of handler gives its inner
 * filters back to BeatmapFilterSystem, which finds a handler for each, so filters can be nested.
 * The difficulty handler also keeps state: the unlocked difficulties for the latest number of
 * stars.
 */
namespace Kestrine.Rules.Songs;

/// <summary>Checks songs against one kind of filter.</summary>
public interface IBeatmapFilterHandler
{
    bool BaseMatches(BaseBeatmapFilter filter, BeatmapTemplate beatmap);
}

public abstract class BaseBeatmapFilterHandler<T> : IBeatmapFilterHandler where T : BaseBeatmapFilter
{
    /// <summary>
    /// The cast throws for a filter of another type, so a handler must be chosen by the filter's
    /// own type, as BeatmapFilterSystem does.
    /// </summary>
    public bool BaseMatches(BaseBeatmapFilter filter, BeatmapTemplate beatmap) => Matches((T)filter, beatmap);

    protected abstract bool Matches(T filter, BeatmapTemplate beatmap);

    /// <summary>Whether any of the wanted ids was found. If none is wanted, everything matches.</summary>
    protected static bool IdsIntersect(uint[] wanted, uint[]? found) =>
        wanted.Length == 0 || found != null && Arrays.ContainsAnyFrom(wanted, found);
}

/// <summary>Matches songs that pass at least one of the inner filters. Without any, nothing matches.</summary>
public sealed class AnyOfBeatmapFilterHandler : BaseBeatmapFilterHandler<AnyOfBeatmapFilter>
{
    [Inject] readonly BeatmapFilterSystem filterSystem = null!;

    protected override bool Matches(AnyOfBeatmapFilter filter, BeatmapTemplate beatmap) =>
        Array.Exists(filter.anyOf, part => filterSystem.Matches(part, beatmap));
}

public sealed class GenreBeatmapFilterHandler : BaseBeatmapFilterHandler<GenreBeatmapFilter>
{
    /// <summary>
    /// A beatmap without a Song has no tags, so it passes only if the filter names no genre.
    /// </summary>
    protected override bool Matches(GenreBeatmapFilter filter, BeatmapTemplate beatmap) =>
        IdsIntersect(filter.genres_id, beatmap.Song?.GenreTags_id);
}

public sealed class BeatmapGroupFilterHandler : BaseBeatmapFilterHandler<BeatmapGroupFilter>
{
    protected override bool Matches(BeatmapGroupFilter filter, BeatmapTemplate beatmap) =>
        IdsIntersect(filter.groups_id, beatmap.Song?.Groups_id);
}

public sealed class CuratedBeatmapsFilterHandler : BaseBeatmapFilterHandler<CuratedBeatmapsFilter>
{
    protected override bool Matches(CuratedBeatmapsFilter filter, BeatmapTemplate beatmap) =>
        IdsIntersect(filter.beatmaps_id, [beatmap.id]);
}

public sealed class DifficultyBeatmapFilterHandler : BaseBeatmapFilterHandler<DifficultyBeatmapFilter>
{
    [Inject] readonly UserCurrencies currencies = null!;
    [Inject] readonly Requirements requirements = null!;

    /// <summary>Whether each difficulty is unlocked. Cleared when the player's stars change, since they unlock difficulties.</summary>
    readonly Dictionary<uint, bool> unlockedById = [];
    /// <summary>
    /// Null until the first check, so that it differs from any number of stars.
    /// </summary>
    int? starsOfUnlocked;

    protected override bool Matches(DifficultyBeatmapFilter filter, BeatmapTemplate beatmap)
    {
        var difficulty = beatmap.GetDifficulty();
        if (filter.difficilities_id.Length > 0 && (difficulty == null || !filter.difficilities_id.Contains(difficulty.id))) return false;
        // A beatmap without a difficulty can pass only with Any; it counts neither as unlocked nor
        // as locked.
        return filter.unlockedOnly == YesNoAny.Any
            || difficulty != null && ComparisonUtils.Matches(filter.unlockedOnly, IsUnlocked(difficulty));
    }

    bool IsUnlocked(SongDifficulty difficulty)
    {
        var stars = currencies.ActualStarCurrencyAmount;
        // Must come before the lookup. If answers were stored at 10 stars and the player now has
        // 12, they are dropped and worked out again when asked for.
        if (stars != starsOfUnlocked) unlockedById.Clear();
        starsOfUnlocked = stars;
        if (!unlockedById.TryGetValue(difficulty.id, out var unlocked))
            unlockedById[difficulty.id] = unlocked = requirements.IsRequirementsMet(
                difficulty.GetGameDifficultyTemplate()?.campaignUnlockRequirement);
        return unlocked;
    }
}
