namespace Kestrine.Automation.Running;

/// <summary>Starts a run of scripted tests when the game starts.</summary>
public static class TrialwickTestRunnerStarter
{
    /// <summary>Starts a test run. Called after the engine has started, and before the game begins.</summary>
    /// <param name="name">The name of a configuration or a test.</param>
    /// <param name="isWatched">Whether a tester watches the run, reads the results, and then closes the game.</param>
    /// <returns>A function that returns whether all tests passed, to be called when the game has ended.</returns>
    public static Func<bool> Start(string name, bool isWatched)
    {
        Time.UtcNow = TrialwickBootstrapper.FirstDay;

        // Without a screen, the run needn't be drawn, and goes as fast as it can.
        if (!Engine.Platform.HasScreen)
        {
            Time.Step = 1 / 60.0;
            Drawing.IsOn = false;
        }

        TrialwickTestRunner runner = new(Trialwick.CreateTrialwickDiContainer(
            TrialwickDefines.Repository, Path.Combine(TrialwickDefines.Results, name.Replace('/', '.').TrimEnd('.'))));
        Engine.Quitting += () =>
        {
            runner.Dispose();
            Console.WriteLine(runner.HasPassed ? $"{name} passed" : runner.Report);
        };

        if (isWatched) runner.ManualConfigRun(name);
        else runner.DeviceFarmRun(name);
        return () => runner.HasPassed;
    }
}
