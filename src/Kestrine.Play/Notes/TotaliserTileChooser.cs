namespace Kestrine.Play.Notes;

/// <summary>
/// Chooses the notes that carry an event's tiles. Some tiles are placed alone and others in groups, with a distance between them. Each part
/// of the song between two checkpoints has its own number of tiles.
/// </summary>
sealed class TotaliserTileChooser(LiveOpsTotaliserEventSettings settings, MorvicRandom random)
{
    const int Spacing = 3;
    const double GroupStartDistance = 0.05;

    public void Choose(List<Interaction> interactions)
    {
        List<List<Interaction>> stages = [[]];
        foreach (var interaction in interactions.Skip(1))
            if (interaction.IsCheckpoint) stages.Add([]);
            else stages[^1].Add(interaction);
        // The notes after the last checkpoint carry no event tiles.
        if (stages.Count > 1) stages.RemoveAt(stages.Count - 1);

        var left = 0;
        for (int count = settings.tileCountsByStage.Length - 1, stage = stages.Count - 1; count >= 0 && stage >= 0; count--, stage--)
            left = Mark(
                stages[stage], left + random.Range(settings.tileCountsByStage[count].min, settings.tileCountsByStage[count].max + 1));
    }

    /// <summary>
    /// Lets notes between two checkpoints carry event tiles, <paramref name="count"/> in all. Returns how many of them found no note. The
    /// result is negative if there are too many tiles, since a hold counts as several.
    /// </summary>
    int Mark(List<Interaction> stage, int count)
    {
        List<Interaction> candidates = [.. stage.Where(interaction => !interaction.Info.Data.IsSwitchHold())];
        while (count > 0 && candidates.Count > 0)
        {
            int group = 1, index;
            if (settings.tileGroupingChance > 0 && random.Chance(settings.tileGroupingChance))
            {
                group = Math.Min(random.Range(settings.tileMinGrouppingCount, settings.tileMaxGrouppingCount), count);
                index = GetGroupStart(candidates, group);
            }
            else index = random.Range(0, candidates.Count);

            while (group > 0 && index < candidates.Count)
            {
                var interaction = candidates[index];
                candidates.RemoveAt(index);
                interaction.SetTotaliseEventTile();
                var weight = interaction is HoldInteraction ? Math.Max(1, settings.tapVsHoleTileScoreMultiplier) : 1;
                group -= weight;
                count -= weight;
            }
            candidates.RemoveRange(index, Math.Min(Spacing, candidates.Count - index));
            var before = Math.Min(Spacing, index);
            candidates.RemoveRange(index - before, before);
        }
        return count;
    }

    int GetGroupStart(List<Interaction> candidates, int group)
    {
        var start = random.Range(0, Math.Max(1, candidates.Count - group));
        for (var i = start; i > 0; i--)
            if (IsSafeStart(candidates, i)) return i;
        var safe = Enumerable.Range(0, candidates.Count).FirstOrDefault(i => IsSafeStart(candidates, i), -1);
        return safe < 0 ? start : safe;
    }

    /// <summary>Whether the note is a tap that has enough distance from the notes before and after it.</summary>
    static bool IsSafeStart(List<Interaction> candidates, int index)
    {
        bool IsFar(int other) => other < 0 || other >= candidates.Count
            || Math.Abs(candidates[other].UnmodifiedHitZoneStartTime - candidates[index].UnmodifiedHitZoneStartTime) >= GroupStartDistance;
        return candidates[index] is TapInteraction && IsFar(index - 1) && IsFar(index + 1);
    }
}
