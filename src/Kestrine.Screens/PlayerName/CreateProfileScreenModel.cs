namespace Kestrine.Screens.PlayerName;

/// <summary>The name that the profile screen suggests. Empty until the player has changed their name in this session.</summary>
public sealed class CreateProfileScreenModel
{
    string defaultUsername = "";

    public string GetDefaultUsername() => defaultUsername;
    public void SetDefaultUsername(string username) => defaultUsername = username;
}
