namespace Kestrine.Rules.LiveOps;

/// <summary>The rooms in which players meet. Of the two callbacks, exactly one is called, once.</summary>
public interface IShowdownMultiplayerProvider
{
    void JoinShowdown(LeaderboardGameRoomSetup roomSetup, ShowdownPlayerEntry playerEntry, Action<ShowdownTO> callback,
        Action<Exception> errorCallback);
    void GetShowdownTO(string id, Action<ShowdownTO?> callback, Action<Exception> errorCallback);
    void SetStatus(string leaderboardId, ShowdownPlayerStatus status);
}

/// <summary>Gives everybody a room of their own.</summary>
public sealed class StubShowdownMultiplayerProvider(IMorvicTime morvicTime) : IShowdownMultiplayerProvider
{
    public void JoinShowdown(LeaderboardGameRoomSetup roomSetup, ShowdownPlayerEntry playerEntry, Action<ShowdownTO> callback,
        Action<Exception> errorCallback) =>
        callback(new(playerEntry.Root)
        {
            id = "mocked_" + roomSetup.Shard, bucket = roomSetup.BucketInfo, endTime = morvicTime.Now() + roomSetup.RoomDuration,
            players = [playerEntry],
        });

    public void GetShowdownTO(string id, Action<ShowdownTO?> callback, Action<Exception> errorCallback) => callback(null);
    public void SetStatus(string leaderboardId, ShowdownPlayerStatus status) { }
}
