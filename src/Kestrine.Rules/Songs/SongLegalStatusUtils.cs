namespace Kestrine.Rules.Songs;

/// <summary>Finds songs in rewards that players may no longer get, before the rewards are given, and takes them out.</summary>
public sealed class SongLegalStatusUtils
{
    /// <param name="InvalidBeatmapIds">The songs that were found. A song that was found twice is listed twice.</param>
    /// <param name="SanitisedRewardList">What may still be given of templates.</param>
    /// <param name="SanitisedRewardTOList">What may still be given of stored rewards.</param>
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
    /// Returns null if all songs may be given. Those that may not are also removed from the boxes and selections inside the rewards.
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
    /// A box in a bundle stays, however little is left in it. Where the player chooses a song, the choice is checked then.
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
