namespace Kestrine.Screens.Menu;

/// <summary>Shows the menu bar, or hides it for a screen that needs the whole space.</summary>
public readonly record struct SetMainMenuVisibilityEvent(bool Visible);

/// <summary>Shows or hides the menu bar. If the bar isn't loaded yet, waits for it.</summary>
public sealed class SetMainMenuVisibilityCommand : EventBusCommand<SetMainMenuVisibilityEvent>
{
    [Inject] readonly ScreenManager screenManager = null!;

    protected override void Execute(SetMainMenuVisibilityEvent asked) => screenManager.RequestScreen<MainMenu>(menu =>
    {
        if (menu) menu.IsVisible = asked.Visible;
    });
}
