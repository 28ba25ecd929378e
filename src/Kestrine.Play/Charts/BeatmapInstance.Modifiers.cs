/*
 * Builds this play's own copies of the chart's height and hit-time multipliers and its star
 * thresholds, then lays the active override template over them. Refresh calls
 * SetupModifiersAndStars, which copies the lists, fills the star dictionary and only then calls
 * ApplyOverride, because an override changes entries that must already exist. The class's lookups
 * by beat and by star read the results, and GetBeatmapOverridableInfo prints them.
 */
using System.Globalization;

namespace Kestrine.Play.Charts;

public sealed partial class BeatmapInstance
{
    const string Channel = "Game";

    void SetupModifiersAndStars()
    {
        // Creates new collections, since other objects may still use the old ones.
        StarMilestoneDataForStarIndex = [];
        NumBeatsInHeightMultipliers = [];
        MaxHitTimeOffsetMultipliers = [];
        if (BeatmapTemplate == null) return;
        // The entries are deep copies because ApplyOverride writes to their Multiplier. With
        // shared entries, an override would change the chart itself and leak into later plays.
        NumBeatsInHeightMultipliers.AddRange(
            BeatmapTemplate.GetNumBeatsInHeightModifiers().Select(entry => (BeatmapNumBeatsInHeightMultiplier)entry.DeepCopy()));
        MaxHitTimeOffsetMultipliers.AddRange(
            BeatmapTemplate.GetMaxHitTimeOffsetMultipliers().Select(entry => (BeatmapMaxHitTimeOffsetMultiplier)entry.DeepCopy()));

        if (BeatmapTemplate.GetStarMilestonesForDifficulty(gameConfigHandle.Data) is { } milestones)
            for (var i = 0; i < milestones.Length; i++)
            {
                // The keys run from 0 without gaps. ApplyOverride relies on this when it counts up
                // to the dictionary's Count.
                StarMilestoneDataForStarIndex[i] = new(milestones[i]);
                SetThresholds(i, milestones[i].ThresholdModifier);
            }
        else Logger.ErrorCh(Channel, ErrorCodes.RhythmGameNoStarDataForDifficulty, "No star milestone data for difficulty.");

        Logger.LogCh(Channel, "BeatmapOverrideTemplate:", ActiveOverrideTemplate?.id ?? "NULL");
        // Override rows are matched by difficulty, so a chart without a difficulty keeps its own
        // values. Any beatmap type other than Regular uses the Deluxe rows.
        if (ActiveOverrideTemplate != null && BeatmapTemplate.GetDifficulty() is { } difficulty)
            ApplyOverride(ActiveOverrideTemplate, difficulty.id, BeatmapTemplate.GetBeatmapType() == BeatmapVariantType.Regular);
    }

    void ApplyOverride(BeatmapOverrideTemplate overrides, uint difficulty, bool isStandard)
    {
        // If several rows name the same difficulty, the first one wins.
        var travel = (isStandard ? overrides.NumBeatsInHeightModifierOverridesStandard : overrides.NumBeatsInHeightModifierOverridesDeluxe)
            .FirstOrDefault(entry => entry.Difficulty?.id == difficulty);
        if (CanReplace(travel?.NumBeatsInHeightModifiers, NumBeatsInHeightMultipliers.Count, "NumBeatsInHeightModifiers"))
            for (var i = 0; i < NumBeatsInHeightMultipliers.Count; i++)
                NumBeatsInHeightMultipliers[i].Multiplier = travel!.NumBeatsInHeightModifiers[i];

        var windows =
            (isStandard ? overrides.MaxHitTimeOffsetMultiplierOverridesStandard : overrides.MaxHitTimeOffsetMultiplierOverridesDeluxe)
            .FirstOrDefault(entry => entry.Difficulty?.id == difficulty);
        if (CanReplace(windows?.MaxHitTimeOffsetMultipliers, MaxHitTimeOffsetMultipliers.Count, "MaxHitTimeOffsetMultipliers"))
            for (var i = 0; i < MaxHitTimeOffsetMultipliers.Count; i++)
                MaxHitTimeOffsetMultipliers[i].Multiplier = windows!.MaxHitTimeOffsetMultipliers[i];

        var thresholds = (isStandard ? overrides.ThresholdModifierOverridesStandard : overrides.ThresholdModifierOverridesDeluxe)
            .FirstOrDefault(entry => entry.Difficulty?.id == difficulty);
        // Without a row for this difficulty, the thresholds copied from the chart stay. With a
        // row, every star is replaced: if the chart has five stars and the row covers three, stars
        // 3 and 4 end up with no thresholds, and GetTargetOffsetMultiplier returns 1 for them.
        if (thresholds == null) return;
        for (var i = 0; i < StarMilestoneDataForStarIndex.Count; i++)
            SetThresholds(i, i < thresholds.StarMilestones.Length ? thresholds.StarMilestones[i].ThresholdModifiers : []);
    }

    /// <summary>
    /// Override values are paired with the chart's entries by position, so they apply as a whole or
    /// not at all. Three values for four entries log a warning and leave all four entries
    /// unchanged.
    /// </summary>
    static bool CanReplace(float[]? values, int count, string name)
    {
        // Null or empty means that nothing is overridden, which is normal and therefore not
        // logged.
        if (values is not { Length: > 0 }) return false;
        if (values.Length != count) Logger.WarnCh(Channel, "Beatmap Modifier Override has incorrect sized " + name);
        return values.Length == count;
    }

    void SetThresholds(int star, FloatForScoreType[] modifiers)
    {
        var thresholds = StarMilestoneDataForStarIndex[star].ThresholdModifierForScoreType;
        // Clearing first makes an override replace the chart's thresholds instead of merging with
        // them.
        thresholds.Clear();
        foreach (var modifier in modifiers) thresholds[modifier.ScoreType] = modifier.Value;
    }

    /// <summary>Returns a text for developers with the values that can be overridden, as they apply to this play.</summary>
    public string GetBeatmapOverridableInfo()
    {
        // The invariant culture keeps the decimal point apart from the separating comma. With a
        // decimal comma, 1.5 and 2 would read as 1,5,2.
        static string Join(IEnumerable<float> values) =>
            string.Join(',', values.Select(value => value.ToString(CultureInfo.InvariantCulture)));
        // The stars are sorted because a dictionary guarantees no order. Each line, including the
        // last, ends with a line feed.
        return string.Concat(new[]
        {
            $"NumBeatsInHeightMultipliers:[{Join(NumBeatsInHeightMultipliers.Select(entry => entry.Multiplier))}]",
            $"MaxHitTimeOffsetMultipliers:[{Join(MaxHitTimeOffsetMultipliers.Select(entry => entry.Multiplier))}]",
            "StarMilestoneDataForStarIndex:",
        }.Concat(StarMilestoneDataForStarIndex.OrderBy(star => star.Key)
            .Select(star => $"  StarIndex:{star.Key} " + DescribeThresholds(star.Value)))
            .Select(line => line + "\n"));
    }

    static string DescribeThresholds(StarMilestoneData star)
    {
        if (star.ThresholdModifierForScoreType.Count == 0) return "[No threshold modifiers]";
        var thresholds = star.ThresholdModifierForScoreType
            .Select(entry => FormattableString.Invariant($"{entry.Key}=>{entry.Value:0.00}"));
        return $"[{string.Join(", ", thresholds)}]";
    }
}
