using Kestrine.Rules.Rewards;
using Kestrine.Screens.Accounts;
using Kestrine.Screens.Season;
using Kestrine.Screens.Settings;
using Kestrine.Screens.Tutorials;

namespace Kestrine.Screens.Tests;

public sealed class DoubleClickTests : EveryScreen
{
    /// <summary>
    /// After each of these buttons is pressed, another button appears in the same place: it would choose a language, delete the account or
    /// start a song.
    /// </summary>
    [Fact]
    public void A_double_click_does_not_press_a_button_that_the_first_click_has_revealed()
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

    /// <summary>The first click opens the page of the pass. There, the button with the price appears under the mouse.</summary>
    [Fact]
    public void The_season_pass_cannot_be_bought_before_its_price_was_visible_for_a_while()
    {
        var gems = Config.GameConfig.CommonCurrencies.HardCurrency;
        Set(gems, 5000);
        foreach (var (seconds, isBought) in new[] { (0.3, false), (0.6, false), (0.9, false), (1.5, true) })
        {
            Open(typeof(SeasonDialog));
            var pass = Find<SeasonDialog>().GetAllInChildren<UIButton>().First(static button => button.Name == "Pass").Rect.ScreenArea;
            var next = Time.Unscaled + seconds;
            Click(pass.Min + pass.Size * new Vector2(0.9f, 0.5f));
            Until(() => Time.Unscaled >= next);
            Click(pass.Min + pass.Size * new Vector2(0.9f, 0.5f));
            Assert.Equal(isBought, Session<UserCurrencies>().GetActualValue(gems) < 5000);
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
