namespace Kestrine.Rules.Seasons;

/// <summary>The player's current season: their points, level and rewards. Points are a currency; the level results from them.</summary>
public sealed partial class UserSeasons(MyProfileTO profileTO)
{
    [Inject] readonly GameConfig gameConfig = null!;
    [Inject] readonly LiveOpsSeasonConfig seasonConfig = null!;
    [Inject] readonly SeasonSettingsTemplate seasonSettings = null!;
    [Inject] readonly FeatureFlags featureFlags = null!;
    [Inject] readonly Requirements requirements = null!;
    [Inject] readonly KestrineTime time = null!;
    [Inject] readonly UserCurrencies currencies = null!;
    [Inject] readonly UserRoosters userRoosters = null!;
    [Inject] readonly UserBeatmaps userBeatmaps = null!;
    [Inject] readonly CampaignSongsSystem campaignSongs = null!;
    [Inject] readonly IRewardSystem rewardSystem = null!;

    LiveOpsSeasonTemplate[]? seasons;
    bool seasonEnabled;

    public PlayerSeasonsTO Data { get; } = profileTO.seasons ??= new(profileTO.Root);

    // The current season

    /// <summary>Whether seasons are enabled. Once they are, they stay enabled until the game is closed.</summary>
    public bool SeasonEnabled => seasonEnabled = seasonEnabled || featureFlags.SeasonsEnabled && IsRequirementsMet();
    public bool IsRequirementsMet() => requirements.IsRequirementsMet(seasonSettings.requirement);

    public LiveOpsSeasonTemplate? ActiveSeason => SeasonEnabled ? Data.season : null;
    public bool HasActiveSeason => ActiveSeason != null;
    public DateTime ActiveSeasonEndTime => ActiveSeason?.endTime ?? default;
    public TimeSpan ActiveSeasonTimeLeft => ActiveSeason is { } season ? season.endTime - time.Timestamp : default;
    public DateTime ExecutionTimestampWithOffset => time.Timestamp;

    public IReadOnlyList<LiveOpsSeasonTemplate> Seasons =>
        seasons ??= [.. seasonConfig.Seasons.Where(season => season is { enabled: true })];

    public static bool IsSeasonWithinTime(LiveOpsSeasonTemplate season, DateTime time) =>
        season.enabled && season.startTime <= time && time < season.endTime;

    public LiveOpsSeasonTemplate? FindSeasonAtTime(DateTime time) => SeasonEnabled ? Find(time) : null;
    public LiveOpsSeasonTemplate? FindSeasonAtTimeWithoutRequirementChecks(DateTime time) =>
        featureFlags.SeasonsEnabled ? Find(time) : null;
    public LiveOpsSeasonTemplate? FindSeasonNow() => FindSeasonAtTime(time.Timestamp);
    public LiveOpsSeasonTemplate? FindSeasonNowOrUpcoming() =>
        SeasonEnabled ? Seasons.OrderBy(season => season.endTime).FirstOrDefault(season => season.endTime >= time.Timestamp) : null;
    public bool ShouldChangeSeasonNow() => ActiveSeason != FindSeasonNow() && IsRequirementsMet();

    // Points and levels

    public CurrencyDefinition? SeasonPointsCurrency => seasonSettings.pointsCurrency;
    public int SeasonPoints => HasActiveSeason ? currencies.GetActualValue(SeasonPointsCurrency) : 0;
    /// <summary>The index of the reached level, from 0. It is -1 before the first level.</summary>
    public int LevelIndex => Data.levelIndex;
    public LiveOpsSeasonLevel[] ActivePassLevels => ActiveSeason?.levels ?? [];
    public int MaxLevelIndex => ActivePassLevels.Length - 1;
    /// <summary>The number of the first bonus level, from 1. Null if the season has no bonus levels.</summary>
    public int? FirstBonusLevel => ActiveSeason is { firstBonusLevel: >= 1 } season ? season.firstBonusLevel : null;
    public bool PremiumPassActive => Data.season != null && Data.premiumPassActive;
    public bool ReachedEndLevel() => HasActiveSeason && LevelIndex >= MaxLevelIndex;

