namespace Kestrine.Game.UI.Screens;

/// <summary>Screens register as they appear; the device's back key acts on the one registered last.</summary>
public interface IBackButton
{
    void Clean();
    void AddScreen(Component behaviour);
    void Disable();
    void Enable();
}
