namespace Kestrine.Rules.Player;

/// <summary>Friends who beat the player's score on a song, and said so. Beating them back settles it.</summary>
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

    /// <summary>The brags on a song that the player hasn't beaten yet.</summary>
    public List<FriendBragTO> GetForSong(BeatmapTemplate? beatmap) =>
        beatmap == null ? [] : Data.Brags.FindAll(brag => !brag.beaten && brag.beatmap_id == beatmap.id);

    /// <summary>Whether neither can beat the other any more, since both have reached the song's highest possible score.</summary>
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

    /// <summary>Removes old brags once there are many.</summary>
    public void Cmd_SanitiseBragsOnSessionStart(int triggerRemovalAfterBrags, int expireBragsAfterDays)
    {
        if (Data.Brags.Count > triggerRemovalAfterBrags)
            Data.Brags.RemoveAll(brag => (time.ExecutionTimestamp - brag.date).TotalDays > expireBragsAfterDays);
    }

    /// <summary>Whether the player may still tell friends about a result on the song.</summary>
    public bool IsBragStillValid(BeatmapTO owned) => gameTime.Timestamp <= (owned.BragState?.expireTime ?? default);

    public DateTime GenerateBragExpireTime() => gameTime.Timestamp + gameConfig.FriendBragSettings.BragDuration;
}
