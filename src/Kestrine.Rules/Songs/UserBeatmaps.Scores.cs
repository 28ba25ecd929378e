namespace Kestrine.Rules.Songs;

public sealed partial class UserBeatmaps
{
    public BeatmapScore CalculateTotalSongsScore(BeatmapVariantType type) => CalculateTotalSongsScore(gameConfig.Root, Songs, type);

    public static BeatmapScore CalculateTotalSongsScore(TesselRoot root, IEnumerable<BeatmapTO> ownedBeatmaps, BeatmapVariantType type)
    {
        BeatmapScore total = new(root);
        foreach (var owned in ownedBeatmaps)
        {
            if (owned.template == null || owned.template.GetBeatmapType() != type || owned.HighestScore is not { } score) continue;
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
        var counted = songs.beatmaps.Where(owned => !BeatmapWeightingProcessor.IsBanned(owned.template?.Song?.banGroup, location))
            .Concat(songs.disabledBeatmaps.Where(owned => owned.template?.Song is { banGroup: null }));
        return CalculateTotalSongsScore(profile.Root, counted, type);
    }

    /// <summary>Returns the numbers by which device and server check that they have the same collection of songs.</summary>
    public void PopulateValidationNumbers(out int numOwnedSongs, out double totalSongScore, out BeatmapTemplate? lastSong)
    {
        numOwnedSongs = Songs.Count;
        totalSongScore = Songs.Sum(owned => (double)(owned.HighestScore?.absoluteScore ?? 0));
        lastSong = Songs.LastOrDefault()?.template;
    }

    public void ResetAllScoring(BeatmapTO owned)
    {
        owned.HighestCheckpoint = 0;
        owned.HighestStreak = 0;
        owned.PlayedCount = 0;
        owned.BragState = new(Data.Root);
        owned.HighestScore = new(Data.Root);
        owned.HighestGrade = null;
        owned.NormalizedLifetimeScore = 0;
        owned.AbsoluteLifetimeScore = 0;
    }

    /// <summary>Stores the current version of the song's chart. Returns whether the player's results are from another version.</summary>
    public static bool HandleBeatmapVersionChange(BeatmapTO? owned)
    {
        if (owned?.template is not { } beatmap || owned.Version == beatmap.GetVersion()) return false;
        owned.Version = beatmap.GetVersion();
        return true;
    }
}
