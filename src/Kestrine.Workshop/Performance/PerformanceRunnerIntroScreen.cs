/*
 * Shows which song is measured next, waits 5 seconds, then closes and hands the song's data to the
 * callback that starts the play. Setup fills the labels and also starts the countdown, so the time
 * runs from that call and not from Enter. The coroutine alone decides when the play starts;
 * OnUpdate only displays the time left.
 */
using System.Collections;
using static Kestrine.Workshop.Performance.PerformanceRunnerStateSetup;

namespace Kestrine.Workshop.Performance;

/// <summary>Announces the next measurement, and gives the machine time to become idle.</summary>
public sealed class PerformanceRunnerIntroScreen : UIScreen
{
    public const float TimeUntilStart = 5;

    [Authored] TamberText? title = null;
    [Authored] TamberText? runCount = null;
    [Authored] TamberText? info = null;
    [Authored] TamberText? countdownLabel = null;

    RunRhythmGameData? runRhythmGameData;
    Action<RunRhythmGameData> onScreenCompleteStartRun = static _ => { };
    DateTime timeToQuit;

    public void Setup(int index, int total, RunRhythmGameData runRhythmGameData, Action<RunRhythmGameData>? onScreenCompleteStartRun)
    {
        this.runRhythmGameData = runRhythmGameData;
        this.onScreenCompleteStartRun = onScreenCompleteStartRun ?? (static _ => { });
        if (title) title.SetLocalisedText(runRhythmGameData.Title);
        if (info) info.SetLocalisedText(runRhythmGameData.InfoText);
        // The index counts from 0, so the first of 3 songs shows "Test 1/3".
        if (runCount) runCount.SetLocalisedText($"Test {index + 1}/{total}");
        coroutineRunner.StartCoroutine(StartRun(TimeUntilStart));
        timeToQuit = Time.UtcNow.AddSeconds(TimeUntilStart);
    }

    IEnumerator StartRun(float delay)
    {
        yield return new WaitSeconds(delay);
        // The screen may have been destroyed during the delay; then the play isn't started.
        if (this) Close(() => onScreenCompleteStartRun(runRhythmGameData!));
    }

    protected override void OnUpdate()
    {
        // With 4.2 seconds left, this shows floor(5.2) = 5, and with 0.3 left it shows 1. Once the
        // time has passed, it stays at 0.
        if (countdownLabel) countdownLabel.SetLocalisedText($"Starting test in {SecondsUntil(timeToQuit)}s");
    }

    /// <summary>Returns the remaining seconds, rounded up, so that a countdown shows 1 until it ends.</summary>
    internal static int SecondsUntil(DateTime time) => Math.Max(0, (int)Math.Floor((time - Time.UtcNow).TotalSeconds + 1));
}
