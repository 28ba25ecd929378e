using Kestrine.Screens.Menu;

namespace Kestrine.Screens.Leagues;

/// <summary>A way to the league from anywhere in the menus. Its badge has done its work once the player has seen it.</summary>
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
