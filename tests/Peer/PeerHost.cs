namespace Kestrine.Peer;

/// <summary>The parts of the server that all services share.</summary>
public sealed class PeerHost : IDisposable
{
    readonly Dictionary<string, IPeerService> services = [];

    public PeerHost(string dataFolder, int webPort, bool followsTheirTime)
    {
        DataFolder = dataFolder;
        Directory.CreateDirectory(dataFolder);
        Tickets = new(Path.Combine(dataFolder, "key"), FaultInjection);
        Accounts = new(Path.Combine(dataFolder, "accounts"));
        Clock = new(followsTheirTime);
        Configurations = new(Path.Combine(dataFolder, "configurations"));
        Players = new(this);
        Boards = new(this);
        Topics = new(this);
        Rooms = new(this);
        People = new(this);
        Web = new(webPort, FaultInjection);
        // Downloads of songs, pictures, and whatever else a test puts there.
        Web.AddFolder("files/", Path.Combine(dataFolder, "files"));
        // Services are found by their type, so a new one needs no entry in any list.
        foreach (var type in typeof(PeerHost).Assembly.GetTypes())
            if (!type.IsAbstract && type != typeof(UnknownService) && type.IsAssignableTo(typeof(IPeerService)))
            {
                var service = (IPeerService)Activator.CreateInstance(type, this)!;
                services.Add(service.Name, service);
            }
        Web.Start();
    }

    public string DataFolder { get; }
    public Tickets Tickets { get; }
    public Accounts Accounts { get; }
    public PeerClock Clock { get; }
    public Configurations Configurations { get; }
    public Players Players { get; }
    public Boards Boards { get; }
    public People People { get; }
    public Topics Topics { get; }
    public Rooms Rooms { get; }
    /// <summary>
    /// Sends a push message to a player. The arguments are the player's id, the service's name and the payload. Players who aren't
    /// connected don't get it.
    /// </summary>
    public Action<string, string, byte[]> Push { get; set; } = static (_, _, _) => { };
    public Web Web { get; }
    public FaultInjection FaultInjection { get; } = new();

    /// <summary>Null if this server has no such service.</summary>
    public IPeerService? FindService(string name) => services.GetValueOrDefault(name);

    public void Dispose() => Web.Dispose();

    /// <summary>
    /// Waits for work that is still going on when a server ends: it would otherwise write into a folder that has been deleted.
    /// </summary>
    public static void AwaitEnd(Task work)
    {
        if (!work.Wait(TimeSpan.FromSeconds(10))) throw new TimeoutException("Somebody is still being served");
    }
}

/// <summary>
/// One of the server's services. Every class that implements this is found and created automatically, with the host as its constructor's
/// argument.
/// </summary>
public interface IPeerService
{
    /// <summary>The name by which clients call the service.</summary>
    string Name { get; }

    /// <summary>Returns the payload of the answer. Called from several threads, one for each connection.</summary>
    byte[] Answer(Call call);
}

/// <param name="Player">The player whose ticket the call came with. Null without a valid ticket: ids in the payload prove nothing.</param>
/// <param name="Token">Identifies the call. It stays the same when the call is sent again.</param>
public sealed record Call(string Service, string? Player, string Token, byte[] Payload)
{
    /// <exception cref="GatewayRefusal">There is no valid ticket.</exception>
    public string RequirePlayer() => Player ?? throw new GatewayRefusal(GatewayStatus.GW_ACCESS_DENIED);
}

/// <summary>The gateway's own answer to a call, in place of the service's.</summary>
public sealed class GatewayRefusal(GatewayStatus status) : Exception(status.ToString())
{
    public GatewayStatus Status => status;
}

/// <summary>Thrown to leave a call without an answer.</summary>
public sealed class NoAnswer : Exception;
