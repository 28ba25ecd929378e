/*
 * Turns a profile into the numbers and song lists of a PublicProfileStatsData. The user has one
 * such object, kept in userStatsData and refilled in place, while LoadDataFor requests another
 * player's profile and builds a new object from the answer. Both ways share PopulateSharedDataFor,
 * then add grades and stars from their own source. Global ranks arrive separately: for the user
 * through leaderboard changes or the setters, for others with the profile's response.
 */
using Kestrine.Game.Commands;

namespace Kestrine.Game.Social;

/// <summary>Calculates the statistics that the profiles of the user and of other players show.</summary>
public sealed class ProfileStatsDataProvider
{
    const int MaxSongs = 5;

    [Inject] readonly SkillRatingCalculator skillRatingCalculator = null!;
    [Inject] readonly GameConfig gameConfig = null!;
    [Inject] readonly MyProfileTO userProfileTO = null!;
    [Inject] readonly GradingSystem gradingSystem = null!;
    [Inject] readonly UserGrades userGrades = null!;
    [Inject] readonly UserBasicInfo basicInfo = null!;
    [Inject] readonly FeatureFlags featureFlags = null!;
    [Inject] readonly IMorvicClient morvicClient = null!;
    [Inject] readonly LeaderboardNaming leaderboardNaming = null!;
    [Inject] readonly CampaignSongsSystem campaignSongs = null!;

    PublicProfileStatsData? userStatsData;

    [Inject]
    void Listen(Signal<LeaderboardListChangedEvent> listChanged) => listChanged.Add(OnLeaderboardListChanged);

    public bool PlayerViewingEnabled => featureFlags.PlayerViewingEnabled;

    /// <summary>The user's statistics as of the last update. This is always the same object.</summary>
    public PublicProfileStatsData UserStatsData => userStatsData ?? UpdateUserStatsData();

    /// <summary>
    /// Leaves the global ranks alone, so they survive an update. The grades are copied, so later
    /// changes to UserGrades show only after the next call.
    /// </summary>
    public PublicProfileStatsData UpdateUserStatsData()
    {
        userStatsData ??= new();
        PopulateSharedDataFor(userProfileTO, userStatsData);
        userStatsData.HighestGrades = [.. userGrades.HighestGrades];
        userStatsData.TotalStars = userGrades.TotalStarsEarned;
        return userStatsData;
    }

    /// <summary>
    /// If no statistics exist yet, the getter calculates them first, so a rank that arrives early
    /// isn't lost.
    /// </summary>
    public void SetUserGlobalStats(int position, int percentile) => UserStatsData.NormalStats.SetGlobalStats(position, percentile);
    public void SetUserGlobalDeluxeStats(int position, int percentile) => UserStatsData.DeluxeStats.SetGlobalStats(position, percentile);

    void OnLeaderboardListChanged(LeaderboardListChangedEvent change)
    {
        // A change without the user's row says nothing about their rank. Changes to rankings other
        // than the two global ones are ignored as well.
        if (change.PlayerEntry is not { } own) return;
        if (change.Leaderboard.AreTheSame(leaderboardNaming.GetGlobalLeaderboardInfo(BeatmapVariantType.Regular, friendsOnly: false)))
            SetUserGlobalStats(own.Position, own.Percentile);
        else if (change.Leaderboard.AreTheSame(leaderboardNaming.GetGlobalLeaderboardInfo(BeatmapVariantType.Promode, friendsOnly: false)))
            SetUserGlobalDeluxeStats(own.Position, own.Percentile);
    }

    /// <summary>Loads a player's statistics. The callback gets null if there is no such profile.</summary>
    public void LoadDataFor(string clide, Action<PublicProfileStatsData?> callback)
    {
        // The user's own data needs no request: the callback runs at once and gets the shared
        // object, not a copy. For other players it runs when the answer comes.
        if (clide == basicInfo.Clide) callback(UserStatsData);
        else morvicClient.Request(new GetPublicProfile_MorvicRpcReq(gameConfig.Root) { clide = clide },
            answer => callback(answer.Response is GetPublicProfile_MorvicRpcResp { profile: { } profile } response
                ? CreateDataFor(profile, response) : null));
    }

    PublicProfileStatsData CreateDataFor(MyProfileTO profile, GetPublicProfile_MorvicRpcResp response)
    {
        PublicProfileStatsData stats = new();
        PopulateSharedDataFor(profile, stats);
        // Another player's grades and stars are calculated from the songs in their profile.
        // Missing lists count as empty.
        List<GradeCountTO> grades = [];
        gradingSystem.CalculateTotalStarsAndMedalsFromSongs(
            profile.beatmaps?.beatmaps ?? [], profile.beatmaps?.disabledBeatmaps ?? [], grades, out var stars);
        stats.HighestGrades = [.. grades];
        stats.TotalStars = stars;
        if (response.leaderboardInfo is { } rank) stats.NormalStats.SetGlobalStats(rank.position, rank.percentile);
        if (response.deluxeLeaderboardInfo is { } deluxeRank) stats.DeluxeStats.SetGlobalStats(deluxeRank.position, deluxeRank.percentile);
        return stats;
    }

