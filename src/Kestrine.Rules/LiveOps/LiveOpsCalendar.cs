namespace Kestrine.Rules.LiveOps;

/// <summary>
/// Repeats the authored seasons and events for ever. Each repetition has its fixed dates and number, whenever the game is started. Song
/// shuffle events are copied unchanged, since they have a repetition of their own. If a showdown doesn't name its songs, all songs of the
/// game take turns.
/// </summary>
public static class LiveOpsCalendar
{
    /// <summary>
    /// If one of the player's own songs replaces a day's first song, it is chosen from this many: those that the player got first. Later
    /// songs aren't considered, so that the choice is the same in each session.
    /// </summary>
    const int FirstSongs = 3;
    /// <summary>
    /// How far ahead seasons and events are created. This happens once a session, and a player may leave the game open for long.
    /// </summary>
    static readonly TimeSpan ahead = TimeSpan.FromDays(365);

    public static LiveOpsSeasonConfig CreateSeasons(LiveOpsSeasonConfig authored, DateTime now, MyProfileTO? player = null) => new()
    {
        version = authored.version,
        Seasons = [.. LiveOpsRounds.Find(authored.Seasons, FindEnd(now, player)).Select(static (run, index) =>
        {
            var season = (LiveOpsSeasonTemplate)run.Row.DeepCopy();
            season.id = run.Id;
            season.idLabel = run.Label;
            season.startTime = run.Start;
            season.endTime = run.End;
            season.seasonNumber = index + 1;
            return season;
        })],
    };

    /// <param name="beatmaps">The songs of the live configuration.</param>
    public static LiveOpsEventConfig CreateEvents(LiveOpsEventConfig authored, IEnumerable<BeatmapTemplate> beatmaps, DateTime now,
        MyProfileTO? player = null)
    {
        var end = FindEnd(now, player);
        LiveOpsEventConfig created = new()
        {
            version = authored.version, nextEventId = authored.nextEventId,
            LiveOpsEvents = [.. authored.LiveOpsEvents.GroupBy(static row => row.GetType()).SelectMany(kind => CreateKind(kind, end))],
        };
        FillInSongs(created.LiveOpsEvents.OfType<LiveOpsLeaderboardEventTemplate>(), beatmaps, player);
        return created;
    }

    /// <summary>
    /// Returns the time up to which seasons and events are created. Adds the time that a developer has skipped, which may be more than the
    /// usual span.
    /// </summary>
    static DateTime FindEnd(DateTime now, MyProfileTO? player) => now + (player?.debugData?.debug_TimeSpanOffset ?? default) + ahead;

    static IEnumerable<BaseLiveOpsEventTemplate> CreateKind(IEnumerable<BaseLiveOpsEventTemplate> kind, DateTime until) =>
        kind.First() is LiveOpsSongShuffleEventTemplate ? kind.Select(static row => (BaseLiveOpsEventTemplate)row.DeepCopy())
        : LiveOpsRounds.Find(kind, until).Select(static run =>
        {
            var template = (BaseLiveOpsEventTemplate)run.Row.DeepCopy();
            template.id = run.Id;
            template.idLabel = run.Label;
            template.startTime = run.Start;
            template.endTime = run.End;
            return template;
        });

    /// <summary>
    /// Chooses songs for showdowns that don't name them. All songs are used one after another, and with another difficulty in the next
    /// round. No player has to buy a song to take part: if they hadn't won a day's first song before the showdown began, it is replaced by
    /// one of their own songs.
    /// </summary>
    static void FillInSongs(
        IEnumerable<LiveOpsLeaderboardEventTemplate> showdowns, IEnumerable<BeatmapTemplate> beatmaps, MyProfileTO? player)
    {
        // The player's songs, in the order in which the player got them.
        uint[] owned = [.. (player?.beatmaps?.beatmaps ?? []).Select(ownedBeatmap => ownedBeatmap.template_id).OfType<uint>()];
        var running = player?.subProfileTOs.OfType<PlayerLiveOpsEventsTO>().FirstOrDefault()?.activeEvents ?? [];

        var all = beatmaps.Where(
            beatmap => beatmap.IsInCampaign() && beatmap.IsApproved() && beatmap.GetBeatmapType() == BeatmapVariantType.Regular).ToArray();
        if (all.Length == 0) return;
        var bySong = all.GroupBy(beatmap => beatmap.Song_id).Select(group => group.ToArray()).ToArray();
        BeatmapTemplate[] first = [.. owned.Select(id => Array.Find(all, beatmap => beatmap.id == id)).OfType<BeatmapTemplate>()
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
                    var (round, song) = Math.DivRem(turn++, bySong.Length);
                    place.beatmap = bySong[song][(song + round) % bySong[song].Length];
                }

                day++;
                if (open.Length == 0 || won.Contains(open[0].beatmap!.id)) continue;
                // Prefers a song that isn't among the day's songs yet, not even with another difficulty.
                var own = first.Select((_, i) => first[(day + i) % first.Length]).Except(segment.beatmaps.Select(place => place.beatmap!))
                    .MinBy(beatmap => segment.beatmaps.Count(place => place != open[0] && place.beatmap!.Song_id == beatmap.Song_id));
                if (own != null) open[0].beatmap = own;
            }
        }
    }
}
