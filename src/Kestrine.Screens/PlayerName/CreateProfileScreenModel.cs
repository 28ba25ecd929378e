namespace Kestrine.Screens.PlayerName;

/// <summary>Stores the name that the profile screen suggests. It is empty until the player changes their name in this session.</summary>
public sealed class CreateProfileScreenModel
{
    string defaultUsername = "";

    public string GetDefaultUsername() => defaultUsername;
    public void SetDefaultUsername(string username) => defaultUsername = username;
}
