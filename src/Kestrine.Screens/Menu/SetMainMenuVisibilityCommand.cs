namespace Kestrine.Screens.Menu;

/// <summary>Shows the menu bar, or takes it away for a screen that needs all the room.</summary>
public readonly record struct SetMainMenuVisibilityEvent(bool Visible);

/// <summary>Shows or hides the menu bar, once it is loaded.</summary>
public sealed class SetMainMenuVisibilityCommand : EventBusCommand<SetMainMenuVisibilityEvent>
{
    [Inject] readonly ScreenManager screenManager = null!;

    protected override void Execute(SetMainMenuVisibilityEvent asked) => screenManager.RequestScreen<MainMenu>(menu =>
    {
        if (menu) menu.IsVisible = asked.Visible;
    });
}
