namespace Kestrine.Screens.Support;

public enum HelpDeskStatus { NotInitialised, InProgress, Initialised, Failed }

/// <summary>A player's request to the help desk, with the number of new answers.</summary>
public readonly record struct HelpDeskRequest(string id, int newComments);

/// <summary>
/// A component from an external help desk's library, which has its own screens. The configuration defines its template. The shipped game
/// has no help desk: players write an e-mail, or a report is saved.
/// </summary>
public interface IHelpDesk
{
    /// <summary>Raised when the help desk's own screens have opened on top of the game.</summary>
    event Action? Opened;
    event Action? Left;
    HelpDeskStatus Status { get; }
    string CurrentLocale { get; }

    /// <summary>Sets the language, using the library's number for it. This also changes <see cref="CurrentLocale"/>.</summary>
    void SetLocale(int language);
    /// <summary>Sets the token that identifies the player. The player's requests can't be found without it.</summary>
    void SetPlayer(string token);
    void SetHelpCentreLocale(string locale);
    /// <summary>Calls back with the player's requests that have unread answers. The list is null if they couldn't be loaded.</summary>
    void AskForUpdates(Action<IReadOnlyList<HelpDeskRequest>?> callback);
    /// <summary>Sets additional facts, which customer support sees with each request.</summary>
    void SetInvisibleCustomFields(IReadOnlyDictionary<long, string?> fields);
    void OpenSupport();
    void OpenHelpCentre();
    /// <summary>Deletes the stored data about the player, with everything that they have written.</summary>
    void ClearStorage();
}
