using System.Collections;
using Quillon.UI.Console;

namespace Kestrine.Automation.Running;

public enum RunnerState { None = 0, DownloadingTestData = 1, Setup = 2, RunningTests = 3, UploadingResults = 4, TimedOut = 5, Complete = 6 }

public enum TestCompleteAction { Nothing = 0, DisplayResultSummary = 1, QuitApp = 2 }

/// <summary>Plays tests one after another, each as a new player, and leaves results, a log and pictures of what failed.</summary>
public sealed class TrialwickTestRunner : IDisposable
{
    const string ConsolePath = "Automation/", StopName = "Stop Current Test";

    readonly DiContainer trialwickDiContainer;
    readonly TrialwickLogger logger;
    TestCompleteAction testCompleteAction = TestCompleteAction.DisplayResultSummary;
    Routine? running;
    TrialwickFeedbackUI? feedback;
    bool lacksData, isOver;
    /// <summary>The number of log entries that belong to earlier tests.</summary>
    int logged;

    /// <param name="container">From <see cref="Trialwick.CreateTrialwickDiContainer"/>. It is destroyed at the end of the run.</param>
    public TrialwickTestRunner(DiContainer container)
    {
        trialwickDiContainer = container;
        logger = Need<TrialwickLogger>();
        Need<TrialwickErrorHandling>();
        Instance = this;
    }

    /// <summary>The runner that is active now. Null if there is none.</summary>
    public static TrialwickTestRunner? Instance { get; private set; }
    public static bool IsActive => Instance != null;

    public RunnerState State { get; private set; }
    public TrialwickTestrunConfig? ActiveConfig { get; private set; }
    public TrialwickTest? ActiveTest { get; private set; }
    public IReadOnlyList<TrialwickTest> Tests { get; private set; } = [];

    public bool IsDone => State == RunnerState.Complete;
    public bool HasPassed => isOver && !lacksData && Tests.Count > 0 && Tests.All(static test => test.State == TrialwickStepState.Passed);
    /// <summary>All errors, with their places in the scripts. Each is listed once, as several tests may fail for the same reason.</summary>
    public string Report => string.Join('\n', logger.Errors.Select(static entry => entry.ToString()).Distinct());

    /// <summary>Starts an unattended run: the game quits when it is over.</summary>
    public void DeviceFarmRun(string name) => Start(name, TestCompleteAction.QuitApp);

    /// <summary>Starts a run for a tester, who watches it and then reads the results.</summary>
    public void ManualConfigRun(string name) => Start(name, TestCompleteAction.DisplayResultSummary);

    /// <summary>Starts a run. By default, the game doesn't quit afterwards, for callers that run the engine's frames themselves.</summary>
    public void Start(string name, TestCompleteAction whenDone = TestCompleteAction.Nothing)
    {
        testCompleteAction = whenDone;
        Need<TrialwickTestResultsUploader>().Clear();
        running = Routine.Start(RunToTheEnd(RunConfigCoroutine(name)));
    }

    /// <summary>Runs a single scenario, for a tool that records or writes it. Nothing is reported.</summary>
    public void InputRecorderRun(ScenarioData scenarioData)
    {
        testCompleteAction = TestCompleteAction.Nothing;
        running = Routine.Start(RunToTheEnd(RunTests(null, [new(scenarioData)], report: false)));
    }

    IEnumerator RunToTheEnd(IEnumerator run)
    {
        logger.Start();
        // Waits, since the program that started the game may still be looking for its window.
        if (testCompleteAction == TestCompleteAction.QuitApp) yield return new WaitSeconds(5);
        // An exception ends the run, and is logged.
        yield return new RoutineDriver(run, failed: e => logger.LogException(e));
        isOver = true;
        if (testCompleteAction == TestCompleteAction.DisplayResultSummary) yield return ShowSummary();
        Dispose();
        if (testCompleteAction != TestCompleteAction.Nothing) Engine.Quit();
    }

