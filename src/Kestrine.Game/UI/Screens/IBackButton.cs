namespace Kestrine.Game.UI.Screens;

/// <summary>Screens register as they appear; the device's back key acts on the one registered last.</summary>
public interface IBackButton
{
    void Clean();
    void AddScreen(Component behaviour);
    void Disable();
    void Enable();
    /// <summary>Asks whether to end the game: for screens that there is no way back from.</summary>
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

/// <summary>A screen for which going back means something else than closing.</summary>
public interface IBackButtonHandler
{
    /// <summary>Handles the back key. Returns true when the screen stays open and gets the next press, too.</summary>
    bool OnBackButton();
}
