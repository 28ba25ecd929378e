using System.Collections;
using Kestrine.Game.Sound;
using Kestrine.Game.Start;
using Kestrine.Game.Tutorials;

namespace Kestrine.Screens.Tutorials;

sealed class ShowTutorialPopupActionRunner(VantorFactory vantorFactory, EventBus eventBus) : BaseActionRunner<ShowTutorialPopupAction>
{
    /// <summary>Ends once the popup has gone, or stands if nobody is to wait for it, or at once when there is none.</summary>
    protected override IEnumerator? RunAction(ShowTutorialPopupAction action, ActionRequest request)
    {
        if (AppProfile.IsMarketingBuild) yield break;
        // What it points at may have appeared with the lesson, and nobody finds that before its first frame.
        yield return null;
        var (isOpen, isMade) = (true, false);
        var locked = eventBus.LockInteraction("ShowDialogActionRunner");
        var factory = DiSceneContext.Current is { } scene && scene ? scene.Container.Resolve<VantorFactory>()! : vantorFactory;
        factory.InstantiateUIScreen<BaseTutorialPopupUi>(action.prefab, ScreenLayer.Dialog, popup =>
        {
            locked.Dispose();
            isMade = isOpen = popup;
            if (!popup) return;
            popup.OnScreenDestroy += _ => isOpen = false;
            popup.Setup(action, _ => isOpen = false);
            popup.Enter();
        });
        while (isOpen && !(isMade && action.continueWithoutWaiting)) yield return null;
    }
}
