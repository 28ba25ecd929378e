using System.Collections;
using Kestrine.Game.Start;
using Kestrine.Screens.Menu;

namespace Kestrine.Automation.GameSteps;

public sealed class ActiveTabStep : TrialwickStep<Set_active_tab_stepContext>
{
    MainMenuModel.Tab tab;

    protected override void Setup(Set_active_tab_stepContext context)
    {
        var type = context.tabType();
        tab = type.SHOP() != null ? MainMenuModel.Tab.Shop : type.LEADERBOARD() != null ? MainMenuModel.Tab.Leaderboard
            : type.EVENTS() != null ? MainMenuModel.Tab.Events : type.SOCIAL() != null ? MainMenuModel.Tab.Social : MainMenuModel.Tab.Main;
        if (context.in_sub_tab() != null) LogError("No step can choose a part of a tab yet");
    }

    protected override IEnumerator? RunCoroutineAction()
    {
        Log($"Switching to tab: {tab}.");
        yield return resolver.Need<MainMenuController>().StartFlow(tab);
        yield return Wait(1);
        if (resolver.Need<MainMenuModel>().ActiveTab != tab) LogError($"{tab} didn't open; it may be locked");
    }
}

public sealed class RestartSessionStep : TrialwickStep<Restart_session_stepContext>
{
    protected override IEnumerator? RunCoroutineAction()
    {
        resolver.Need<Signal<RestartEvent>>().Dispatch(default);
        yield return Wait(5);
    }
}
