namespace Kestrine.Screens.PlayerName;

/// <summary>What the field offers: nothing, until the player has changed their name in this session.</summary>
public sealed class CreateProfileScreenModel
{
    string defaultUsername = "";

    public string GetDefaultUsername() => defaultUsername;
    public void SetDefaultUsername(string username) => defaultUsername = username;
}
