using System.Collections;

namespace Kestrine.Screens.Menu;

/// <summary>
/// What stands behind a tab of the menu. A feature binds its own with <c>container.BindCollection&lt;IMenuTab&gt;()</c>; a tab that nobody
/// binds has no button.
/// </summary>
public interface IMenuTab
{
    MainMenuModel.Tab Tab { get; }
    MainMenuState State { get; }
    /// <summary>As long as there is nothing behind it, its button is hidden.</summary>
    bool IsAvailable => true;
    /// <summary>It can be looked at, but the player must reach something first.</summary>
    bool IsLocked => false;
    /// <summary>It opens beneath something else, and nothing answers to that.</summary>
    bool OpensSilently => false;
    /// <summary>From the first step of showing it until it is shut down.</summary>
    bool Active { get; }
    /// <summary>Shows the tab's screen, and ends once that is on its way in.</summary>
    IEnumerator ShowCoroutine();
    void Shutdown();
}
