namespace Vantor.Platforms;

/// <summary>Short messages that the system shows outside the game's window.</summary>
public interface INotices
{
    /// <summary>False when the player, or the system, doesn't allow any. Some systems ask the player at the first call.</summary>
    bool AskPermission();
    /// <summary>The number of the notice; 0 when it can't be shown.</summary>
    uint Show(string title, string text);
    void Remove(uint notice);
    /// <summary>The notice that the player clicked last, which brought the window forward; 0 before any.</summary>
    uint LastClicked { get; }
}
