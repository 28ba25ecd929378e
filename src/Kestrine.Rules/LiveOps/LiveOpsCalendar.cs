namespace Kestrine.Rules.LiveOps;

/// <summary>
/// Makes seasons and events go on for ever. What is authored is one round: a few seasons, the showdowns of some weeks. Rounds follow each
/// other from the first day on, so each has its fixed dates and numbers, whenever the game is started. An event that repeats by itself
/// stays one. Showdowns may leave their songs open: then all songs of the game take turns.
/// </summary>
public static class LiveOpsCalendar
{
    const int DaysPerWeek = 7;
    /// <summary>Of the player's own songs only the first ones are put in front, which are the same in each session.</summary>
    const int FirstSongs = 3;
    /// <summary>All of it is made once a session, and somebody may leave the game open for long.</summary>
    static readonly TimeSpan ahead = TimeSpan.FromDays(365);

    public static LiveOpsSeasonConfig CreateSeasons(LiveOpsSeasonConfig authored, DateTime now) => new()
    {
        version = authored.version,
        Seasons = [.. Repeat(authored.Seasons, season => season.startTime, season => season.endTime, now, (season, index, shift) =>
        {
            season.id = authored.Seasons[0].id + (uint)index;
            season.idLabel += $"-{index + 1}";
            season.seasonNumber = index + 1;
            (season.startTime, season.endTime) = (season.startTime + shift, season.endTime + shift);
        })],
    };

    /// <param name="songs">Of the live configuration.</param>
    public static LiveOpsEventConfig CreateEvents(LiveOpsEventConfig authored, IEnumerable<BeatmapTemplate> songs, DateTime now,
        MyProfileTO? player = null)
    {
        LiveOpsEventConfig created = new()
        {
            version = authored.version, nextEventId = authored.nextEventId,
            LiveOpsEvents =
                [.. authored.LiveOpsEvents.GroupBy(template => template.GetType()).SelectMany(kind => RepeatKind([.. kind], now))],
        };
        FillInSongs(created.LiveOpsEvents.OfType<LiveOpsLeaderboardEventTemplate>(), songs, player);
        return created;
    }

    static IEnumerable<BaseLiveOpsEventTemplate> RepeatKind(BaseLiveOpsEventTemplate[] round, DateTime now) =>
        round[0] is LiveOpsSongShuffleEventTemplate ? round.Select(template => (BaseLiveOpsEventTemplate)template.DeepCopy())
        : Repeat(round, template => template.startTime, template => template.endTime, now, (template, index, shift) =>
        {
            template.id = round[0].id + (uint)index;
            template.idLabel += $"-{index + 1}";
            (template.startTime, template.endTime) = (template.startTime + shift, template.endTime + shift);
        });

    /// <summary>
    /// Neighbours are different songs; when all have had their turn, each comes back with another difficulty. Nobody has to buy a song to
    /// take part: who hadn't won a day's first song before the showdown began finds one of their own in its place.
    /// </summary>
    static void FillInSongs(
        IEnumerable<LiveOpsLeaderboardEventTemplate> showdowns, IEnumerable<BeatmapTemplate> songs, MyProfileTO? player)
    {
        // In the order in which they came.
        uint[] owned = [.. (player?.beatmaps?.beatmaps ?? []).Select(song => song.template_id).OfType<uint>()];
        var running = player?.subProfileTOs.OfType<PlayerLiveOpsEventsTO>().FirstOrDefault()?.activeEvents ?? [];
        var all = songs.Where(
            beatmap => beatmap.IsInCampaign() && beatmap.IsApproved() && beatmap.GetBeatmapType() == BeatmapVariantType.Regular).ToArray();
        if (all.Length == 0) return;
        var charts = all.GroupBy(beatmap => beatmap.Song_id).Select(song => song.ToArray()).ToArray();
        BeatmapTemplate[] first = [.. owned.Select(id => Array.Find(all, chart => chart.id == id)).OfType<BeatmapTemplate>()
            .Take(FirstSongs)];
        int turn = 0, day = 0;
        foreach (var showdown in showdowns)
        {
            var record = running.OfType<LiveOpsLeaderboardEventTO>().FirstOrDefault(record => record.game_id == showdown.id);
            showdown.songsAtStart = record?.songsAtStart ?? owned.Length;
            var won = owned.Take(showdown.songsAtStart);
            foreach (var segment in showdown.segments)
            {
                var open = Array.FindAll(segment.beatmaps, place => place.beatmap_id == null);
                foreach (var place in open)
                {
                    var song = charts[turn % charts.Length];
                    place.beatmap = song[turn / charts.Length % song.Length];
                    turn++;
                }
                day++;
                if (open.Length == 0 || won.Contains(open[0].beatmap!.id)) continue;
                // The day may have the same song with another difficulty.
                var own = first.Select((_, i) => first[(day + i) % first.Length]).Except(segment.beatmaps.Select(place => place.beatmap!))
                    .MinBy(chart => segment.beatmaps.Count(place => place != open[0] && place.beatmap!.Song_id == chart.Song_id));
                if (own != null) open[0].beatmap = own;
            }
        }
    }

    /// <param name="place">Gives a copy its number, counted from 0, and its dates.</param>
    static IEnumerable<T> Repeat<T>(T[] round, Func<T, DateTime> getStart, Func<T, DateTime> getEnd, DateTime now,
        Action<T, int, TimeSpan> place) where T : TesselItem
    {
        if (round.Length == 0) yield break;
        var weeks = Math.Max(1, Math.Ceiling((round.Max(getEnd) - getStart(round[0])).TotalDays / DaysPerWeek));
        for (var index = 0; ; index++)
        {
            var original = round[index % round.Length];
            var shift = TimeSpan.FromDays(index / round.Length * weeks * DaysPerWeek);
            if (getStart(original) + shift > now + ahead) yield break;
            var copy = (T)original.DeepCopy();
            place(copy, index, shift);
            yield return copy;
        }
    }
}
