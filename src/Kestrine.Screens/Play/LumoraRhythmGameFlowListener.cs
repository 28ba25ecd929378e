using System.Collections;
using Kestrine.Game.Ads;
using Kestrine.Game.Attribution;
using Kestrine.Game.Commands;
using Kestrine.Game.Social;
using Kestrine.Game.Start;
using Kestrine.Screens.Continue;
using Quillon.Base.Logging.Remote;

namespace Kestrine.Screens.Play;

/// <summary>Executes the commands that make a play count. After the play, shows the results and returns to the menu.</summary>
public sealed class LumoraRhythmGameFlowListener : IRhythmGameFlowListener
{
    [Inject] readonly GameSetup gameSetup = null!;
    [Inject] readonly IMorvicClient morvicClient = null!;
    [Inject] readonly UserBeatmaps userBeatmaps = null!;
    [Inject] readonly UserCurrencies userCurrencies = null!;
    [Inject] readonly UserActiveRhythmGame userActiveRhythmGame = null!;
    [Inject] readonly DeluxeBeatmaps deluxeBeatmaps = null!;
    [Inject] readonly GradingSystem gradingSystem = null!;
    [Inject] readonly GameConfig gameConfig = null!;
    [Inject] readonly Requirements requirements = null!;
    [Inject] readonly DeviceSettings deviceSettings = null!;
    [Inject] readonly DeviceProfile deviceProfile = null!;
    [Inject] readonly AudioInfoDataProvider audioInfoDataProvider = null!;
    [Inject] readonly GameInteractionController gameInteractionController = null!;
    [Inject] readonly GameScoring gameScoring = null!;
    [Inject] readonly RhythmGameTotaliserEventTilesSystem totaliserEventTilesSystem = null!;
    [Inject] readonly ICoroutineRunner coroutineRunner = null!;
    [Inject] readonly ScreenManager screenManager = null!;
    [Inject] readonly PlayEnding ending = null!;
    [Inject] readonly Signal<GotoMainMenu_Event> gotoMainMenu = null!;
    [Inject] readonly Shuffle.ShufflePlayModel shufflePlayModel = null!;
    [Inject] readonly UserVideoAds userVideoAds = null!;
    [Inject] readonly LumoraVideoAdController lumoraVideoAdController = null!;
    [Inject] readonly ExternalAppEventDispatcher milestones = null!;
    [Inject] readonly SocialPlayers socialPlayers = null!;
    [Inject] readonly FriendLeaderboards friendLeaderboards = null!;
    [Inject(Optional = true)] readonly TouchBugDataRecorder? touchBugs = null;
    [Inject(Optional = true)] readonly Signal<FtueTriggerEvent>? ftueTriggers = null;

    const int PlayReportCode = 16;

    /// <summary>The number of the next fail in this song, starting at 1. The price for continuing depends on it.</summary>
    int failCount = 1;
    int retryCount;

    public GameResultPlayerData? LastResult { get; private set; }

    /// <summary>The currency with which a player pays to continue after a fail.</summary>
    public CurrencyDefinition? CostCurrencyDef => userCurrencies.HardCurrencyDefinition;
    public int currentBalance => userCurrencies.ActualHardCurrencyAmount;
    public bool CanFailGame => true;

    TesselRoot Root => gameConfig.Root;

    /// <summary>
    /// Whether the play has already been started in the rules, for example before a restart from the pause menu. The rules would refuse to
    /// start it a second time.
    /// </summary>
    bool IsUnderWay => userActiveRhythmGame.HasActiveGame;

    /// <summary>Resets the price for continuing, which rises with each fail in a song.</summary>
    void Reset()
    {
        failCount = 1;
        retryCount = 0;
    }

    public void HandleGameIntro()
    {
        Reset();
        if (!IsUnderWay) morvicClient.Execute(new RhythmGameIntro_MorvicAudit(Root) { song = gameSetup.BeatMap });
    }

    public void HandleGameStart()
    {
        if (IsUnderWay) return;
        var audio = audioInfoDataProvider.AudioInfoData;
        var (place, _, entries) = friendLeaderboards.GetPlaces(gameSetup.BeatMap!);
        morvicClient.Execute(new RhythmGameStarted_MorvicAudit(Root)
        {
            song = gameSetup.BeatMap, uniqueId = gameSetup.PlayId, vibration = deviceSettings.HapticFeedback.Value,
            audioVolume = audio.Volume, audioOutputType = audio.AudioOutput, bluetoothOutputName = audio.BluetoothOutputName ?? "",
            calibrationOffset = deviceProfile.AudioCalibration, associatedLiveOpsEvent = gameSetup.AssociatedLiveOpsEvent,
            songSelectSource = gameSetup.SongSelectSource, numFriends = socialPlayers.NumOfFriends,
            currentBeatmapLeaderboardRank = place, currentBeatmapLeaderboardNumEntries = entries,
            songSelectShuffleForwardCount = shufflePlayModel.AnalyticsShuffleForwardCount,
            songSelectShuffleBackwardCount = shufflePlayModel.AnalyticsShuffleBackwardCount,
        });
        shufflePlayModel.AnalyticsShuffleForwardCount = 0;
        shufflePlayModel.AnalyticsShuffleBackwardCount = 0;
    }

