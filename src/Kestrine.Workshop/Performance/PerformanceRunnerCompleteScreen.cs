/*
 * Counts down 5 seconds and then quits, unless the player cancels and later quits by button. The
 * time is kept twice: the coroutine started in OnStarted decides when to quit, while timeToQuit
 * only feeds the label. Both use CountdownTime and must stay in step.
 */
using System.Collections;

namespace Kestrine.Workshop.Performance;

/// <summary>Shown when all songs are measured. The game quits after a countdown, unless it is cancelled.</summary>
public sealed class PerformanceRunnerCompleteScreen : UIScreen
{
    public const float CountdownTime = 5;

    /// <summary>
    /// Each of these may be missing in the layout. Without the cancel button, the countdown still
    /// runs and quits the game.
    /// </summary>
    [Authored] UIButton? finishButton = null;
    [Authored] UIButton? cancelAutoQuitButton = null;
    [Authored] TamberText? countdownLabel = null;

    DateTime timeToQuit;
    bool countingDown;
    Routine? quitCoroutine;

    public void Setup()
    {
        if (finishButton) finishButton.AddListener(Finish);
        if (cancelAutoQuitButton) cancelAutoQuitButton.AddListener(CancelAutoQuit);
    }

    protected override void OnStarted()
    {
        timeToQuit = Time.UtcNow.AddSeconds(CountdownTime);
        quitCoroutine = StartRoutine(Countdown(CountdownTime));
        Show(counting: true);
    }

    protected override void OnUpdate()
    {
        if (countingDown && countdownLabel)
            countdownLabel.SetLocalisedText($"Quitting In {PerformanceRunnerIntroScreen.SecondsUntil(timeToQuit)}s");
    }

    IEnumerator Countdown(float seconds)
    {
        yield return new WaitSeconds(seconds);
        Finish();
    }

    void CancelAutoQuit()
    {
        Show(counting: false);
        // Without this, the game would still quit although the label is hidden.
        quitCoroutine?.Stop();
        quitCoroutine = null;
    }

    void Show(bool counting)
    {
        countingDown = counting;
        // Only one button shows at a time: cancel during the countdown, finish after it was
        // cancelled.
        if (finishButton) finishButton.Object.Active = !counting;
        if (cancelAutoQuitButton) cancelAutoQuitButton.Object.Active = counting;
        if (countdownLabel) countdownLabel.Object.Active = counting;
    }

    static void Finish() => Engine.Quit();
}