    /// <param name="name">
    /// The name of a configuration or a test, such as "first_hour.FirstSong"; or a part of tests' names, or their "@tag".
    /// </param>
    IEnumerator RunConfigCoroutine(string name)
    {
        State = RunnerState.DownloadingTestData;
        var scenarios = Need<TrialwickScenarios>();
        yield return scenarios.DownloadAndCacheTests();
        // If the download failed, the old tests are played, but the run can't pass.
        lacksData = logger.Errors.Any();

        var config = scenarios.Configs.FirstOrDefault(config => RegexHelper.RegexExactMatch(config.Id, name));
        var tests = config != null ? CreateTestsForConfig(config, scenarios.Scenarios)
            : [.. scenarios.Scenarios.Where(scenario => scenario.ScenarioPath == name
                // A file that can't be parsed is played, too: this logs the reason.
                || scenario.IsUnread && name.StartsWith(scenario.ScenarioPath, StringComparison.Ordinal))
                .Select(static scenario => new TrialwickTest(scenario))];
        if (config == null && tests.Count == 0 && name != "")
            tests = [.. scenarios.GetFilteredScenarios(name).Select(static scenario => new TrialwickTest(scenario))];

        if (config == null && tests.Count == 0)
        {
            var options = scenarios.Configs.Select(static config => config.Id)
                .Concat(scenarios.Scenarios.Select(static scenario => scenario.ScenarioPath));
            logger.LogError($"Cannot find Trialwick Testrunner config {name}. Options are: {string.Join(", ", options)}");
            yield break;
        }

        if (tests.Count == 0) logger.LogError($"No test has a tag of {config!.Id}: @{string.Join(" @", config.Tags)}");
        logger.Log($"Running: {name}. Test count: {tests.Count}");
        yield return RunTests(config, tests, report: true);
    }

    public static List<TrialwickTest> CreateTestsForConfig(TrialwickTestrunConfig config, IReadOnlyList<ScenarioData> scenarios) =>
        [.. scenarios.Where(scenario => scenario.IsUnread || scenario.Tags.Intersect(config.Tags).Any())
            .Select(static scenario => new TrialwickTest(scenario))];

    IEnumerator RunTests(TrialwickTestrunConfig? config, IReadOnlyList<TrialwickTest> tests, bool report)
    {
        State = RunnerState.Setup;
        ActiveConfig = config;
        Tests = tests;
        if (tests.Count == 0) logger.Log("No Active Test");
        var session = Need<TrialwickSession>().SessionId;
        logger.Log($"*** Test SessionId *** {session}");
        if (report && config != null) yield return Need<TrialwickConfigMetadataUploader>().UploadConfigMetadata(session, config);
        if (report) yield return Need<TrialwickTestmoReporter>().Start(config);

        // Errors while the game starts belong to the first test.
        logged = logger.GetLogs().Count;
        yield return Need<TrialwickBootstrapper>().EnsureBootstrapped();
        feedback = Need<TrialwickDialogHelper>().ShowDialog<TrialwickFeedbackUI>(TrialwickConfig.Load().PrefabConfig.FeedbackUI);
        TrialwickDebug.AddZephConsoleDebug(ConsolePath);
        ZephConsole.AddMenu(ConsolePath + StopName, ManuallyStopTest);

        State = RunnerState.RunningTests;
        var watch = Routine.Start(AppiumTimeoutTracker());
        try
        {
            foreach (var test in tests)
            {
                yield return RunTest(test);
                if (report)
                    yield return Need<TrialwickTestmoReporter>().ReportTest(test.Scenario.FullPath, test.Scenario.FeaturePath, test);
            }
        }
        finally { watch.Stop(); }

        if (tests.Count(static test => test.State == TrialwickStepState.Skipped) is > 0 and var skipped)
            logger.LogError($"The run took too long: {skipped} of {tests.Count} tests were left out");

        State = RunnerState.UploadingResults;
        if (!report) yield break;
        yield return Need<TrialwickTestmoReporter>().Stop();
        yield return Need<TrialwickTestResultsUploader>().UploadResults(tests);
        yield return Need<TrialwickLogsUploader>().UploadLogs(logger);
        yield return Need<TrialwickScreenshotTaker>().UploadScreenshots();
    }

    IEnumerator RunTest(TrialwickTest test)
    {
        ActiveTest = test;
        test.StartTime = DateTime.UtcNow;
        if (State == RunnerState.RunningTests) yield return new RoutineDriver(Play(test), failed: e => logger.LogException(e));
        else test.Skip();
        Need<TrialwickCallbackController>().Reset();
        // Waits for the next frame, since errors are reported a frame late, and screenshots are taken at the end of a frame.
        yield return null;
        test.Logs = [.. logger.GetLogs().Skip(logged)];
        logged += test.Logs.Count;
        if (test.Scenario.Scenario is { } scenario && test.Logs.Any(static entry => entry.IsError))
            scenario.State = TrialwickStepState.Failed;
        test.EndTime = DateTime.UtcNow;
        ActiveTest = null;
    }

