namespace Kestrine.Online.SignIn;

// What the game and the account service tell each other.

public enum HyidEnvironment { Staging = 0, Production = 1 }

/// <summary>What the account service's window shows first.</summary>
public enum ForcedView { None = 0, Login = 1, ProfileSelector = 2, Maintenance = 3, InvitePlayers = 4, AddFriends = 5, ScanCode = 6 }

/// <summary>The account that is signed in to the account service.</summary>
public sealed record Account(string? hyidToken, string? playerId, string? error);

/// <summary>An account that the player wants to bind to the game.</summary>
public sealed record InternalAccount(string? hyidToken, string? email, bool remember);

public sealed record HarrowbyIdFriend(string harrowbyId, string? appAccount, string? name, string? avatarImage);

/// <summary>A friend in the game, as the account service's window shows them.</summary>
public sealed record IngameFriend(
    string? harrowbyId, string? username, string? playerId = null, string? realName = null, string? imageUrl = null,
    bool isFacebookFriend = false);

/// <summary>The server environment that the game's accounts belong to: production, or one for development.</summary>
public sealed class GameEnvironment
{
    const string ProductionName = "prod";

    GameEnvironment(string name) => Name = name;

    public string Name { get; }

    public static GameEnvironment Production() => new(ProductionName);

    /// <exception cref="ArgumentException">The name is empty, or that of the production environment.</exception>
    public static GameEnvironment Development(string name)
    {
        if (string.IsNullOrEmpty(name)) throw new ArgumentException("Environment name cannot be empty");
        if (name.Equals(ProductionName, StringComparison.OrdinalIgnoreCase))
            throw new ArgumentException($"Environment name {name} is not allowed for development environments");
        return new(name);
    }
}

public static class EnvironmentMethods
{
    public static string VersionSuffix(this HyidEnvironment environment) => environment == HyidEnvironment.Production ? "" : "staging";
    public static bool ProductionHyidEnabled(this HyidEnvironment environment) => environment == HyidEnvironment.Production;
}

/// <summary>A language as the account service calls it, which isn't always the usual code.</summary>
public sealed record Language
{
    Language(string code) => Code = code;

    public string Code { get; }

    public static Language English => new("en");
    public static Language French => new("fr");
    public static Language German => new("de");
    public static Language Spanish => new("es");
    public static Language Italian => new("it");
    public static Language Dutch => new("nl");
    public static Language Norwegian => new("no");
    public static Language Portuguese => new("pt");
    public static Language Turkish => new("tr");
    public static Language Russian => new("ru");
    public static Language Japanese => new("jp");
    public static Language Chinese => new("cn");
    public static Language Korean => new("kr");
    public static Language Farsi => new("fa");
    public static Language Arabic => new("ar");
    public static Language ChineseTraditional => new("cnt");
    public static Language Indonesian => new("id");
    public static Language Malay => new("ms");
    public static Language Vietnamese => new("vi");
    public static Language Thai => new("th");
    public static Language Finnish => new("fi");
    public static Language Danish => new("da");
    public static Language Swedish => new("sv");
    public static Language Polish => new("pl");
    public static Language Hebrew => new("he");
}
