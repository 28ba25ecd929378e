/*
 * Connects the name dialog to the flow of CreateProfileScreenController, which sends the name and
 * reports whether it was accepted. The profile and currency bars are hidden on the way in, and the
 * way out either shows them again or opens the main menu.
 */
using System.Collections;
using Kestrine.Game.Widgets.Currencies;
using Kestrine.Screens.Menu;
using Kestrine.Screens.PlayerName;

namespace Kestrine.Screens.FirstRun;

/// <summary>Asks for the player's name before the menus open. The menus open only after a name was accepted.</summary>
public sealed class CreateProfileScreen : NameEntryDialog, IBackButtonHandler
{
    [Inject] readonly CreateProfileScreenModel model = null!;
    [Inject] readonly CreateProfileScreenController controller = null!;
    [Inject] readonly MainMenuController mainMenuController = null!;

    protected override string DefaultUsername => model.GetDefaultUsername();

    protected override void Send(string name, Action<bool> onAnswer) => controller.ProfileSetupComplete(name, onAnswer);

    /// <summary>
    /// Closes nothing, so the back button is no way around the name.
    /// </summary>
    public bool OnBackButton() => true;

    protected override IEnumerator TransitionIn()
    {
        ShowBars(false);
        return base.TransitionIn();
    }

    protected override IEnumerator TransitionOut()
    {
        yield return base.TransitionOut();
        // Only after the transition, so that ShowCoroutine refuses a second start while this
        // dialog is still leaving.
        controller.End();
        if (mainMenuController.SongFlowActive) ShowBars(true);
        else mainMenuController.Open(MainMenuModel.Tab.Main);
    }

    void ShowBars(bool visible)
    {
        eventBus.Fire(new SetProfileElementVisibility(visible));
        eventBus.Fire(new SetCurrencyHUDVisibility(visible));
    }
}
