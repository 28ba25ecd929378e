namespace Kestrine.Screens.Menu;

/// <summary>Shows the menu bar, or takes it away for a screen that needs all the room.</summary>
public readonly record struct SetMainMenuVisibilityEvent(bool Visible);

/// <summary>A bar that is still being loaded hears of it when it is there.</summary>
public sealed class SetMainMenuVisibilityCommand : EventBusCommand<SetMainMenuVisibilityEvent>
{
    [Inject] readonly ScreenManager screenManager = null!;

    protected override void Execute(SetMainMenuVisibilityEvent asked) => screenManager.RequestScreen<MainMenu>(menu =>
    {
        if (menu) menu.IsVisible = asked.Visible;
    });
}
