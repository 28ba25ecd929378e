using Kestrine.Game.Tutorials;
using Kestrine.Screens.Menu;

namespace Kestrine.Screens.Leagues;

/// <summary>The league's tab. It takes the whole screen.</summary>
public sealed class LeagueScreenController(FeatureFlags featureFlags, FtueUiElements ftueUiElements) : ScreenTab<LeagueScreen>
{
    public override MainMenuModel.Tab Tab => MainMenuModel.Tab.Leaderboard;
    public override MainMenuState State => MainMenuState.League;
    public override bool IsAvailable => featureFlags.GlobalLeaderboardEnabled;
    public override bool IsLocked => !ftueUiElements.CanShowElementId("league", true);
    protected override bool ShowsCurrencies => false;
    protected override bool ShowsMenu => false;
}
