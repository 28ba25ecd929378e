/*
 * Applies season progress to the player's data. Points are raised first; the level is then derived
 * from the total and set through SetPassLevel, which also updates roosters and calling cards.
 * Points and level must agree, so the free pass limit and the threshold migration correct the
 * points to fit the level. The season data belongs to UserSeasons and is changed in place here.
 */
namespace Kestrine.Rules.Seasons;

/// <summary>Changes the player's season: points, levels, the premium pass and claimed rewards.</summary>
public sealed class Season_SeasonCmds
{
    const int MaxUnclaimablePasses = 5;

    [Inject] readonly SeasonSettingsTemplate seasonSettings = null!;
    [Inject] readonly UserSeasons userSeasons = null!;
    [Inject] readonly UserCurrencies currencies = null!;
    [Inject] readonly UserRoosters roosters = null!;
    [Inject] readonly UserPlayerVisuals userPlayerVisuals = null!;
    [Inject] readonly UserCallingCards userCallingCards = null!;
    [Inject] readonly IRewardSystem rewardSystem = null!;
    [Inject] readonly IMorvicEventDispatcher events = null!;

    PlayerSeasonsTO Data => userSeasons.Data;

    public void SongEnded(SongCompletedData data)
    {
        // Filled in before the points are given, so the event gets the season state from before
        // the payout, also for songs that give no points.
        userSeasons.PopulateBasicSeasonAnalytics(data.BeatmapEndAnalyticEvent);
        if (!data.CanRewardSeasonPoints) return;
        var points = userSeasons.GetPointsPayoutForSongDifficultyAndGrade(data.BeatmapTemplate.GetDifficulty(), data.GradeAchieved);
        if (points > 0) RewardPoints(points, data.Transaction);
    }

    public void RewardPoints(int points, Transaction transaction)
    {
        if (!userSeasons.HasActiveSeason || userSeasons.SeasonPointsCurrency is not { } currency) return;
        // The increase must come first, because Cmd_OnCurrencyGiven reads the new total.
        currencies.Increase(currency, points, transaction);
        Cmd_OnCurrencyGiven(currency, points);
    }

    /// <summary>Raises the season level if the player has enough season points now. Does nothing for other currencies.</summary>
    public void Cmd_OnCurrencyGiven(CurrencyDefinition currency, int amount)
    {
        if (userSeasons.ActiveSeason is not { } season || currency.id != userSeasons.SeasonPointsCurrency?.id) return;
        // The level follows from the total points, not from the amount just given, so one payout
        // can raise it by several levels.
        var level = userSeasons.FindLevelIndexForPoints(userSeasons.SeasonPoints);
        // If the first bonus level is 31, the last level of the free pass has index 29. Points
        // that reach a later level are cut to its threshold, even if the player's level doesn't
        // rise.
        if (FindLastLevelOfFreePass() is { } last && level > last)
        {
            // The points must match the level. Otherwise, the next session would calculate another level from them.
            level = last;
            currencies.Set(currency, userSeasons.GetPointsRequiredForIndex(last), null);
        }
        if (level <= Data.levelIndex) return;
        SetPassLevel(level);
        events.Dispatch(new Season_LeveledUpEvent(season, level, UsedGems: false, []));
    }

    public void SetPassLevel(int levelIndex)
    {
        // Covers each level passed: from index 3 to 5, roosters are added for 4 and 5. The loop
        // starts at 0 or higher, whatever index is stored.
        for (var i = Math.Max(-1, Data.levelIndex) + 1; i <= levelIndex; i++)
            roosters.Cmd_Add(UserSeasons.GetNewSeasonLevelRoosterQueryFor(i));
        Data.levelIndex = levelIndex;
        foreach (var reward in userSeasons.GetAllRewardsOfType<CallingCardRewardTemplate>())
            Cmd_SetCallingCardRewardLevel(reward, levelIndex);
    }

    public void Cmd_SetCallingCardRewardLevel(BaseRewardTemplate? reward, int level)
    {
        if (reward.GetCallingCardRewarded() is { showsSeasonLevel: true } card) userCallingCards.Cmd_SetCallingCardSeasonLevel(card, level);
    }

    /// <summary>Adjusts the points if the configuration now requires other points for the levels. The player keeps the level.</summary>
    public void TryMigratePointsThresholdChanges()
    {
        var points = userSeasons.SeasonPoints;
        var levelForPoints = userSeasons.FindLevelIndexForPoints(points);
        if (points <= 0 || userSeasons.GetLevelAtIndex(Data.levelIndex) is not { } level || levelForPoints == Data.levelIndex) return;
        var next = userSeasons.GetLevelAtIndex(Data.levelIndex + 1);
        // With level 1 stored and 150 points, a new threshold of 180 for level 1 raises the points
        // to 180. A new threshold of 140 for level 2 lowers them to 139 instead. Without a next
        // level, there is no upper limit to keep below, and the points stay.
        var target = levelForPoints < Data.levelIndex ? level.pointsRequired : next?.pointsRequired - 1 ?? points;
        currencies.Set(userSeasons.SeasonPointsCurrency, Math.Max(0, target), null);
    }

    /// <summary>Activates the premium pass. A pass for another season has no effect, and is only recorded.</summary>
    public void ClaimPremiumPass(SeasonPremiumPassRewardTemplate template, Transaction? transaction, TransactionStep? parentStep,
        RewardSource rewardSource)
    {
        // A template without a season is valid for whichever season is active.
        var isForNow = template.season == null || template.season == userSeasons.ActiveSeason;
        if (isForNow)
        {
            SetPremiumPassActive(true);
            roosters.Cmd_Add(UserSeasons.GetPremiumPassNotSeenQuery());
            events.Dispatch(new Season_PremiumPassClaimed());
        }
        else AddToFailedPremiumRewards(template.season!);
        // The step is added in both cases. A pass for another season gets a step with a null
        // season.
        transaction?.AddStep(new SeasonPremiumPassUnlockTransansactionStep(Data.Root, isForNow ? userSeasons.ActiveSeason : null),
            parentStep, rewardSource);
    }

    public void SetPremiumPassActive(bool active)
    {
        Data.premiumPassActive = active;
        userPlayerVisuals.Cmd_SetPremiumSeason(active ? userSeasons.ActiveSeason : null);
        events.Dispatch(new BasicProfileInfoChangedEvent());
    }

    /// <summary>
    /// Keeps the newest five: a sixth pushes out the oldest.
    /// </summary>
    public void AddToFailedPremiumRewards(LiveOpsSeasonTemplate season) =>
        Data.unclaimablePremiumPassSeasons = [.. Data.unclaimablePremiumPassSeasons.Append(season).TakeLast(MaxUnclaimablePasses)];

    /// <summary>
    /// Checks neither the level's status nor earlier claims, so callers must do that first. They
    /// also complete the transaction, which lets a season change give many rewards in one.
    /// </summary>
    public void Cmd_GiveLevelReward(UserSeasons.LevelRewardPointer pointer, BaseRewardTemplate reward, Transaction transaction)
    {
        userSeasons.GetClaimedListToUse(pointer.RewardType).Add(pointer.GetLevelIdForStorage());
        transaction.AddSeasonData(pointer.Season, pointer.LevelIndex);
        rewardSystem.AddRewardFromTemplate(reward, transaction, null);
    }

    /// <summary>Null if the free pass includes all levels.</summary>
    int? FindLastLevelOfFreePass() =>
        !seasonSettings.freePassCanGetBonusLevels && !userSeasons.PremiumPassActive && userSeasons.FirstBonusLevel is { } bonus and >= 2
            ? bonus - 2 : null;
}
