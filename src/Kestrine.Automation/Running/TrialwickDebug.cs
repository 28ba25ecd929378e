/*
 * Writes the running test's tree of steps, with their states, to the log on request from a console
 * menu entry. Adding and removing the entry need the same path, since both build its key from it.
 */
using Quillon.UI.Console;

namespace Kestrine.Automation.Running;

/// <summary>Adds an entry to the console's menu that logs the state of the running test's steps.</summary>
static class TrialwickDebug
{
    const string Name = "Log Active State";

    public static void AddZephConsoleDebug(string consolePath) => ZephConsole.AddMenu(consolePath + Name, LogActiveState);
    public static void RemoveZephConsoleDebug(string consolePath) => ZephConsole.RemoveMenu(consolePath + Name);

    /// <summary>
    /// Checks from the runner inwards, so the message names the first thing that is missing.
    /// </summary>
    public static void LogActiveState()
    {
        if (TrialwickTestRunner.Instance is not { } runner) Write("TrialwickTestRunner not active");
        else if (runner.ActiveTest is not { } test) Write("No Active Test");
        else if (test.Scenario.Scenario is not { } scenario) Write("No Active Test Scenario");
        else if (test.ScenarioYield == null) Write("No Active Test Scenario Coroutine");
        else LogStepRecursive(scenario, 0);
    }

    /// <summary>
    /// Each level adds one space: the scenario has none, its steps one, their children two.
    /// </summary>
    static void LogStepRecursive(ITrialwickStep step, int indent)
    {
        Write($"{new string(' ', indent)}{step.Name} [{step.State}]");
        foreach (var child in step.GetChildren()) LogStepRecursive(child, indent + 1);
    }

    static void Write(string text) => Logger.LogCh(TrialwickDefines.LogChannel, text);
}
