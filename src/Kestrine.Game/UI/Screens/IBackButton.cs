namespace Kestrine.Game.UI.Screens;

/// <summary>
/// Handles the device's back key. Screens register when they appear, and the key acts on the one that was registered last.
/// </summary>
public interface IBackButton
{
    void Clean();
    void AddScreen(Component behaviour);
    void Disable();
    void Enable();
    /// <summary>Asks whether to quit the game. For screens that have no screen to go back to.</summary>
    void QuitScreen();
}

/// <summary>Does nothing, for devices without a back key.</summary>
public sealed class DefaultBackButton : IBackButton
{
    public void Clean() { }
    public void AddScreen(Component behaviour) { }
    public void Disable() { }
    public void Enable() { }
    public void QuitScreen() { }
}

/// <summary>A screen that ignores the back key, which then acts on the screen beneath it.</summary>
public interface IIgnoresBackButton;

/// <summary>A screen that does something other than close when the player goes back.</summary>
public interface IBackButtonHandler
{
    /// <summary>Handles the back key. Returns true when the screen stays open and gets the next press, too.</summary>
    bool OnBackButton();
}
