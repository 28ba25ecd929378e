using System.Collections;
using Kestrine.Game.Commands;
using Kestrine.Game.UI.Loading;

namespace Kestrine.Game.Tutorials;

sealed class ConditionalActionRunner(ActionsSystem actions, Requirements requirements) : BaseActionRunner<ConditionalAction>
{
    protected override IEnumerator? RunAction(ConditionalAction action, ActionRequest request)
    {
        if (!requirements.IsRequirementsMet(action.requirement)) yield break;
        if (actions.Run(ActionRequest.FromActions(action.actions)) is { } nested) yield return nested;
    }
}

sealed class WaitActionRunner(EventBus eventBus) : BaseActionRunner<WaitAction>
{
    protected override IEnumerator? RunAction(WaitAction action, ActionRequest request)
    {
        using var locked = (action.lockInteraction ? eventBus : null).LockInteraction("WaitActionRunner");
        yield return new WaitSeconds(action.waitSeconds);
    }
}

sealed class ShowDialogActionRunner(
    VantorFactory vantorFactory, EventBus eventBus, LoadingScreenController loadingScreens, GameCanvas gameCanvas)
    : BaseActionRunner<ShowDialogAction>
{
    protected override IEnumerator? RunAction(ShowDialogAction action, ActionRequest request)
    {
        // The dialog may need services of the menus or of the play, so the current scene's factory creates it.
        var scene = DiSceneContext.Current;
        var factory = scene ? scene.Container.Resolve<VantorFactory>()! : vantorFactory;
        UIDialog? shown = null;
        var isOpen = true;
        var locked = eventBus.LockInteraction("ShowDialogActionRunner");

        factory.InstantiateUIDialog<UIDialog>(action.Dialog, dialog =>
        {
            locked.Dispose();
            shown = dialog;
            isOpen = dialog;
            if (!dialog) return;

            // The loading screen may be waiting for this tutorial. If the loading screen covered the dialog, the player could never close
            // the dialog.
            if (loadingScreens.Covers) dialog.Object.SetParent(gameCanvas.TransitionLayer.Object, keepWorldPlacement: false);
            // The back key may end the play below the dialog. After that, the dialog's buttons would do nothing, so the dialog is
            // destroyed, too.
            if (scene) scene.Container.Resolve<Signal<ContextDisabledEvent>>()?.Add(_ => dialog.Object.Destroy(), dialog);

            dialog.SetDestroyOnTransitionOut(true);
            // The next action begins while the dialog closes. The dialog may also be destroyed without closing.
            dialog.OnScreenClose += _ => isOpen = false;
            dialog.OnScreenDestroy += _ => isOpen = false;
            dialog.Enter();
        });

        try
        {
            while (isOpen) yield return null;
        }
        finally
        {
            // A restart doesn't clear the layer of the loading screens, where the dialog may be.
            if (isOpen && shown) shown.Object.Destroy();
        }
    }
}

sealed class SetFtueFlagActionRunner(
    IMorvicClient morvicClient, UserFtueFlags userFtueFlags, ICoroutineRunner coroutineRunner) : BaseActionRunner<SetFtueFlagAction>
{
    protected override IEnumerator? RunAction(SetFtueFlagAction action, ActionRequest request)
    {
        coroutineRunner.StartCoroutine(Set(action));
        return null;
    }

    /// <summary>Sets a tutorial flag. Waits for a pending request to the server first, since no command can run meanwhile.</summary>
    IEnumerator Set(SetFtueFlagAction action)
    {
        while (morvicClient.WaitingForRpcResult) yield return null;
        if (action.Flag is not { } flag || userFtueFlags.IsFlagSet(flag) == action.Value) yield break;
        if (flag.PerSessionClientOnly) userFtueFlags.SetLocalClientFlag(flag, action.Value);
        else morvicClient.Execute(new SetFtueFlag_MorvicAudit(Config.Root) { Flag = flag, Value = action.Value });
    }
}

