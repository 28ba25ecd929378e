using Vantor;

namespace Kestrine.Peer;

[Record]
public partial class RoomsFile : ProtoItem
{
    [F(1, Repeated)] public List<Room> rooms;
}

[Record]
public partial class Room : ProtoItem
{
    [F(1)] public ShowdownTO? showdown;
    /// <summary>Only players with the same shard share a room.</summary>
    [F(2)] public string shard;
    [F(3)] public partial DateTime closes { get; set; }
    [F(4)] public int places;
}

/// <summary>The rooms in which players meet for showdowns. Whatever a player does there is sent to the others as a notification.</summary>
public sealed class Rooms(PeerHost host)
{
    readonly string path = Path.Combine(host.DataFolder, "rooms");
    readonly List<Room> rooms =
        SafeFile.Read(Path.Combine(host.DataFolder, "rooms"), static bytes => ProtoItem.FromBytes<RoomsFile>(bytes))?.rooms ?? [];

    public bool IsIn(string player, string id)
    {
        lock (rooms) return FindEntry(player, id) is not null;
    }

    public ShowdownTO? Get(string id, TesselRoot root)
    {
        lock (rooms)
            return rooms.Find(room => room.showdown!.id == id) is { showdown: { } showdown }
                ? ProtoItem.FromBytes<ShowdownTO>(showdown.ToBytes(), root) : null;
    }

    public ShowdownTO Join(LeaderboardGameRoomSetup setup, ShowdownPlayerEntry entry)
    {
        var now = host.Clock.Now();
        Room? room;
        bool isNew;
        lock (rooms)
        {
            rooms.RemoveAll(old => old.showdown!.endTime < now.AddDays(-1));
            room = rooms.Find(open => open.shard == setup.Shard && open.closes > now && open.showdown!.players.Count < open.places
                || open.shard == setup.Shard && open.showdown!.endTime > now
                    && open.showdown.players.Exists(player => player.clide == entry.clide));
            if (room is null)
            {
                room = new()
                {
                    shard = setup.Shard, closes = now + setup.MaxOpenDuration, places = setup.MaxNumPlayers,
                    showdown = new()
                    {
                        id = Guid.NewGuid().ToString(),
                        bucket_id = setup.BucketInfo.id,
                        endTime = now + setup.RoomDuration,
                    },
                };
                rooms.Add(room);
            }
            if (isNew = !room.showdown!.players.Exists(player => player.clide == entry.clide))
                room.showdown.players.Add(ProtoItem.FromBytes<ShowdownPlayerEntry>(entry.ToBytes()));
            Save();
        }
        var id = room.showdown.id;
        if (isNew) Tell(id, new JoinShowdown_Notification { player = host.Boards.Show(entry.clide), entry = entry });
        return Get(id, entry.Root)!;
    }

    /// <summary>Adds a player that a test controls to another player's room, with the given score.</summary>
    public void Follow(string player, string other, BeatmapTemplate song, int score)
    {
        string id;
        ShowdownPlayerEntry entry = new() { clide = player, joinedTime = host.Clock.Now(), status = new() };
        lock (rooms)
        {
            var showdown = rooms.Last(room => FindEntry(other, room.showdown!.id) is not null).showdown!;
            id = showdown.id;
            showdown.players.Add(ProtoItem.FromBytes<ShowdownPlayerEntry>(entry.ToBytes()));
            Save();
        }
        Tell(id, new JoinShowdown_Notification { player = host.Boards.Show(player), entry = entry });
        SetScore(player, id, song, score);
    }

    public void SetStatus(string player, string id, ShowdownPlayerStatus status)
    {
        lock (rooms)
        {
            if (FindEntry(player, id) is not { } entry) return;
            entry.status = ProtoItem.FromBytes<ShowdownPlayerStatus>(status.ToBytes());
            Save();
        }
        Tell(id, new SetShowdownPlayerStatus_Notification { clide = player, status = status });
    }

    public void SetScore(string player, string id, BeatmapTemplate beatmap, int score)
    {
        lock (rooms)
        {
            if (FindEntry(player, id) is not { } entry) return;
            if (entry.scores.Find(known => known.beatmap_id == beatmap.id) is { } known) known.score = score;
            else entry.scores.Add(new() { beatmap_id = beatmap.id, score = score });
            Save();
        }
        Tell(id, new ShowdownScore_Notification { clide = player, beatmap_id = beatmap.id, score = score });
    }

    ShowdownPlayerEntry? FindEntry(string player, string id) =>
        rooms.Find(room => room.showdown!.id == id)?.showdown!.players.Find(entry => entry.clide == player);

    void Save() => SafeFile.Write(path, new RoomsFile { rooms = rooms }.ToBytes());

    void Tell(string id, Notification notification) => host.Topics.Send(Topics.Showdown + id, notification);
}

/// <summary>Provides the showdown rooms to the rules of one player.</summary>
sealed class PlayersRooms(PeerHost host, Player player) : IShowdownMultiplayerProvider
{
    public void JoinShowdown(LeaderboardGameRoomSetup roomSetup, ShowdownPlayerEntry playerEntry, Action<ShowdownTO> callback,
        Action<Exception> errorCallback) => callback(host.Rooms.Join(roomSetup, playerEntry));

    public void GetShowdownTO(string id, Action<ShowdownTO?> callback, Action<Exception> errorCallback) =>
        callback(host.Rooms.Get(id, player.Root));

    public void SetStatus(string leaderboardId, ShowdownPlayerStatus status) => host.Rooms.SetStatus(player.Id, leaderboardId, status);
}
