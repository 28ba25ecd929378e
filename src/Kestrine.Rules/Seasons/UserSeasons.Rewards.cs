namespace Kestrine.Rules.Seasons;

// Each level has a reward for everybody, and one for those with the premium pass.
public sealed partial class UserSeasons
{
    public enum RewardType { Free = 0, Premium = 1 }

    public enum LevelStatus { Invalid = 0, NotReached = 1, CanClaim = 2, Claimed = 3 }

    /// <summary>Names one reward of a season.</summary>
    public readonly record struct LevelRewardPointer(LiveOpsSeasonTemplate? Season, int LevelIndex, RewardType RewardType)
    {
        public LiveOpsSeasonLevel? Level => Season.GetLevelByIndex(LevelIndex);
        public BaseRewardTemplate? GetReward() => Level.GetReward(RewardType);
        /// <summary>What the profile notes when it was claimed. Levels that have moved keep their number.</summary>
        public uint GetLevelIdForStorage() => Level is { migratedID: > 0 } level ? level.migratedID : (uint)LevelIndex;
    }

    SeasonRewardInfo? seasonRewards;

    /// <summary>All that the season gives. Worked out once a season.</summary>
    public SeasonRewardInfo SeasonRewards => seasonRewards ??= new(ActiveSeason, ActivePassLevels, FirstBonusLevel);
    public void ClearCache() => seasonRewards = null;

    public LevelRewardPointer CreateRewardPointer(int levelIndex, RewardType rewardType) => new(ActiveSeason, levelIndex, rewardType);

    public List<uint> GetClaimedListToUse(RewardType rewardType) => Data.ClaimedLevels(premium: rewardType == RewardType.Premium);
    public bool HasClaimed(LevelRewardPointer pointer) => GetClaimedListToUse(pointer.RewardType).Contains(pointer.GetLevelIdForStorage());

    public LevelStatus GetPassLevelStatus(LevelRewardPointer pointer)
    {
        if (pointer.GetReward() == null) return LevelStatus.Invalid;
        if (SeasonPoints < pointer.Level!.pointsRequired || pointer.RewardType == RewardType.Premium && !PremiumPassActive)
            return LevelStatus.NotReached;
        return HasClaimed(pointer) ? LevelStatus.Claimed : LevelStatus.CanClaim;
    }

    public bool CanClaimReward(BaseRewardTemplate? reward, bool includeReplacement) =>
        rewardSystem.HasContentToBeRewarded(reward) || includeReplacement && FindRewardToGive(reward) != null;

    /// <summary>
    /// The reward, or what takes its place when the player has all that it could give. Seasons come again, with the same things to wear.
    /// </summary>
    public BaseRewardTemplate? FindRewardToGive(BaseRewardTemplate? reward)
    {
        if (reward == null || rewardSystem.HasContentToBeRewarded(reward)) return reward;
        var other = rewardSystem.TryCreateReplacementRewardTemplate(reward);
        if (other is CosmeticGachaBoxRewardTemplate surprise && !KeepPromises(surprise)) other = null;
        return other ?? gameConfig.CosmeticSettings.secondaryCompensationReward;
    }

    /// <summary>A surprise holds nothing that another level of the season promises by name. False when nothing is left in it.</summary>
    bool KeepPromises(CosmeticGachaBoxRewardTemplate surprise)
    {
        surprise.emotes = Without(surprise.emotes, GetAllRewardsOfType<EmojiRewardTemplate>().Select(static reward => reward.emoji));
        surprise.banners = Without(
            surprise.banners, GetAllRewardsOfType<CallingCardRewardTemplate>().Select(static reward => reward.callingCard));
        surprise.profileIcons = Without(
            surprise.profileIcons, GetAllRewardsOfType<ProfileIconRewardTemplate>().Select(static reward => reward.profileIcon));
        surprise.trackSkins = Without(
            surprise.trackSkins, GetAllRewardsOfType<TrackSkinRewardTemplate>().Select(static reward => reward.trackSkin));
        return rewardSystem.HasContentToBeRewarded(surprise);
    }

    static T[] Without<T>(T[] items, IEnumerable<T?> promised) where T : class => [.. items.Except(promised.OfType<T>())];

    /// <summary>
    /// What a level gives, in whatever order they are claimed. Of the season's songs the player may have some: then the first levels bring
    /// those that are left.
    /// </summary>
    public BaseRewardTemplate? FindRewardToGive(LevelRewardPointer pointer) =>
        pointer.GetReward() is SeasonSongRewardTemplate && CountSongsBefore(pointer) >= SongsLeft.Count()
            && gameConfig.CosmeticSettings.secondaryCompensationReward is { } instead ? instead : FindRewardToGive(pointer.GetReward());

    /// <summary>For those who show a level: what it still has to give.</summary>
    public BaseRewardTemplate? FindRewardToShow(LevelRewardPointer pointer) =>
        HasClaimed(pointer) ? pointer.GetReward() : FindRewardToGive(pointer);

    /// <summary>The pass doesn't bring them all, and none that the player wins elsewhere before.</summary>
    public int CountSongsFromPass() =>
        Math.Min(SongsLeft.Count(), CountSongsBefore(CreateRewardPointer(ActivePassLevels.Length, RewardType.Premium)));

    /// <summary>Those of the season that the player can still win.</summary>
    public IEnumerable<BeatmapTemplate> SongsLeft =>
        ActiveSeason?.beatmaps.Where(song => campaignSongs.IsUserPlayable(song) && !userBeatmaps.IsOwned(song)) ?? [];

    int CountSongsBefore(LevelRewardPointer pointer) => Enumerable.Range(0, pointer.LevelIndex)
        .Select(level => pointer with { LevelIndex = level })
        .Count(before => before.GetReward() is SeasonSongRewardTemplate && !HasClaimed(before));

    public LevelRewardPointer? FindFirstUnclaimedLevel() => GetAllClaimableRewards() is [var first, ..] ? first : null;

    /// <summary>The lowest level first, and there the free reward first.</summary>
    public List<LevelRewardPointer> GetAllClaimableRewards(List<LevelRewardPointer>? resultOut = null)
    {
        resultOut ??= [];
        resultOut.Clear();
        for (var i = 0; i < ActivePassLevels.Length && SeasonPoints >= ActivePassLevels[i].pointsRequired; i++)
            foreach (var type in new[] { RewardType.Free, RewardType.Premium })
            {
                var pointer = CreateRewardPointer(i, type);
                if (GetPassLevelStatus(pointer) == LevelStatus.CanClaim && CanClaimReward(pointer.GetReward(), includeReplacement: true))
                    resultOut.Add(pointer);
            }
        return resultOut;
    }

    public IEnumerable<T> GetAllRewardsOfType<T>() where T : BaseRewardTemplate =>
        ActivePassLevels.SelectMany(level => level.GetAllRewards()).OfType<T>();
}
