namespace Kestrine.Rules.Songs;

public sealed partial class BeatmapWeightingProcessor
{
    /// <summary>
    /// Limits how many songs of each difficulty a venue has. Surplus songs move to the start of the next venue with room for them. The
    /// device and the server must get the same result, since both sort campaigns with this method.
    /// </summary>
    public void EnsureMaxDifficultyCountsAreMetPerVenue(List<BeatmapTemplate> beatmapTemplates)
    {
        if (beatmapTemplates.Count == 0) return;
        List<(uint Difficulty, Queue<BeatmapTemplate> Songs)> waiting = [];
        Dictionary<uint, int> limits = [], counts = [];
        var position = 0;
        var venueEnd = 0;
        var venueIndex = -1;

        while (true)
        {
            while (position >= venueEnd)
            {
                venueIndex++;
                var venue = venueIndex < sortedVenues.Count ? sortedVenues[venueIndex] : null;
                if (venue != null)
                {
                    venueEnd = venue.numCampaignSongs;
                    limits = GetLimits(venue);
                }
                counts.Clear();
                foreach ((var difficulty, var beatmaps) in waiting)
                {
                    var start = position;
                    for (var left = limits.GetValueOrDefault(difficulty, int.MaxValue); left > 0 && beatmaps.Count > 0; left--)
                        beatmapTemplates.Insert(position++, beatmaps.Dequeue());
                    counts[difficulty] = position - start;
                }
                // After the last venue, songs for which no venue had room are left out.
                if (venue == null) return;
            }

            if (position >= beatmapTemplates.Count)
            {
                foreach ((_, var beatmaps) in waiting) beatmapTemplates.AddRange(beatmaps);
                return;
            }

            var beatmap = beatmapTemplates[position];
            if (beatmap.GetDifficulty()?.id is not { } id)
            {
                position++;
                continue;
            }
            var count = counts.GetValueOrDefault(id);
            if (count < limits.GetValueOrDefault(id, int.MaxValue))
            {
                counts[id] = count + 1;
                position++;
                continue;
            }

            beatmapTemplates.RemoveAt(position);
            var index = waiting.FindIndex(entry => entry.Difficulty == id);
            if (index < 0)
            {
                index = waiting.Count;
                waiting.Add((id, []));
            }
            waiting[index].Songs.Enqueue(beatmap);
        }
    }

    static Dictionary<uint, int> GetLimits(VenueTemplate venue)
    {
        Dictionary<uint, int> limits = [];
        foreach (var limit in venue.maxDifficultyCounts)
            if (limit.Difficulty_id is { } difficulty) limits[difficulty] = MorvicMath.RoundToInt(limit.Value);
        return limits;
    }
}
