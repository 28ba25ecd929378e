/*
 * Scores a finished play on the spot and passes the result to PlayEnding, without executing a
 * rules command for it. The result leaves SongCompletedData unset, which PlayEnding takes as a
 * play that doesn't count, so it skips the friend screen and sharing. A fail goes to the continue
 * screen, whose answer resumes or ends the play through the caller's callbacks.
 */
using System.Collections;
using Kestrine.Game.Start;
using Kestrine.Screens.Continue;

namespace Kestrine.Screens.Play;

/// <summary>Handles plays that don't count: of songs that the player doesn't own, and of charts that are being made.</summary>
public sealed class DebugRhythmGameFlowListener(
    ScreenManager screenManager, GradingSystem gradingSystem, PlayEnding ending, Signal<GotoMainMenu_Event> gotoMainMenu,
    IRewardSystem rewardSystem, UserCurrencies currencies, [Inject(Optional = true)] Signal<FtueTriggerEvent>? ftueTriggers)
    : IRhythmGameFlowListener
{
    public int currentBalance => currencies.ActualHardCurrencyAmount;

    public void HandleGameIntro() { }
    public void HandleGameStart() { }

    public void HandleGameOver(RhythmGameResult results, Func<IEnumerator> onRetry, Action onEnd, Action onAboutToRetry)
    {
        var score = gradingSystem.CalculateBeatmapScore(
            results.ScoreForInteractions, results.ScoreForStages, results.AbsoluteMaxScoreForStages, results.Beatmap);
        // A missing grade compares as false, so neither it nor rank 0 dispatches the trigger,
        // while rank 1 does. No earlier best is consulted, so a repeated play can dispatch it
        // again.
        if (gradingSystem.CalculateGradeFromScore(score, results.Beatmap)?.rank > 0)
            ftueTriggers?.Dispatch(new(FtueTriggerEventType.OnMedalGained));

        GameResultPlayerData shown = new(results)
        {
            Score = score, Transaction = DeveloperRun.IsOn ? GenerateTransaction() : null,
            PreviousGrade = new()
            {
                requiredScoreFractions = [new() { Difficulty = results.Beatmap.GetDifficulty(), RequiredScoreFraction = 0.2f }],
            },
        };

        ending.Show(shown, onRetry, onAboutToRetry, () =>
        {
            onEnd();
            QuitGameImmediately();
        });
    }

    /// <summary>Returns invented rewards, so that developers see the whole results screen. The player doesn't get them.</summary>
    Transaction GenerateTransaction()
    {
        const int Coins = 150;
        var transaction = rewardSystem.CreateTransaction(RewardSource.GoldDiscBox);
        // Without a soft currency definition, the transaction is returned with no step added.
        if (currencies.SoftCurrencyDefinition is { } coins)
            transaction.AddStep(new CurrencyTransactionStep(coins, Coins, currencies.ActualSoftCurrencyAmount));
        return transaction;
    }

    public void ShowGameFailed(Action onResumeGame, Action onEndGame, int numStars) =>
        screenManager.RequestScreen<RhythmGameContinueScreen>(screen =>
    {
        // Without a screen nobody could answer, so the play ends here instead of waiting forever.
        if (!screen)
        {
            onEndGame();
            return;
        }
        // The fail count passed is 1 on every fail, and choosing to continue resumes at once, with
        // no payment executed.
        screen.Setup(answer =>
        {
            if (answer.Result == RhythmGameContinueScreenResult.ResultType.Continue) onResumeGame();
            else onEndGame();
        }, numStars, finishCount: 1);
        screen.Enter();
    });

    public void QuitGameImmediately() => gotoMainMenu.Dispatch(new());
}
