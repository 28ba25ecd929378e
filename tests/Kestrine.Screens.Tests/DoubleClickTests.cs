using Kestrine.Screens.Accounts;
using Kestrine.Screens.Settings;
using Kestrine.Screens.Tutorials;

namespace Kestrine.Screens.Tests;

public sealed class DoubleClickTests : EveryScreen
{
    /// <summary>A language, the account's end and home's song lie where these are.</summary>
    [Fact]
    public void The_second_click_presses_nothing_that_came_after_the_first()
    {
        List<string> pressed = [];
        Session<Signal<UIButton.ClickedEvent>>().Add(click => pressed.Add(click.Button.Name));
        Check(typeof(SettingsDialog), "Language");
        Check(typeof(RequestAccountDeletionDialog), "Delete");
        Check(typeof(DifficultyScoringExplainedDialog), "Ok");

        void Check(Type screen, string button)
        {
            Open(screen);
            var at = OpenScreens.Last(screen.IsInstanceOfType).GetAllInChildren<UIButton>().First(found => found.Name == button)
                .Rect.ScreenArea.Center;
            pressed.Clear();
            Click(at);
            Frames(11);
            Click(at);
            Frames(10);
            Assert.Equal([button], pressed);
            ComeHome();
        }
    }

    static void Click(Vector2 at)
    {
        Input.Inject(0, TouchPhase.Began, at);
        Frames(1);
        Input.Inject(0, TouchPhase.Ended, at);
        Frames(1);
    }
}
