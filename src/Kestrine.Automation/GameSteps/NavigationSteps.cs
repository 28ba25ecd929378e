/*
 * Moves the game between screens for a script: it opens a main menu tab, closes a dialog or
 * restarts the session. Where a step has arguments, Setup turns the parsed line into fields and
 * the action works from those. Switching tabs and restarting take several frames and so run as
 * coroutines, while closing a dialog is a single call.
 */
using System.Collections;
using Kestrine.Screens.Menu;
using Kestrine.Screens.News;

namespace Kestrine.Automation.GameSteps;

public sealed class ActiveTabStep : GameTrialwickStep<Set_active_tab_stepContext>
{
    MainMenuModel.Tab activeTab;
    /// <summary>
    /// Null if the script names no sub tab; the social screen's own first page is then used.
    /// </summary>
    SocialScreen.TabState? page;

    protected override void Setup(Set_active_tab_stepContext context)
    {
        var type = context.tabType();
        // Main is the fallback for a tab type that none of the tests recognise, so a new tab in
        // the grammar needs its own test here.
        activeTab = type.SHOP() != null ? MainMenuModel.Tab.Shop
            : type.LEADERBOARD() != null ? MainMenuModel.Tab.Leaderboard
            : type.EVENTS() != null ? MainMenuModel.Tab.Events
            : type.SOCIAL() != null ? MainMenuModel.Tab.Social : MainMenuModel.Tab.Main;
        if (context.in_sub_tab()?.subTabType() is not { } sub) return;
        page = sub.FRIENDS() != null ? SocialScreen.TabState.Friends
            : sub.NEWS() != null ? SocialScreen.TabState.News : SocialScreen.TabState.Social;
    }

    protected override IEnumerator? RunCoroutineAction()
    {
        Log($"Switching to tab: {activeTab}.");
        // The page is chosen before the flow starts, so that it is already set when the social tab
        // opens. For another tab, a sub tab in the script has no effect.
        if (activeTab == MainMenuModel.Tab.Social)
            resolver.Need<SocialScreenController>().ChoosePage(page ?? SocialScreen.GetFirstPage(resolver.Need<FeatureFlags>()));
        yield return resolver.Need<MainMenuController>().StartFlow(activeTab);
        yield return Wait(1);
        // The flow can finish without the tab having changed, so the model is asked which tab is
        // really active.
        if (resolver.Need<MainMenuModel>().ActiveTab != activeTab) LogError($"{activeTab} didn't open; it may be locked");
    }
}

/// <summary>Closes a dialog. The script gives the path of the dialog, or of an object in it.</summary>
public sealed class CloseBundlePopUp : GameTrialwickStep<Close_bundle_pop_upContext>
{
    TrialwickObjectPath objectPath = null!;

    protected override void Setup(Close_bundle_pop_upContext context) => objectPath = ReadObjectPath(context.object_path());

    protected override void RunAction()
    {
        // The nearest UIDialog is looked up from the given object, which is why a path to a button
        // inside the dialog works too.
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