    public void HandleGameOver(RhythmGameResult results, Func<IEnumerator> onRetry, Action onEnd, Action onAboutToRetry)
    {
        var score = gradingSystem.CalculateBeatmapScore(
            results.ScoreForInteractions, results.ScoreForStages, results.AbsoluteMaxScoreForStages, results.Beatmap);
        ReportImpossibleScore(results, score);
        var owned = userBeatmaps.GetOwnedBeatmap(results.Beatmap);
        var previousScore = owned?.HighestScore;
        var previousGrade = owned?.HighestGrade;
        var grade = gradingSystem.CalculateGradeFromScore(score, results.Beatmap);
        var cardsProgress = userVideoAds.BonusCardsSongProgressCount;
        // This is checked before the play counts. Afterwards, it would look as if the deluxe version had been unlocked earlier.
        var isDeluxeSongNowInBox = IsDeluxeSongNowInBox(results.Beatmap, grade);

        var ended = morvicClient.ExecuteAndCaptureEvent<RhythmGameEndedEvent>(CreateEndAudit(results, score));
        // If the rules refused the result, the play is still running for them, and they would refuse to start another. So it is ended
        // without a result.
        EndWithoutResult();
        LastResult = new(results)
        {
            Score = score, PreviousScore = previousScore, PreviousGrade = previousGrade,
            PreviousBonusCardsSongProgressCount = cardsProgress,
            SongCompletedData = ended.HasValue ? ended.Value.SongCompletedData : null,
            DeluxeSongNowAvailableInGachaBox = isDeluxeSongNowInBox,
        };
        milestones.SongCompleted(userBeatmaps.GetScoredBeatmapCount());
        // The grade of the previous best score by the current thresholds. The stored grade may come from older thresholds.
        var gradeBefore = gradingSystem.CalculateGradeFromScore(previousScore, results.Beatmap);
        if ((grade?.rank ?? 0) > (gradeBefore?.rank ?? 0)) ftueTriggers?.Dispatch(new(FtueTriggerEventType.OnMedalGained));
        Reset();
        ending.Show(LastResult, onRetry, onAboutToRetry, () =>
        {
            onEnd();
            if (results.FullDebugOutput is { } output) SendDebugLogstash(output);
            Leave();
        });
    }

    static void SendDebugLogstash(Dictionary<string, object?> output) =>
        LogstashLogger.Instance?.SendWithStandardFields("RhythmGame debug output", output, PlayReportCode);

    /// <summary>
    /// Logs a warning if a play has the highest possible score although not every note was hit perfectly. That should be impossible.
    /// </summary>
    static void ReportImpossibleScore(RhythmGameResult results, BeatmapScore score)
    {
        var counts = results.ScoreTypeCounts;
        var others = counts[ScoreType.A] + counts[ScoreType.B] + counts[ScoreType.C] + counts[ScoreType.Miss];
        if (score.normalizedScore < 1 || others == 0) return;
        const string Channel = "GradingSystem";
        Logger.LogCh(
            Channel, "results.ScoreForStages:", results.ScoreForStages, ", results.AbsoluteMaxScoreForStages:",
            results.AbsoluteMaxScoreForStages);
        // This is only a warning, since an error would end the session after a play that counts.
        Logger.WarnWithCode(
            Channel, ErrorCodes.GradingSystemMaxScoreInvalidAndNotAllPerfectPlus,
            "Player achieved diamond perfect without all perfect+ scores", "score:", results.ScoreForInteractions, ", max score: ",
            results.Beatmap.GetMaxScore(), ", beatmap id:", results.Beatmap?.id, "scoreTypes: {"
            + string.Join(",", Enum.GetValues<ScoreType>().Where(type => counts[type] > 0).Select(type => $"{type}:{counts[type]}")) + "}");
    }