    public LiveOpsSeasonLevel? GetLevelAtIndex(int index) => ActiveSeason.GetLevelByIndex(index);
    public int GetPointsRequiredForIndex(int index) => GetLevelAtIndex(index)?.pointsRequired ?? 0;

    public int FindLevelIndexForPoints(int points)
    {
        if (!HasActiveSeason) return 0;
        var above = Array.FindIndex(ActivePassLevels, level => level.pointsRequired > points);
        return (above < 0 ? ActivePassLevels.Length : above) - 1;
    }

    /// <summary>The season points for a grade. A grade that isn't configured gives the points of the next lower one.</summary>
    public int GetPointsPayoutForSongDifficultyAndGrade(SongDifficulty? difficulty, Grade? grade) => difficulty == null || grade == null ? 0
        : seasonSettings.pointsMapping.Where(row => row.Difficulty_id == difficulty.id && row.Grade?.rank <= grade.rank)
        .MaxBy(row => row.Grade!.rank)?.Value ?? 0;

    public CurrencyAmountTO? TryGetSkipLevelCost() => HasActiveSeason ? seasonSettings.skipLevelCost : null;

    /// <param name="levelIndex">The player's current level.</param>
    public bool GetCanSkipLevel(int levelIndex)
    {
        if (!HasActiveSeason) return false;
        var regularLevels = FirstBonusLevel - 1 ?? ActivePassLevels.Length;
        return levelIndex < regularLevels - 1 || PremiumPassActive && levelIndex < ActivePassLevels.Length;
    }

    // Markers for new levels and for the pass

    public static RoosterQuery GetPremiumPassNotSeenQuery() => new(UserRoosters.PremiumPassNotSeen, false);
    public static RoosterQuery GetNewSeasonLevelRoosterQueryFor(int levelIndex) =>
        new(UserRoosters.NewSeasonPassLevel_Prefix + levelIndex, false);
    public static RoosterQuery GetAnyNewSeasonLevelRoosterWildcardQuery() => new(UserRoosters.NewSeasonPassLevel_Prefix, true);
    public bool GetIsNewLevel(int levelIndex) => userRoosters.Contains(GetNewSeasonLevelRoosterQueryFor(levelIndex));

    /// <summary>Changes whenever the season's screens must be updated.</summary>
    public int GetUIStateHash()
    {
        if (ActiveSeason is not { } season) return int.MinValue;
        var hash =
            unchecked(
            (int)season.id * 831 + SeasonPoints * 9876 + Data.claimedFreeLevels.Count * 871321
            + Data.claimedPremiumLevels.Count * 39189133);
        return PremiumPassActive ? unchecked(-hash) : hash;
    }

    // Analytics

    public void PopulateBasicSeasonAnalytics(MorvicAnalyticEvent evt)
    {
        if (ActiveSeason is not { } season) return;
        evt.Add(KestrineAnalyticsConstants.tour_season_id, season.id);
        if (LevelIndex < 0) evt.Add(KestrineAnalyticsConstants.tour_level_id, 0);
        else if (LevelIndex >= season.levels.Length) evt.Add(KestrineAnalyticsConstants.tour_level_id, -LevelIndex);
        evt.Add(KestrineAnalyticsConstants.tour_level, LevelIndex + 1);
    }

    public void PopulateFullBalanceSeasonAnalytics(MorvicAnalyticEvent evt)
    {
        if (!HasActiveSeason) return;
        PopulateBasicSeasonAnalytics(evt);
        evt.Add(KestrineAnalyticsConstants.tour_days_remaining, (int)ActiveSeasonTimeLeft.TotalDays)
            .Add(KestrineAnalyticsConstants.tour_premium_active, PremiumPassActive);
    }

    LiveOpsSeasonTemplate? Find(DateTime date) => Seasons.FirstOrDefault(season => IsSeasonWithinTime(season, date));
}