sealed class ModifyFtueCounterActionRunner(
    IMorvicClient morvicClient, UserFtueCounters userFtueCounters) : BaseActionRunner<ModifyFtueCounterAction>
{
    protected override IEnumerator? RunAction(ModifyFtueCounterAction action, ActionRequest request)
    {
        var changes = action.ResetToZero ? userFtueCounters.GetCount(action.Counter) != 0 : action.ValueDelta != 0;
        if (action.Counter != null && changes)
            morvicClient.Execute(new ModifyFtueCounter_MorvicAudit(Config.Root)
            {
                counter = action.Counter, changeDelta = action.ValueDelta, resetToZero = action.ResetToZero,
                resetToZeroAndApplyDelta = action.ResetToZeroAndApplyDelta,
            });
        return null;
    }
}

sealed class RefreshFtueUIElementsActionRunner(
    Signal<FtueStateInvalidatedEvent> stateInvalidated) : BaseActionRunner<RefreshFtueUIElementsAction>
{
    protected override IEnumerator? RunAction(RefreshFtueUIElementsAction action, ActionRequest request)
    {
        stateInvalidated.Dispatch(default);
        return null;
    }
}

sealed class SetFtueElementVisibilityActionRunner(FtueUiElements ftueUiElements) : BaseActionRunner<SetFtueElementVisibilityAction>
{
    protected override IEnumerator? RunAction(SetFtueElementVisibilityAction action, ActionRequest request)
    {
        foreach (var element in action.elements.Select(ftueUiElements.FindLastActiveElementById))
        {
            if (!element) continue;
            if (action.show == YesNoAny.Any) element.Refresh();
            else element.SetVisible(action.show == YesNoAny.Yes);
        }
        return null;
    }
}

sealed class FtueTriggerActionRunner(Signal<FtueTriggerEvent> triggerSignal) : BaseActionRunner<FtueTriggerAction>
{
    protected override IEnumerator? RunAction(FtueTriggerAction action, ActionRequest request)
    {
        if (action.trigger == FtueTriggerEventType.NA) return null;
        FtueTriggerEvent evt = new(action.trigger, action.triggerable_id, createResult: action.waitToFinish);
        triggerSignal.Dispatch(evt);
        return evt.ResultOutput is { ActionCoroutine: not null } result ? WaitFor(result) : null;
    }

    static IEnumerator WaitFor(FtueTriggerEvent.Result result)
    {
        yield return result.ActionCoroutine;
    }
}

sealed class RefreshShopSystemActionRunner(IMorvicClient morvicClient) : BaseActionRunner<RefreshShopSystemAction>
{
    protected override IEnumerator? RunAction(RefreshShopSystemAction action, ActionRequest request)
    {
        morvicClient.Execute(new ShopSystemRefresh_MorvicAudit(Config.Root));
        return null;
    }
}

public static class TutorialServices
{
    public static void BindTutorials(this DiVantorContainer container)
    {
        container.BindSignal<FtueTriggerEvent>();
        container.BindSignal<FtueStateInvalidatedEvent>();

        container.Bind<FtueTaggedUis>();
        container.Bind<ActionsSystem>();
        container.Bind<FtueTriggersSystem>();
        container.Bind<FtueUiElements>();

        container.BindCollection<IActionRunner>().From<ConditionalActionRunner>();
        container.BindCollection<IActionRunner>().From<WaitActionRunner>();
        container.BindCollection<IActionRunner>().From<ShowDialogActionRunner>();
        container.BindCollection<IActionRunner>().From<SetFtueFlagActionRunner>();
        container.BindCollection<IActionRunner>().From<ModifyFtueCounterActionRunner>();
        container.BindCollection<IActionRunner>().From<RefreshFtueUIElementsActionRunner>();
        container.BindCollection<IActionRunner>().From<SetFtueElementVisibilityActionRunner>();
        container.BindCollection<IActionRunner>().From<FtueTriggerActionRunner>();
        container.BindCollection<IActionRunner>().From<RefreshShopSystemActionRunner>();
    }
}

public readonly record struct FtueStateInvalidatedEvent;
