namespace Kestrine.Rules.Songs;

public sealed partial class UserBeatmaps
{
    public BeatmapScore CalculateTotalSongsScore(BeatmapVariantType type) => CalculateTotalSongsScore(gameConfig.Root, Songs, type);

    public static BeatmapScore CalculateTotalSongsScore(TesselRoot root, IEnumerable<BeatmapTO> songs, BeatmapVariantType type)
    {
        BeatmapScore total = new(root);
        foreach (var song in songs)
        {
            if (song.template == null || song.template.GetBeatmapType() != type || song.HighestScore is not { } score) continue;
            total.normalizedScore += score.normalizedScore;
            total.absoluteScore += score.absoluteScore;
        }
        return total;
    }

    /// <summary>The total score of any player's profile. Songs that are banned in that player's country don't count.</summary>
    public static BeatmapScore CalculateTotalSongsScoreFromProfile(MyProfileTO profile, BeatmapVariantType type)
    {
        if (profile.beatmaps is not { } songs) return new(profile.Root);
        var location = profile.location?.activeLocalisedCampaignData?.baseLocation ?? "";
        var counted = songs.beatmaps.Where(song => !BeatmapWeightingProcessor.IsBanned(song.template?.Song?.banGroup, location))
            .Concat(songs.disabledBeatmaps.Where(song => song.template?.Song is { banGroup: null }));
        return CalculateTotalSongsScore(profile.Root, counted, type);
    }

    /// <summary>Returns the numbers by which device and server check that they have the same collection of songs.</summary>
    public void PopulateValidationNumbers(out int numOwnedSongs, out double totalSongScore, out BeatmapTemplate? lastSong)
    {
        numOwnedSongs = Songs.Count;
        totalSongScore = Songs.Sum(song => (double)(song.HighestScore?.absoluteScore ?? 0));
        lastSong = Songs.LastOrDefault()?.template;
    }

    public void ResetAllScoring(BeatmapTO beatmapTO)
    {
        beatmapTO.HighestCheckpoint = beatmapTO.HighestStreak = beatmapTO.PlayedCount = 0;
        beatmapTO.BragState = new(Data.Root);
        beatmapTO.HighestScore = new(Data.Root);
        beatmapTO.HighestGrade = null;
        beatmapTO.NormalizedLifetimeScore = beatmapTO.AbsoluteLifetimeScore = 0;
    }

    /// <summary>Notes the version of the song's chart. Returns whether the results were made on another one.</summary>
    public static bool HandleBeatmapVersionChange(BeatmapTO? beatmapTO)
    {
        if (beatmapTO?.template is not { } beatmap || beatmapTO.Version == beatmap.GetVersion()) return false;
        beatmapTO.Version = beatmap.GetVersion();
        return true;
    }
}
