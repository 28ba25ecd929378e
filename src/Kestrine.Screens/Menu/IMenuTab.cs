using System.Collections;

namespace Kestrine.Screens.Menu;

/// <summary>
/// The content of a tab of the menu. A feature binds its own with <c>container.BindCollection&lt;IMenuTab&gt;()</c>; a tab without content
/// has no button.
/// </summary>
public interface IMenuTab
{
    MainMenuModel.Tab Tab { get; }
    MainMenuState State { get; }
    /// <summary>Whether the tab has anything to show. If not, its button is hidden.</summary>
    bool IsAvailable => true;
    /// <summary>Whether the player must reach something first. A locked tab can still be opened.</summary>
    bool IsLocked => false;
    /// <summary>Whether the tab opens beneath another screen, without raising <see cref="MainMenuControllerStateChangedEvent"/>.</summary>
    bool OpensSilently => false;
    /// <summary>True from the start of <see cref="ShowCoroutine"/> until <see cref="Shutdown"/>.</summary>
    bool Active { get; }
    /// <summary>Opens the tab's screen, without waiting until its entrance has ended.</summary>
    IEnumerator ShowCoroutine();
    void Shutdown();
}
