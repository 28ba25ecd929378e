using Kestrine.Screens.Menu;

namespace Kestrine.Screens.Leagues;

/// <summary>Opens the league from anywhere in the menus. Its badge disappears with a tap, or after its animation has been seen.</summary>
public sealed class LeaderboardMenuButtonElement : UIElement
{
    [Inject] readonly MainMenuController mainMenuController = null!;

    [Authored] UIButton button = null!;
    [Authored] Rooster? rooster = null;
    [Authored] FlowMotion? FadeInAnimation = null;

    protected override void OnStarted()
    {
        button.AddListener(() =>
        {
            mainMenuController.Open(MainMenuModel.Tab.Leaderboard);
            ClearRooster();
        });
        if (FadeInAnimation) FadeInAnimation.Settings.OnSequenceComplete.Add(ClearRooster);
    }

    void ClearRooster()
    {
        if (rooster) rooster.SetAlertRooster(false, 0);
    }
}