    /// <summary>Updates the statistics that can be calculated from a profile. All other statistics are left unchanged.</summary>
    public void PopulateSharedDataFor(MyProfileTO profile, PublicProfileStatsData stats)
    {
        // Each of these parts may be missing from the profile, and then the old number stays.
        if (profile.morvicData is { } data) stats.CreationTime = data.creationTime;
        if (profile.emojis is { } emojis) stats.Emojis = emojis.unlockedEmojis_id.Count;
        if (profile.callingCards is { } cards) stats.CallingCards = cards.unlockedCallingCards.Count;
        foreach (var subProfile in profile.subProfileTOs)
            if (subProfile is PlayerTrackSkinsTO skins) stats.TrackSkins = skins.owned_id.Count;
            else if (subProfile is PlayerProfileIconsTO icons) stats.ProfileImages = icons.owned_id.Count;

        // Without beatmaps, the list is empty and the play count becomes 0, unlike the numbers
        // above, which would stay.
        var ownedBeatmaps = profile.beatmaps?.beatmaps ?? [];
        var playable = ownedBeatmaps.FindAll(owned => campaignSongs.IsUserPlayable(owned.template));
        stats.TotalPlays = playable.Sum(static owned => owned.PlayedCount);
        Populate(stats.NormalStats, ownedBeatmaps, playable, isDeluxe: false);
        Populate(stats.DeluxeStats, ownedBeatmaps, playable, isDeluxe: true);

        // The lists are refilled rather than replaced. Without Clear, a second update would append
        // to the first.
        stats.RecentlyLikedSongs.Clear();
        // Enumerable.Reverse reads from the end without changing its source, whereas List.Reverse
        // would reorder it in place. Filtering comes before Take: of the likes A to G with F
        // unplayable, the result is G, E, D, C, B.
        stats.RecentlyLikedSongs.AddRange(
            Enumerable.Reverse(profile.likedBeatmaps?.likedBeatmaps ?? []).Where(campaignSongs.IsUserPlayable).Take(MaxSongs));
        stats.MostPlayedSongs.Clear();
        // Songs with 9, 4, 4 and 0 plays give three rows: the last is dropped, and title order
        // settles the tie. OfType removes missing templates before Take, so they don't use up
        // places.
        stats.MostPlayedSongs.AddRange(ownedBeatmaps.Where(static owned => owned.PlayedCount > 0)
            .OrderByDescending(static owned => owned.PlayedCount).ThenBy(static owned => TitleOrder.Of(owned.template))
            .Select(static owned => owned.template).OfType<BeatmapTemplate>().Take(MaxSongs));
    }

    /// <summary>
    /// Calculates the statistics of either the normal or the deluxe songs. Averages and perfect scores also count songs that were removed
    /// from the game.
    /// </summary>
    void Populate(PublicProfileStatsSubData stats, List<BeatmapTO> ownedBeatmaps, List<BeatmapTO> allPlayable, bool isDeluxe)
    {
        var difficulties = gameConfig.CommonDefines;
        stats.AverageScoreForNormalSongs = GetAverage(difficulties.NormalDifficulty);
        stats.AverageScoreForHardSongs = GetAverage(difficulties.HardDifficulty);
        stats.AverageScoreForExtremeSongs = GetAverage(difficulties.ExtremeDifficulty);
        stats.NumPerfectScores = isDeluxe
            ? UserGrades.GetNumPerfectDeluxeScores(ownedBeatmaps) : UserGrades.GetNumPerfectStandardScores(ownedBeatmaps);

        // Reads as (type != Regular) == isDeluxe, so every variant other than Regular counts as
        // deluxe. A Promode song gives true == true for the deluxe statistics, and true == false
        // for the normal ones, which leaves it out.
        var playable = allPlayable.FindAll(owned => owned.template.GetBeatmapType() != BeatmapVariantType.Regular == isDeluxe);
        stats.SongCount = playable.Count;
        stats.NumCompletions = playable.Count(static owned => owned.HasReachedEndBefore());
        // Summing ints throws an OverflowException above 2,147,483,647 instead of wrapping around.
        stats.TotalScore = playable.Sum(GetScore);
        stats.BestScoreNormal = GetBest(difficulties.NormalDifficulty);
        stats.BestScoreHard = GetBest(difficulties.HardDifficulty);
        stats.BestScoreExtreme = GetBest(difficulties.ExtremeDifficulty);

        int GetAverage(SongDifficulty? difficulty) =>
            skillRatingCalculator.CalculateSkillRatingWithBeatmaps(ownedBeatmaps, difficulty, isDeluxe).Score?.absoluteScore ?? 0;
        // DefaultIfEmpty supplies a 0 if no song matches, because Max throws on an empty sequence
        // of ints.
        int GetBest(SongDifficulty? difficulty) =>
            playable.Where(owned => owned.template.GetDifficulty()?.id == difficulty?.id).Select(GetScore).DefaultIfEmpty().Max();
        static int GetScore(BeatmapTO owned) => owned.HighestScore?.absoluteScore ?? 0;
    }
}
