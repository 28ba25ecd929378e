using System.Collections;
using Kestrine.Game.Sound;
using Kestrine.Game.Start;
using Kestrine.Game.Tutorials;

namespace Kestrine.Screens.Tutorials;

sealed class ShowTutorialPopupActionRunner(VantorFactory vantorFactory, EventBus eventBus) : BaseActionRunner<ShowTutorialPopupAction>
{
    /// <summary>
    /// Shows a popup. The routine ends when the popup has closed or, if the action doesn't wait for that, when it has opened.
    /// </summary>
    protected override IEnumerator? RunAction(ShowTutorialPopupAction action, ActionRequest request)
    {
        if (AppProfile.IsMarketingBuild) yield break;
        // The element that the popup explains may have just appeared, and can't be found before its first frame.
        yield return null;

        var isOpen = true;
        var isMade = false;
        var locked = eventBus.LockInteraction("ShowDialogActionRunner");
        var factory = DiSceneContext.Current is { } scene && scene ? scene.Container.Resolve<VantorFactory>()! : vantorFactory;

        factory.InstantiateUIScreen<BaseTutorialPopupUi>(action.prefab, ScreenLayer.Dialog, popup =>
        {
            locked.Dispose();
            isMade = popup;
            isOpen = popup;
            if (!popup) return;
            popup.OnScreenDestroy += _ => isOpen = false;
            popup.Setup(action, _ => isOpen = false);
            popup.Enter();
        });
        while (isOpen && !(isMade && action.continueWithoutWaiting)) yield return null;
    }
}
