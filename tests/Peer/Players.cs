using System.Collections.Concurrent;
using System.Security.Cryptography;
using System.Text;
using Vantor;

namespace Kestrine.Peer;

/// <summary>Everything that is kept of a player, in one file, so that an answer and its effects are always saved together.</summary>
[Record]
public partial class PlayerFile : ProtoItem
{
    [F(1)] public byte[]? profile;
    /// <summary>The configuration of live events, created when the session starts.</summary>
    [F(2)] public byte[]? events;
    [F(3)] public byte[]? seasons;
    [F(4, Repeated)] public List<RememberedAnswer> answers;
    [F(5, Repeated)] public List<PeerPurchase> purchases;
    /// <summary>Which version of the game's configuration the session began with.</summary>
    [F(6)] public string configuration;
}

[Record]
public partial class RememberedAnswer : ProtoItem
{
    [F(1)] public byte[]? call;
    [F(2)] public byte[]? answer;
}

/// <summary>All players who have ever played on this server. Each player has a file.</summary>
public sealed class Players(PeerHost host)
{
    readonly ConcurrentDictionary<string, Player> players = [];
    readonly Lazy<bool> readEarlier = new(() => ReadEarlier(host));

    public Player Get(string id) => players.GetOrAdd(id, static (id, host) => new(host, id), host);

    public IEnumerable<Player> All => readEarlier.Value ? players.Values : [];

    /// <summary>Returns null if nobody with this id has ever played on this server.</summary>
    public Player? Find(string id) => readEarlier.Value ? players.GetValueOrDefault(id) : null;

    /// <summary>Loads the players who haven't connected since the server started.</summary>
    static bool ReadEarlier(PeerHost host)
    {
        var folder = Path.Combine(host.DataFolder, Player.Folder);
        if (!Directory.Exists(folder)) return true;
        // Files with an extension are backups.
        foreach (var path in Directory.EnumerateFiles(folder).Where(static path => !Path.HasExtension(path)))
            if (Player.ReadFile(path)?.profile is { } profile
                && ProtoItem.FromBytes<MyProfileTO>(profile, new()).morvicData is { clide.Length: > 0 } data) host.Players.Get(data.clide);
        return true;
    }
}

/// <summary>One player, with a configuration of their own. Callers must hold the lock <see cref="Busy"/>.</summary>
public sealed class Player
{
    /// <summary>How many answers are kept to repeat them. A client waits for only a few at a time.</summary>
    const int MostAnswers = 8;
    public const string Folder = "players";

    readonly PeerHost host;
    readonly string path;
    readonly PlayerFile file;

    public Player(PeerHost host, string id)
    {
        (this.host, Id) = (host, id);
        // Ids come from outside, so they aren't used as file names.
        path = Path.Combine(host.DataFolder, Folder, Convert.ToHexString(SHA256.HashData(Encoding.UTF8.GetBytes(id)))[..32]);
        file = ReadFile(path) ?? new();
        Root = CreateRoot();
    }

    public string Id { get; }
    public Lock Busy { get; } = new();
    /// <summary>The player's purchases, saved in the same file as the profile with the bought products.</summary>
    public List<PeerPurchase> Purchases => file.purchases;
    /// <summary>The common configuration, and this player's seasons and events.</summary>
    public TesselRoot Root { get; private set; }
    /// <summary>The time of the player's last command.</summary>
    public DateTime LastTime
    {
        get => field == default ? field = ReadProfile().morvicData?.lastSavedTime ?? default : field;
        set;
    }

    /// <summary>Returns a new copy of the profile. Each command changes its own copy, so a refused command has no effect.</summary>
    public MyProfileTO ReadProfile() => ReadProfile(Root);

    /// <summary>
    /// Returns a copy of the profile as it was after the last command, bound to the given root, which may be another player's. This is the
    /// only method that may be called without the lock.
    /// </summary>
    public MyProfileTO ReadProfile(TesselRoot root) => ProtoItem.FromBytes<MyProfileTO>(file.profile ?? [], root);

    public static PlayerFile? ReadFile(string path) => SafeFile.Read(path, static bytes => ProtoItem.FromBytes<PlayerFile>(bytes));

    public void Keep(MyProfileTO profile) => file.profile = profile.ToBytes();

    public void Save() => SafeFile.Write(path, file.ToBytes());

    /// <summary>Creates the configuration for a new session, with its seasons and events.</summary>
    public void BeginConfiguration(DateTime now)
    {
        file.configuration = host.Configurations.KeepCurrent();
        var profile = ReadProfile();
        file.seasons = LiveOpsCalendar.CreateSeasons(Config.LiveOpsSeasonConfigHandle.BakedConfig, now, profile).ToBytes();
        file.events = LiveOpsCalendar.CreateEvents(
            Config.LiveOpsEventConfigHandle.BakedConfig, Config.SongConfig.Beatmaps, now, profile).ToBytes();
        Root = CreateRoot();
    }

    /// <summary>
    /// Runs a call, and stores its answer in the player's file. If the client sends the same call again because it got no answer, returns
    /// the stored answer without running the call a second time.
    /// </summary>
    public byte[] AnswerOnce(Call call, Func<byte[]> run)
    {
        var key = SHA256.HashData([.. Encoding.UTF8.GetBytes(call.Token), 0, .. call.Payload]);
        if (file.answers.Find(known => key.AsSpan().SequenceEqual(known.call)) is { } answered) return answered.answer ?? [];
        var answer = run();
        file.answers.Add(new() { call = key, answer = answer });
        if (file.answers.Count > MostAnswers) file.answers.RemoveAt(0);
        Save();
        return answer;
    }

    TesselRoot CreateRoot()
    {
        TesselRoot root = new();
        // Reads the earlier configuration first. It registers itself, which would fail after the current one has been registered.
        var earlier = host.Configurations.FindEarlier(file.configuration, root);
        foreach (var handle in Config.AllConfigHandles)
            if (handle != Config.LiveOpsEventConfigHandle && handle != Config.LiveOpsSeasonConfigHandle)
                root.Register(handle.GetData(), true);
        earlier?.RegisterToRoot(root, true);
        ProtoItem.FromBytes<LiveOpsEventConfig>(file.events ?? [], root).RegisterToRoot(root, true);
        ProtoItem.FromBytes<LiveOpsSeasonConfig>(file.seasons ?? [], root).RegisterToRoot(root, true);
        return root;
    }
}
