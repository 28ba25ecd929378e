using Kestrine.Game.Commands;

namespace Kestrine.Screens.Shell;

/// <summary>Results that the game kept before players had a profile. They move into it once, and their songs with them.</summary>
static class EarlierResults
{
    public static void MoveTo(MorvicGameClient client, DeviceSettings deviceSettings)
    {
        var saved = deviceSettings.SongListResults.Value;
        if (saved.Length == 0) return;
        var userBeatmaps = client.DiContainer!.Resolve<UserBeatmaps>()!;
        foreach (var result in Read(saved))
        {
            if (result.template is not { } beatmap || result.HighestScore == null) continue;
            userBeatmaps.SubCmd_UnlockSong(beatmap, BeatmapRewardSource.FTUEStartingRewards, null, null);
            if (userBeatmaps.GetOwnedBeatmap(beatmap) is not { } owned) continue;
            (owned.HighestScore, owned.HighestGrade) = (result.HighestScore, result.HighestGrade);
            (owned.HighestCheckpoint, owned.HighestStreak, owned.PlayedCount) =
                (result.HighestCheckpoint, result.HighestStreak, result.PlayedCount);
        }
        client.ForceSave();
        deviceSettings.SongListResults.Value = "";
        deviceSettings.ForceSave();
    }

    static List<BeatmapTO> Read(string saved)
    {
        try { return ProtoItem.FromBytes<BeatmapsTO>(Convert.FromBase64String(saved), Config.GameConfigHandle.Root).beatmaps; }
        catch (Exception broken)
        {
            Logger.Warn("The results of earlier versions can't be read: " + broken.Message);
            // Kept under another name, so that they can still be repaired.
            Prefs.SetString("SongListResults.unreadable", saved);
            return [];
        }
    }
}
