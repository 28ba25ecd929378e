/*
 * Answers the action by showing MedalCountAchievedScreen, set up with that action, and hands back
 * the dialog's routine to be run.
 */
using Kestrine.Game.Tutorials;
using System.Collections;

namespace Kestrine.Screens.Home;

sealed class ShowFeatureUnlockedDialogActionRunner(ScreenManager screenManager) : BaseActionRunner<ShowFeatureUnlockedDialogAction>
{
    protected override IEnumerator? RunAction(ShowFeatureUnlockedDialogAction action, ActionRequest request) =>
        screenManager.ShowDialog<MedalCountAchievedScreen>(screen => screen.Setup(action));
}
