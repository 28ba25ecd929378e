using System.Collections;
using Kestrine.Game.Start;
using Kestrine.Screens.Menu;

namespace Kestrine.Automation.GameSteps;

public sealed class ActiveTabStep : GameTrialwickStep<Set_active_tab_stepContext>
{
    MainMenuModel.Tab activeTab;
    string? subTab;

    protected override void Setup(Set_active_tab_stepContext context)
    {
        var type = context.tabType();
        activeTab = type.SHOP() != null ? MainMenuModel.Tab.Shop : type.LEADERBOARD() != null ? MainMenuModel.Tab.Leaderboard
            : type.EVENTS() != null ? MainMenuModel.Tab.Events : type.SOCIAL() != null ? MainMenuModel.Tab.Social : MainMenuModel.Tab.Main;
        subTab = context.in_sub_tab()?.subTabType().GetText();
    }

    protected override IEnumerator? RunCoroutineAction()
    {
        Log($"Switching to tab: {activeTab}.");
        yield return resolver.Need<MainMenuController>().StartFlow(activeTab);
        yield return Wait(1);
        if (resolver.Need<MainMenuModel>().ActiveTab != activeTab) LogError($"{activeTab} didn't open; it may be locked");
        else if (subTab != null && !subTab.Equals("news", StringComparison.OrdinalIgnoreCase))
            LogError($"{activeTab} has no part called {subTab}");
    }
}

/// <summary>Closes the dialog at a path, or the one that a part of it belongs to.</summary>
public sealed class CloseBundlePopUp : GameTrialwickStep<Close_bundle_pop_upContext>
{
    TrialwickObjectPath objectPath = null!;

    protected override void Setup(Close_bundle_pop_upContext context) => objectPath = ReadObjectPath(context.object_path());

    protected override void RunAction()
    {
        if (objectPath.GetNearest<UIDialog>() is { } dialog) dialog.TryClose();
        else LogError($"Cant find dialog {objectPath}{objectPath.Diagnose()}");
    }
}

public sealed class RestartSessionStep : GameTrialwickStep<Restart_session_stepContext>
{
    protected override IEnumerator? RunCoroutineAction()
    {
        resolver.Need<Signal<RestartEvent>>().Dispatch(default);
        yield return Wait(5);
    }
}
