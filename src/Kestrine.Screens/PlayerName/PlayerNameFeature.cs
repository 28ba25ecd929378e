using Kestrine.Screens.PlayerName;

[assembly: Feature<PlayerNameFeature>]

namespace Kestrine.Screens.PlayerName;

/// <summary>Lets the player enter and change their name.</summary>
public sealed class PlayerNameFeature : Feature
{
    public override void BindFrontend(DiVantorContainer container)
    {
        container.Bind<PlayerNameAnalytics>();
        container.Bind<PlayerNameChangeScreenController>();
    }

    public override void AddFrontendScreens(ContextScreens screens, UIConfigScreens templates)
    {
        screens.AddDialog<PlayerNameChangeScreen>(templates.PlayerNameChangeScreen, ScreenPersistenceType.DestroyWhenContextDisabled);
        screens.AddDialog<PlayerNameChangeSuccessScreen>(
            templates.PlayerNameChangeSuccessScreen, ScreenPersistenceType.DestroyWhenContextDisabled);
        screens.AddDialog<PlayerNameChange_GiftDialog>(
            templates.PlayerNameChangeGiftDialog, ScreenPersistenceType.DestroyWhenContextDisabled);
    }
}