    IEnumerator Play(TrialwickTest test)
    {
        var trialwick = Need<Trialwick>();
        TrialwickScenarioStep? scenario = null;
        // If a step can't be created, only its own test fails.
        try { scenario = test.Scenario.Scenario = trialwick.LoadTest(test.Scenario); }
        catch (Exception e) { logger.LogException(e); }
        if (scenario == null) yield break;
        yield return scenario.Prepare();
        if (ZephConsoleLogger.Instance is { } console) console.ShowConsoleOnError = true;
        if (ActiveConfig != null) yield return PlaySetup(ActiveConfig, test);
        yield return ShowTestCountdown(test);
        test.StartTime = DateTime.UtcNow;
        test.ScenarioYield = Routine.Start(scenario.RunRootScenario());
        yield return test.ScenarioYield;
        test.ScenarioYield = null;
    }

    /// <summary>Plays the configuration's setup scenario. If it fails, the test fails.</summary>
    IEnumerator PlaySetup(TrialwickTestrunConfig config, TrialwickTest test)
    {
        try { test.Setup = Need<Trialwick>().LoadSetup(config); }
        catch (Exception e) { logger.LogException(e); }
        // Callbacks that the setup registers stay active in the test.
        if (test.Setup != null) yield return test.Setup.RunRootScenario();
    }

    /// <summary>Counts down before a test starts. Skipped when there is no screen.</summary>
    IEnumerator ShowTestCountdown(TrialwickTest test)
    {
        if (!Engine.Platform.HasScreen) yield break;
        var secondsLeft = TrialwickDefines.SecondsDelayBeforeStartingTest;
        var dialog = Need<TrialwickDialogHelper>().ShowDialog<TrialwickNextTestInDialog>(
            TrialwickConfig.Load().PrefabConfig.NextTestInDialogPrefab, shown => shown.Setup(test.Scenario.ScenarioName, secondsLeft));
        for (; dialog && secondsLeft > 0; secondsLeft -= Time.UnscaledDelta)
        {
            dialog.UpdateTimer(secondsLeft);
            yield return null;
        }
        if (dialog) dialog.Object.Destroy();
    }

    /// <summary>
    /// Ends the run when its time is up: the current test is still played to its end, and the remaining ones are skipped.
    /// </summary>
    IEnumerator AppiumTimeoutTracker()
    {
        for (var end = Time.Unscaled + TrialwickDefines.AppiumTimeoutDurationSeconds; Time.Unscaled <= end;) yield return null;
        State = RunnerState.TimedOut;
        logger.LogWarning("Appium Timeout");
    }

    /// <summary>Fails the test that is playing; the next one follows.</summary>
    public void ManuallyStopTest() => logger.LogError("Stopping Current Test");

    IEnumerator ShowSummary()
    {
        if (!Engine.Platform.HasScreen) yield break;
        var summary = Need<TrialwickDialogHelper>().ShowDialog<TrialwickTestrunCompleteDialog>(
            TrialwickConfig.Load().PrefabConfig.TestrunCompleteDialog, shown => shown.Setup(ActiveConfig?.Id, Tests));
        while (summary) yield return null;
    }

    T Need<T>() where T : class => trialwickDiContainer.Resolve<T>()!;

    /// <summary>Ends the run. Its results can still be read.</summary>
    public void Dispose()
    {
        if (State == RunnerState.Complete) return;

        State = RunnerState.Complete;
        running?.Stop();
        // Prevents a screenshot after the next error, since nothing is drawn any more.
        ActiveTest = null;

        if (!isOver) logger.LogError("The run was broken off");
        logger.Close();
        // The log is saved even if the run was interrupted.
        Need<TrialwickLogsUploader>().Keep(logger);

        TrialwickDebug.RemoveZephConsoleDebug(ConsolePath);
        ZephConsole.RemoveMenu(ConsolePath + StopName);
        if (ZephConsole.Exists) ZephConsole.instance!.Visible = false;
        if (feedback) feedback.Object.Destroy();
        trialwickDiContainer.Destroy();
        if (Instance == this) Instance = null;
    }
}
