namespace Kestrine.Rules.Seasons;

// Each level has a free reward, and one for players with the premium pass.
public sealed partial class UserSeasons
{
    public enum RewardType { Free = 0, Premium = 1 }

    public enum LevelStatus { Invalid = 0, NotReached = 1, CanClaim = 2, Claimed = 3 }

    /// <summary>Identifies one reward of a season.</summary>
    public readonly record struct LevelRewardPointer(LiveOpsSeasonTemplate? Season, int LevelIndex, RewardType RewardType)
    {
        public LiveOpsSeasonLevel? Level => Season.GetLevelByIndex(LevelIndex);
        public BaseRewardTemplate? GetReward() => Level.GetReward(RewardType);
        /// <summary>The id under which the profile stores a claimed reward. Levels that were moved keep their old id.</summary>
        public uint GetLevelIdForStorage() => Level is { migratedID: > 0 } level ? level.migratedID : (uint)LevelIndex;
    }

    SeasonRewardInfo? seasonRewards;

    /// <summary>All rewards of the season. Calculated once per season.</summary>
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
    /// Returns the reward, or a replacement if the player already has everything in it, for example from an earlier season with the same
    /// cosmetic items.
    /// </summary>
    public BaseRewardTemplate? FindRewardToGive(BaseRewardTemplate? reward)
    {
        if (reward == null || rewardSystem.HasContentToBeRewarded(reward)) return reward;
        var other = rewardSystem.TryCreateReplacementRewardTemplate(reward);
        if (other is CosmeticGachaBoxRewardTemplate surprise && !KeepPromises(surprise)) other = null;
        return other ?? gameConfig.CosmeticSettings.secondaryCompensationReward;
    }

    /// <summary>Removes from a surprise box the items that the season's levels give anyway. Returns false if nothing is left.</summary>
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
    /// Returns the reward that a level gives now. If too few of the season's songs are left to win, the first unclaimed levels give them,
    /// and later levels give a compensation.
    /// </summary>
    public BaseRewardTemplate? FindRewardToGive(LevelRewardPointer pointer) =>
        pointer.GetReward() is SeasonSongRewardTemplate && CountSongsBefore(pointer) >= SongsLeft.Count()
            && gameConfig.CosmeticSettings.secondaryCompensationReward is { } instead ? instead : FindRewardToGive(pointer.GetReward());

    /// <summary>Returns the reward to show for a level: what it gives now or, after the claim, its original reward.</summary>
    public BaseRewardTemplate? FindRewardToShow(LevelRewardPointer pointer) =>
        HasClaimed(pointer) ? pointer.GetReward() : FindRewardToGive(pointer);

    /// <summary>
    /// How many songs the premium pass can still give: one per unclaimed song reward, but no more than the player is missing.
    /// </summary>
    public int CountSongsFromPass() =>
        Math.Min(SongsLeft.Count(), CountSongsBefore(CreateRewardPointer(ActivePassLevels.Length, RewardType.Premium)));

    /// <summary>The season's songs that the player can still win.</summary>
    public IEnumerable<BeatmapTemplate> SongsLeft =>
        ActiveSeason?.beatmaps.Where(beatmap => campaignSongs.IsUserPlayable(beatmap) && !userBeatmaps.IsOwned(beatmap)) ?? [];

    int CountSongsBefore(LevelRewardPointer pointer) => Enumerable.Range(0, pointer.LevelIndex)
        .Select(level => pointer with { LevelIndex = level })
        .Count(before => before.GetReward() is SeasonSongRewardTemplate && !HasClaimed(before));

    public LevelRewardPointer? FindFirstUnclaimedLevel() => GetAllClaimableRewards() is [var first, ..] ? first : null;

    /// <summary>
    /// Returns the rewards that the player can claim, sorted by level. The free reward of a level comes before its premium reward.
    /// </summary>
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
