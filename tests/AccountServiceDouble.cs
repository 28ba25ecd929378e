using System.Buffers.Text;
using System.Text.Json;
using Kestrine.Online.Bridge;
using Vantor;

namespace Kestrine.Tests;

/// <summary>
/// Simulates the parent company's account service. Tests call its methods in place of a player who uses the service's window. It stores the
/// signed-in account in a file next to the game's own files, and calls the game on other threads, as the real service does.
/// </summary>
public sealed class AccountServiceDouble : IPlatformObject, IDisposable
{
    sealed record Memory(List<string> Names, string? Current);

    readonly IDisposable[] offers;
    readonly Dictionary<string, object?[]> calls = [];
    Memory memory = new([], null);
    string? gameToken, binding;
    IPlatformObject? listener;

    public AccountServiceDouble() => offers =
    [
        PlatformBridge.Add("com.harrowby.id.vantor.HarrowbyId", new PlatformListener((_, _) =>
        {
            if (File.Exists(MemoryPath)) memory = JsonSerializer.Deserialize<Memory>(File.ReadAllText(MemoryPath))!;
            return this;
        })),
        PlatformBridge.Add("com.harrowby.id.IdConfiguration", new PlatformListener(static (_, given) => new Record(given))),
        PlatformBridge.Add("com.harrowby.id.IdIngameFriend", new PlatformListener(static (_, given) => new Record(given))),
    ];

    /// <summary>An object that the game has created for the service.</summary>
    public sealed record Record(object?[] Given) : IPlatformObject
    {
        public object? Call(string method, params object?[] arguments) => null;
    }

    /// <summary>Name of an account whose token has no signature.</summary>
    public const string Impostor = "impostor";

    Task told = Task.CompletedTask;

    static string MemoryPath => Path.Combine(Engine.Platform.DataFolder, "account-service.json");

    /// <summary>Raised on the game's thread when the service's window opens.</summary>
    public event Action? Opened;
    public bool IsOpen { get; private set; }
    public string? Current => memory.Current;
    public IReadOnlyList<string> Names => memory.Names;
    /// <summary>Names of the player's friends in the service.</summary>
    public List<string> Friends { get; } = [];
    /// <summary>Whether requests for the friends are left without an answer.</summary>
    public bool IsSilent { get; set; }

    /// <summary>Returns the arguments of the game's last call to a method, or null if there was none.</summary>
    public object?[]? LastCall(string method)
    {
        lock (calls) return calls.GetValueOrDefault(method);
    }

    /// <summary>Calls a method of the game's listener, and returns its answer.</summary>
    public object? Ask(string question, params object?[] given) => listener?.Call(question, given);

    public void Dispose()
    {
        foreach (var offer in offers) offer.Dispose();
    }

    public static string IdOf(string name) => "id-of-" + name;

    /// <summary>Returns an account's token. Its signature never changes, since the server recognises the account by it.</summary>
    static string TokenOf(string name) => string.Join('.', new[]
    {
        "{}"u8.ToArray(),
        JsonSerializer.SerializeToUtf8Bytes(new { hyid = IdOf(name), game = "kestrine" }),
        name == Impostor ? [] : JsonSerializer.SerializeToUtf8Bytes("signed by " + name),
    }.Select(static part => Base64Url.EncodeToString(part)));

    // What a player does in the service's window

    /// <summary>Signs in with the account of this name. The game then switches to the player that belongs to it.</summary>
    public void SignIn(string name)
    {
        Remember(name);
        Tell("loadAccount", "", TokenOf(name), true);
    }

    /// <summary>Binds the player of the current game to the account of this name.</summary>
    public void Bind(string name)
    {
        binding = name;
        Tell("bindAccount", gameToken, TokenOf(name), name + "@example.com", true);
    }

    public void SignOut()
    {
        Remember(null);
        Tell("logOut");
    }

    public void Close()
    {
        IsOpen = false;
        Tell("windowDidDismiss");
    }

    public void SetBadge(int count) => Tell("setNotificationBadge", false, count);
    public void TellFriends() => Tell("friendsChanged", (object)DescribeFriends());

    /// <summary>Changes the signed-in account, but doesn't tell the game. Another game of the same company may do this, too.</summary>
    public void Remember(string? name)
    {
        if (name is not null && !memory.Names.Contains(name)) memory.Names.Add(name);
        memory = memory with { Current = name };
        File.WriteAllText(MemoryPath, JsonSerializer.Serialize(memory));
    }

    /// <summary>
    /// Calls the game on another thread, one call after the other. If a test steps the time, it stands still until the game has answered,
    /// so that no time limit runs out.
    /// </summary>
    void Tell(string what, params object?[] given)
    {
        lock (calls)
        {
            var answer = told.ContinueWith(_ => listener?.Call(what, given), TaskScheduler.Default);
            told = answer;
            _ = Background.Track(answer);
        }
    }

    IPlatformObject[] DescribeFriends() => [.. Friends.Select(static name => Describe(new()
    {
        ["getHarrowbyId"] = IdOf(name), ["getAppAccount"] = "", ["getName"] = name, ["getAvatarImage"] = "face of " + name,
    }))];

    static IPlatformObject Describe(Dictionary<string, object?> answers) => new PlatformListener((method, _) => answers[method]);

    public object? Call(string method, params object?[] arguments)
    {
        lock (calls) calls[method] = arguments;
        switch (method)
        {
            case "setListener":
                listener = (IPlatformObject)arguments[0]!;
                return null;
            case "getCurrentAccount":
                return memory.Current is { } name
                    ? Describe(new() { ["getHyidToken"] = TokenOf(name), ["getAppAccount"] = "", ["getError"] = "" }) : null;
            case "getAccountsCount": return memory.Names.Count;
            case "getVersionString": return "double";
            case "setGameAccountToken":
                gameToken = (string?)arguments[0];
                return null;
            case "openWindow":
                IsOpen = true;
                Opened?.Invoke();
                return null;
            case "closeWindow":
                IsOpen = false;
                return null;
            case "accountBound":
                Remember(binding);
                return null;
            case "logOutHyid":
                Remember(null);
                return null;
            case "requestProfileInfo" when !IsSilent:
                Tell("friends", (object)DescribeFriends());
                return null;
            case "requestImageDataForAvatarString":
                // A gradient from light to dark.
                var pixels = Enumerable.Range(0, 16 * 16 * 4)
                    .Select(static i => i % 4 == 3 ? (byte)255 : (byte)(250 - i / 64 * 10)).ToArray();
                Tell("avatarImageData",
                    Describe(new() { ["getData"] = pixels, ["getWidth"] = 16, ["getHeight"] = 16, ["getAvatarString"] = arguments[0] }));
                return null;
            default: return null;
        }
    }
}
