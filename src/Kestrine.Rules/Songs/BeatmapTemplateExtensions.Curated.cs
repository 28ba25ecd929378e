/*
 * Checks whether a song picked by hand may be used, and says why not.
 * CheckCuratedBeatmapValidityType finds the first rule that the song breaks.
 * CheckCuratedBeatmapValidity turns this into a result with a message, which AddErrorIfNecessary
 * can collect in a list.
 */
namespace Kestrine.Rules.Songs;

public static partial class BeatmapTemplateExtensions
{
    /// <summary>The result of checking a song that was selected by hand for an offer or a box.</summary>
    public enum BeatmapTemplateTestGameValidityResultType
    {
        /// <summary>
        /// Valid comes first and so has the value 0, which means that a default result isn't an
        /// error.
        /// </summary>
        Valid, Invalid_NullBeatmap, Invalid_NotApproved, Invalid_NotInGame, Invalid_HasBanGroup,
    }

    public readonly record struct BeatmapTemplateTestGameValidityResult(
        BeatmapTemplateTestGameValidityResultType Result, string? ErrorString)
    {
        public bool IsError => Result != BeatmapTemplateTestGameValidityResultType.Valid;

        public static BeatmapTemplateTestGameValidityResult CreateSuccess() => new(BeatmapTemplateTestGameValidityResultType.Valid, "");
        public static BeatmapTemplateTestGameValidityResult CreateFail(
            BeatmapTemplateTestGameValidityResultType type, string errorString) => new(type, errorString);

        /// <summary>
        /// The prefix "Box" and the error "Beatmap is null" give "Box Beatmap is null".
        /// </summary>
        public string GetError(string? prefix = null) => (string.IsNullOrEmpty(prefix) ? "" : prefix + " ") + ErrorString;

        public void AddErrorIfNecessary(string? prefix, List<string>? errors)
        {
            // Without a list, the error is dropped silently.
            if (IsError) errors?.Add(GetError(prefix));
        }
    }

    /// <param name="beatmapsInGame">The songs in the game. Null to accept others, too.</param>
    public static BeatmapTemplateTestGameValidityResultType CheckCuratedBeatmapValidityType(
        this BeatmapTemplate? beatmap, BeatmapUsageData? beatmapsInGame)
    {
        // The order decides which reason is reported if a song breaks several rules. Null has to
        // be ruled out first, since the later checks read the song.
        if (beatmap == null) return BeatmapTemplateTestGameValidityResultType.Invalid_NullBeatmap;
        if (!beatmap.IsApproved()) return BeatmapTemplateTestGameValidityResultType.Invalid_NotApproved;
        // Without beatmapsInGame the left side is null, which doesn't equal false, so the check is
        // passed over.
        if (beatmapsInGame?.HasBeatmap(beatmap) == false) return BeatmapTemplateTestGameValidityResultType.Invalid_NotInGame;
        // A beatmap without a Song also counts as having no ban group.
        return beatmap.Song?.banGroup == null
            ? BeatmapTemplateTestGameValidityResultType.Valid
            : BeatmapTemplateTestGameValidityResultType.Invalid_HasBanGroup;
    }

    public static BeatmapTemplateTestGameValidityResult CheckCuratedBeatmapValidity(
        this BeatmapTemplate? beatmap, BeatmapUsageData? beatmapsInGame)
    {
        var type = beatmap.CheckCuratedBeatmapValidityType(beatmapsInGame);
        // The last arm takes every type not named above it, so a new type needs its own arm, or it
        // is reported as a ban group.
        return type switch
        {
            BeatmapTemplateTestGameValidityResultType.Valid => BeatmapTemplateTestGameValidityResult.CreateSuccess(),
            BeatmapTemplateTestGameValidityResultType.Invalid_NullBeatmap =>
                BeatmapTemplateTestGameValidityResult.CreateFail(type, "Beatmap is null"),
            BeatmapTemplateTestGameValidityResultType.Invalid_NotApproved => Fail("is not approved"),
            BeatmapTemplateTestGameValidityResultType.Invalid_NotInGame => Fail("is not in the game"),
            _ => Fail("has a banGroup set. V1 of dynamic campaigns forbids this"),
        };

        BeatmapTemplateTestGameValidityResult Fail(string reason) =>
            BeatmapTemplateTestGameValidityResult.CreateFail(type, $"Beatmap [{beatmap?.idLabel}] {reason}");
    }
}
