namespace Kestrine.Rules.Songs;

/// <summary>Finds songs in rewards that may no longer be given, and removes them.</summary>
public sealed class SongLegalStatusUtils
{
    /// <param name="InvalidBeatmapIds">The songs that may not be given. A song that was found twice is listed twice.</param>
    /// <param name="SanitisedRewardList">The checked reward templates without those that give these songs.</param>
    /// <param name="SanitisedRewardTOList">The checked stored rewards without those that give these songs.</param>
    public sealed record LegalStateResult(
        List<uint> InvalidBeatmapIds, List<BaseRewardTemplate>? SanitisedRewardList, List<BaseRewardTO>? SanitisedRewardTOList)
    {
        public int ErrorCode => ErrorCodes.SongLegalStateDisabled;
        public string ErrorMessage => "Reward list contains removed beatmaps: " + string.Concat(InvalidBeatmapIds.Select(id => id + ", "));
    }

    [Inject] readonly SongConfig songConfig = null!;
    [Inject] readonly CampaignSongsSystem campaignSongs = null!;

    /// <summary>Returns null if all songs may be given.</summary>
    public LegalStateResult? CheckRewardsLegalState(BaseRewardCollectionTemplate? rewards)
    {
        List<uint> withdrawn = [];
        var allowed = rewards?.Rewards.Where(reward => reward switch
        {
            BeatmapRewardTemplate song => CheckSong(song.Beatmap_id, withdrawn),
            FeaturedSongRewardTemplate { BeatmapPicker: { } picker } =>
                CountWithdrawn(picker.SelectionGroups.SelectMany(group => group.CuratedSongs_id), withdrawn) == 0,
            _ => true,
        }).ToList();
        return withdrawn.Count == 0 ? null : new(withdrawn, allowed, null);
    }

    /// <summary>
    /// Returns null if all songs may be given. Songs that may not be given are also removed from the boxes and selections inside the
    /// rewards.
    /// </summary>
    public LegalStateResult? CheckRewardsTOLegalState(BaseRewardCollectionTO? rewards)
    {
        List<uint> withdrawn = [];
        var allowed = rewards?.Rewards.Where(reward => reward switch
        {
            BeatmapRewardTO song => CheckSong(song.Beatmap_id, withdrawn),
            GachaBoxRewardTO { GachaBox.beatmapSelection: { } selection } => Clean(selection, withdrawn),
            FeaturedSongRewardTO featured => featured.BeatmapSelection is { } selection && Clean(selection, withdrawn),
            LiveOpsBundleRewardTO bundle => Clean(bundle, withdrawn),
            _ => true,
        }).ToList();
        return withdrawn.Count == 0 ? null : new(withdrawn, null, allowed);
    }

    /// <summary>
    /// Removes from a bundle all songs that may not be given. The bundle's boxes stay, even if they become empty. If the player chooses a
    /// song from a box, that song is checked later.
    /// </summary>
    bool Clean(LiveOpsBundleRewardTO bundle, List<uint> withdrawn)
    {
        bundle.rewards.RemoveAll(reward =>
        {
            if (reward is GachaBoxRewardTO { GachaBox.beatmapSelection: { beatmapsAreOptions: false } selection })
                Clean(selection, withdrawn);
            return reward == null || reward is BeatmapRewardTO song && !CheckSong(song.Beatmap_id, withdrawn);
        });
        return bundle.rewards.Count > 0;
    }

    /// <returns>Whether any song is left.</returns>
    bool Clean(BeatmapSelectionTO selection, List<uint> withdrawn)
    {
        if (CountWithdrawn(selection.beatmaps_id, withdrawn) > 0)
            selection.beatmaps = selection.beatmaps.FindAll(beatmap => !campaignSongs.ShouldCompensate(beatmap));
        return selection.beatmaps.Count > 0;
    }

    int CountWithdrawn(IEnumerable<uint> beatmapIds, List<uint> withdrawn) => beatmapIds.Count(id => !CheckSong(id, withdrawn));

    /// <summary>Returns whether the song may be given. If not, it is added to the withdrawn ones.</summary>
    bool CheckSong(uint? beatmapId, List<uint> withdrawn)
    {
        if (beatmapId is not { } id || !campaignSongs.ShouldCompensate(songConfig.GetBeatmapById(id))) return true;
        withdrawn.Add(id);
        return false;
    }
}
