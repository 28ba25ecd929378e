/*
 * Shows the test tool's dialogs without running a test. Build starts a game session for the
 * background, creates a separate container for the automation, and schedules each display with At.
 * The scheduled steps share the variable shown, through which each new dialog's step removes the
 * one before it.
 */
using Kestrine.Automation.Dialogs;
using Kestrine.Automation.Running;
using Kestrine.Automation.Setup;
using Kestrine.Game.Start;
using Kestrine.Screens.Shell;

namespace Gallery.Scenes;

/// <summary>
/// The displays of an automated test: its name before it starts, marks where it touches the screen, a question to the person who watches,
/// and the results.
/// </summary>
public sealed class ScriptDialogs : GalleryScene
{
    public override float Duration => 4;

    public override void Build()
    {
        DeveloperRun.Begin(typeof(Bot).Assembly);
        var session = GameStart.Begin();
        session.Resolve<Signal<GotoMainMenu_Event>>()!.Dispatch(new(IsSessionStartEvent: true));
        var automation = Trialwick.CreateTrialwickDiContainer("", "");
        var dialogs = automation.Resolve<TrialwickDialogHelper>()!;
        var prefabs = TrialwickConfig.Load().PrefabConfig;
        // Not kept in shown, so it stays while the dialogs are replaced, and is there before the
        // touches are dispatched.
        dialogs.ShowDialog<TrialwickFeedbackUI>(prefabs.FeedbackUI);
        TrialwickDialog? shown = null;
        At(0, () => shown = dialogs.ShowDialog<TrialwickNextTestInDialog>(
            prefabs.NextTestInDialogPrefab, static next => next.Setup("FirstSong", 2.5f)));
        // Four touches from left to right: x is 0.2, 0.4, 0.6 and 0.8, at 0.8, 0.9, 1.0 and 1.1
        // seconds. The variable place is declared inside the loop so that each callback keeps its
        // own position.
        for (var i = 0; i < 4; i++)
        {
            var place = new Vector2(0.2f + i * 0.2f, 0.3f);
            At(0.8f + i * 0.1f, () => automation.Resolve<Signal<TrialwickTouchEvent>>()!.Dispatch(new(place, null)));
        }
        At(2, () =>
        {
            // Relies on the step at 0 having run, since shown is null until then.
            shown!.Object.Destroy();
            shown = dialogs.ShowDialog<TrialwickRequiresUserInputDialog>(prefabs.RequireUserInputDialogPrefab,
                static question => question.Setup("Does the cover of the song turn with its music?", null, null));
        });
        At(3.2f, () =>
        {
            shown!.Object.Destroy();
            // A made-up result for the summary: one test whose start and end are 95 seconds apart.
            TrialwickTest test = new(new("shop.feature", "shop.feature", "Buy", 1, [], null))
                { StartTime = Day, EndTime = Day.AddSeconds(95) };
            dialogs.ShowDialog<TrialwickTestrunCompleteDialog>(
                prefabs.TestrunCompleteDialog, summary => summary.Setup("every-night", [test]));
        });
    }
}
