namespace Kestrine.Rules.Player;

/// <summary>
/// Messages from friends who have beaten the player's score on a song. A brag is settled when the player beats the friend's score.
/// </summary>
public sealed class UserFriendBrags(MyProfileTO profileTO)
{
    [Inject] readonly GameConfig gameConfig = null!;
    [Inject] readonly UserBeatmaps userBeatmaps = null!;
    [Inject] readonly CampaignSongsSystem campaignSongs = null!;
    [Inject] readonly IMorvicTime time = null!;
    [Inject] readonly KestrineTime gameTime = null!;

    public MyProfileTO RootTO => profileTO;
    public FriendBragsTO Data { get; } = profileTO.friendBrags ??= new(profileTO.Root);

    public bool TestBragExists(FriendBragTO brag) => Get(brag.id) != null;

    public FriendBragTO? Get(string? id) => Data.Brags.Find(brag => brag.id == id);

    /// <summary>Returns the brags about a song, without those that the player has already beaten.</summary>
    public List<FriendBragTO> GetForSong(BeatmapTemplate? beatmap) =>
        beatmap == null ? [] : Data.Brags.FindAll(brag => !brag.beaten && brag.beatmap_id == beatmap.id);

    /// <summary>
    /// Whether neither the player nor the friend can beat the other any more, since both have reached the song's highest possible score.
    /// </summary>
    public bool IsPermanentTie(FriendBragTO brag) =>
        userBeatmaps.GetOwnedBeatmap(brag.beatmap)?.HighestScore?.absoluteScore is { } best && brag.scoreToBeat?.absoluteScore >= best
            && best >= GradingSystem.GetAbsoluteMaxScoreForDifficulty(gameConfig, brag.beatmap.GetDifficulty());

    public List<BeatmapTemplate> GetBeatmapsFromActiveChallenges() =>
        [.. Data.Brags.Select(brag => brag.beatmap).OfType<BeatmapTemplate>().Distinct()];

    public void AddBrag(FriendBragTO brag)
    {
        if (!TestBragExists(brag)) Data.Brags.Add(brag);
    }

    /// <summary>Drops brags on songs that the player can't play.</summary>
    public void Cmd_EnsureAllBragsAreValid() =>
        Data.Brags.RemoveAll(brag => !campaignSongs.IsUserPlayable(brag.beatmap) || !userBeatmaps.IsOwned(brag.beatmap));

    public void Cmd_RemoveBeatenBrags() => Data.Brags.RemoveAll(brag => brag.beaten);

    /// <summary>Removes old brags if there are too many.</summary>
    public void Cmd_SanitiseBragsOnSessionStart(int triggerRemovalAfterBrags, int expireBragsAfterDays)
    {
        if (Data.Brags.Count > triggerRemovalAfterBrags)
            Data.Brags.RemoveAll(brag => (time.ExecutionTimestamp - brag.date).TotalDays > expireBragsAfterDays);
    }

    /// <summary>Whether the player may still tell friends about a result on the song.</summary>
    public bool IsBragStillValid(BeatmapTO beatmap) => gameTime.Timestamp <= (beatmap.BragState?.expireTime ?? default);

    public DateTime GenerateBragExpireTime() => gameTime.Timestamp + gameConfig.FriendBragSettings.BragDuration;
}
