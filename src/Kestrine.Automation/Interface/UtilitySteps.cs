/*
 * Runs small helper steps for test scripts, such as logging, changing the game's speed, editing
 * Prefs and asking the tester. The steps don't depend on each other: Setup reads the arguments,
 * then RunAction acts at once or RunCoroutineAction waits over several frames. TakeScreenshotStep
 * uses both, and needs RunAction to start the capture before its coroutine waits for it.
 * Time.Scale and Prefs are global, so changes to them outlast the step that made them.
 */
using System.Collections;
using System.Text.RegularExpressions;
using Kestrine.Automation.Reports;
using Kestrine.Online.Accounts;

namespace Kestrine.Automation.Interface;

public sealed class LogStep : TrialwickStep<Log_stepContext>
{
    ITrialwickValue[] logValues = [];
    /// <summary>
    /// With neither flag set, the text is logged as a plain message. If both were set, the error
    /// would win.
    /// </summary>
    bool isWarning, isError;

    /// <summary>Reads the values one by one. Read together, they would form a list, whose text has blanks between the values.</summary>
    protected override void Setup(Log_stepContext context)
    {
        logValues = [.. context.value().SelectMany(static value => value.value_def()).Select(valueFactory.CreateFromContext)];
        isWarning = context.WARNING() != null;
        isError = context.ERROR() != null;
    }

    protected override void RunAction()
    {
        // Joins the values with nothing in between, so the script has to supply its own blanks.
        var text = string.Concat<ITrialwickValue>(logValues);
        if (isError) LogError(text);
        else if (isWarning) LogWarning(text);
        else Log(text);
    }
}

public sealed class SetGameSpeedStep : TrialwickStep<Set_game_speed_stepContext>
{
    float speed;

    protected override void Setup(Set_game_speed_stepContext context)
    {
        var value = context.game_speed_value();
        // A value that is none of the three named speeds gives 1, the normal speed.
        speed = value.slow() != null ? 0.1f
            : value.fast() != null ? 10
            : value.very_fast() != null ? 20 : 1;
    }

    protected override void RunAction() => Time.Scale = speed;
}

public sealed class ResetGameSpeedStep : TrialwickStep<Reset_game_speed_stepContext>
{
    /// <summary>
    /// Goes back to 1, not to the speed that was set before SetGameSpeedStep ran.
    /// </summary>
    protected override void RunAction() => Time.Scale = 1;
}

public sealed class ClearPlayerPrefsStep : TrialwickStep<Clear_players_prefs_stepContext>
{
    protected override void RunAction()
    {
        VeskorProvider.ClearVeskor();
        Prefs.DeleteAll();
        // Saved at once, so that the settings stay deleted even if the game is killed.
        Prefs.Save();
        Log("Cleared Player Prefs");
    }
}

public sealed class SetPlayerPrefsStep : TrialwickStep<Set_player_prefs_stepContext>
{
    ITrialwickValue key = null!, value = null!;

    protected override void Setup(Set_player_prefs_stepContext context)
    {
        key = ReadValue(context.value(0));
        value = ReadValue(context.value(1));
    }

    protected override void RunAction()
    {
        // The value is stored as a string, even if the script gives a number. Saving at once keeps
        // it if the game is killed.
        Prefs.SetString(key.GetStringValue(), value.GetStringValue());
        Prefs.Save();
        Log($"Set Player Prefs \"{key}\" to \"{value}\"");
    }
}

/// <summary>Logs an object's children as an error, to help find a path. So the step always fails.</summary>
public sealed class LogObjectChildrenStep : TrialwickStep<Log_object_children_stepContext>
{
    TrialwickObjectPath objectPath = null!;

    protected override void Setup(Log_object_children_stepContext context) => objectPath = ReadObjectPath(context.object_path());

    protected override void RunAction() => LogError(objectPath.Find() is { } found
        ? $"Children of {TrialwickObjectPath.Describe(found)}:\n{string.Join('\n', found.Children.Select(TrialwickObjectPath.Describe))}"
        : $"Cannot find object {objectPath}{objectPath.Diagnose()}");
}

/// <summary>Takes a screenshot for the report. Its name may contain folders.</summary>
public sealed partial class TakeScreenshotStep : TrialwickStep<Take_screenshot_stepContext>
{
    [Inject] readonly TrialwickScreenshotTaker trialwickScreenshotTaker = null!;
    /// <summary>
    /// Used when the script gives no name.
    /// </summary>
    string screenshotName = "TrialwickScreenshot";

    /// <summary>
    /// The slash is allowed because names may contain folders. Blanks and hyphens needn't be, since
    /// they are replaced before this pattern is applied.
    /// </summary>
    [GeneratedRegex("[^A-Za-z0-9/_]")]
    static partial Regex Forbidden { get; }

    protected override void Setup(Take_screenshot_stepContext context)
    {
        // The name is evaluated during Setup, unlike the values of the logging and Prefs steps,
        // whose text is read when they run.
        if (context.value() is { } name) screenshotName = RemoveNonAlphanumeric(ReadValue(name).GetStringValue());
    }

    /// <summary>
    /// The order matters. Hyphens and blanks become underscores before the other characters are
    /// deleted, and leading slashes go last, because a deletion can expose one: "../a b" becomes
    /// "../a_b", then "/a_b", then "a_b".
    /// </summary>
    static string RemoveNonAlphanumeric(string screenshotName) =>
        Forbidden.Replace(screenshotName.Replace('-', '_').Replace(' ', '_'), "").TrimStart('/');

    protected override void RunAction()
    {
        // Without a picture, a runner or an active test, nothing is attached and no error is
        // logged.
        if (trialwickScreenshotTaker.CaptureScreenshot(screenshotName) is { } picture)
            TrialwickTestRunner.Instance?.ActiveTest?.AttachScreenshot(picture);
    }

    /// <summary>Waits for the screenshot, which would otherwise show the effect of the next steps.</summary>
    protected override IEnumerator? RunCoroutineAction() => WaitUntil(() => !trialwickScreenshotTaker.IsBusy);
}

/// <summary>Asks the tester a question that no script can answer.</summary>
public sealed class RequiresUserInputStep : TrialwickStep<Requires_user_input_stepContext>
{
    [Inject] readonly TrialwickDialogHelper dialogs = null!;
    ITrialwickValue displayTextValue = null!;

    /// <summary>
    /// The step waits for a person, so its limit is higher than the 120 of the scrolling steps.
    /// </summary>
    protected override float TimeoutDuration => 300;
    protected override void Setup(Requires_user_input_stepContext context) => displayTextValue = ReadValue(context.value());

    protected override IEnumerator? RunCoroutineAction()
    {
        var text = displayTextValue.GetStringValue();
        // Null means that the tester hasn't answered yet. The dialog's two callbacks set it, which
        // ends the wait below.
        bool? answer = null;
        var dialog = dialogs.ShowDialog<TrialwickRequiresUserInputDialog>(TrialwickConfig.Load().PrefabConfig.RequireUserInputDialogPrefab,
            asked => asked.Setup(text, () => answer = true, () => answer = false));
        if (!dialog)
        {
            LogError("Failed User Input Section, there is nowhere to ask");
            yield break;
        }
        // The finally block also runs if the iterator is disposed during the wait, so an
        // unanswered dialog is removed as well.
        try { yield return WaitUntil(() => answer != null); }
        finally { dialog.Object.Destroy(); }
        if (answer == true) Log("Passed User Input Section: " + text);
        else LogError("Failed User Input Section: " + text);
        // Leaves a frame between destroying the dialog and the end of the step.
        yield return null;
    }
}
