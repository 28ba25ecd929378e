using System.Collections;
using Kestrine.Game.Widgets.Currencies;
using Kestrine.Screens.Home;
using Kestrine.Screens.Menu;

namespace Kestrine.Screens.Leagues;

/// <summary>The league's tab. It takes the whole screen.</summary>
public sealed class LeagueScreenController : IMenuTab
{
    [Inject] readonly ScreenManager screenManager = null!;
    [Inject] readonly EventBus eventBus = null!;
    [Inject] readonly FeatureFlags featureFlags = null!;

    LeagueScreen? screen;

    public MainMenuModel.Tab Tab => MainMenuModel.Tab.Leaderboard;
    public MainMenuState State => MainMenuState.League;
    public bool IsAvailable => featureFlags.GlobalLeaderboardEnabled;
    public bool Active { get; private set; }

    public IEnumerator ShowCoroutine()
    {
        Active = true;
        yield return screenManager.GetScreen<LeagueScreen>(loaded => screen = loaded);
        while (screen && screen.State == ScreenState.TransitioningOut) yield return null;
        if (!screen || !Active) yield break;
        eventBus.Fire(new SetCurrencyHUDVisibility(false));
        eventBus.Fire(new SetMainMenuVisibilityEvent(false));
        eventBus.Fire(new SetProfileElementVisibility(false));
        screen.Enter(() =>
        {
            if (!Active && screen.CanClose()) screen.Close();
        });
    }

    public void Shutdown()
    {
        Active = false;
        if (screen && screen.CanClose()) screen.Close();
    }
}