    RhythmGameEnded_MorvicAudit CreateEndAudit(RhythmGameResult results, BeatmapScore score)
    {
        var (before, after, entries) = friendLeaderboards.GetPlaces(gameSetup.BeatMap!, score.absoluteScore);
        RhythmGameEnded_MorvicAudit audit = new(Root)
        {
            song = gameSetup.BeatMap, score = score, resultType = results.ResultType, checkpointReached = results.CheckpointsEarned,
            numContinues = retryCount, maxStreak = results.MaxStreak, maxStreakMultiplier = results.MaxStreakMultiplier,
            scoreTypeCounts = GameScoring.ConvertToScoreTypeCounts(results.ScoreTypeCounts),
            interactionTypeAndCountPerStreakMultiplier =
            [
                .. results.InteractionTypeCounts.Select(tracked => new InteractionTypeAndCountsPerStreakMultiplier(Root)
                {
                    InteractionType = tracked.Key, CountsPerStreakMultiplier = [.. tracked.Value.CountForMultiplier],
                    ScoreTypeCounts = GameScoring.ConvertToScoreTypeCounts(tracked.Value.ScoreTypeAndCounts),
                    NumOfLateOkScoreTypes = tracked.Value.ConsideredLateCount,
                }),
            ],
            numOfLateOkScoreTypes = gameScoring.NumOfLateScores, numOfTooEarlyScores = gameScoring.NumOfTooEarlyScores,
            numOfMissTaps = gameScoring.NumOfMissTaps, deluxeInteractionScores = gameInteractionController.GetDeluxeScoringAnalytics(),
            associatedLiveOpsEvent = gameSetup.AssociatedLiveOpsEvent,
            videoAdSystemActive = lumoraVideoAdController.IsAdAvailableForBonusCards,
            touchBugAnalyticsData = touchBugs?.GenerateAnalyticsData(),
            previousBeatmapLeaderboardRank = Math.Max(1, before), currentBeatmapLeaderboardRank = Math.Max(1, after),
            currentBeatmapLeaderboardNumEntries = entries,
        };

        totaliserEventTilesSystem.PopulateEndResult(audit);
        return audit;
    }

    /// <summary>Whether the deluxe version of the song can be found in boxes from now on, because of this play's grade.</summary>
    bool IsDeluxeSongNowInBox(BeatmapTemplate? beatmap, Grade? grade)
    {
        if (beatmap.GetBeatmapType() != BeatmapVariantType.Regular || deluxeBeatmaps.GetDeluxeVersion(beatmap) is not { } deluxe)
            return false;
        if (userBeatmaps.IsOwned(deluxe) || !deluxeBeatmaps.IsUnlockableInFuture(deluxe)) return false;
        return deluxeBeatmaps.GradeToAddSongToBox is { } needed && grade?.rank >= needed.rank;
    }

    public void ShowGameFailed(Action onResumeGame, Action onEndGame, int numStars) =>
        screenManager.RequestScreen<RhythmGameContinueScreen>(screen =>
    {
        if (!screen)
        {
            onEndGame();
            return;
        }
        var blockExit = requirements.IsRequirementsMet(gameConfig.FtueConfig.disableContinueScreenCountdown);
        screen.Setup(answer =>
        {
            if (answer.Result == RhythmGameContinueScreenResult.ResultType.Continue)
                coroutineRunner.StartCoroutine(Continue(answer, onResumeGame, onEndGame));
            else onEndGame();
        }, numStars, failCount, blockExit);
        screen.Enter();
        if (userActiveRhythmGame.ShouldIncreaseFailCount(gameSetup.BeatMap.GetBeatmapType(), numStars)) failCount++;
    });

    IEnumerator Continue(RhythmGameContinueScreenResult answer, Action onResumeGame, Action onEndGame)
    {
        Transaction? payment = null;
        var result = morvicClient.ExecuteAndCaptureEvents<Transaction>(
            new ContinueRhythmGame_MorvicAudit(Root) { starIndex = answer.StarIndex, retryCount = answer.RetryCount },
            transaction => payment = transaction);
        // If the payment was refused, the play ends. A free continue succeeds without a transaction.
        if (!result.IsSuccessful)
        {
            onEndGame();
            yield break;
        }

        // The payment counts as seen, since the player has seen the price on the button.
        if (payment != null) morvicClient.Execute(new MarkTransactionSeen_MorvicAudit(Root) { uid = payment.TransactionTo.uid });
        retryCount++;

        FtueTriggerEvent trigger = new(FtueTriggerEventType.OnContinueSongDialogClosed, null, createResult: true);
        ftueTriggers?.Dispatch(trigger);
        if (trigger.ResultOutput?.ShouldCancelNormalFlow == true) yield break;
        if (trigger.ResultOutput?.ActionCoroutine is { } lesson) yield return lesson;
        onResumeGame();
    }

    public void QuitGameImmediately()
    {
        EndWithoutResult();
        Leave();
    }

    void EndWithoutResult()
    {
        if (!IsUnderWay) return;
        RhythmGameEnded_MorvicAudit audit = new(Root)
        {
            song = gameSetup.BeatMap, resultType = SongResultType.Quit, associatedLiveOpsEvent = gameSetup.AssociatedLiveOpsEvent,
        };
        totaliserEventTilesSystem.PopulateEndResult(audit);
        morvicClient.Execute(audit);
    }

    void Leave()
    {
        var toEvents = gameSetup.AssociatedLiveOpsEvent != null && !gameSetup.PreferExitToPlaySongScreen;
        gotoMainMenu.Dispatch(new(toEvents ? MainMenuState.Events : MainMenuState.PlaySong, ComingFromSong: true));
    }
}
