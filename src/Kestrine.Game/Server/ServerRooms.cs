using Kestrine.Online.Rpc;

namespace Kestrine.Game.Server;

/// <summary>Reads the showdown rooms of the server. Only the server itself can change them, when it runs the player's commands.</summary>
sealed class ServerRooms(Func<WriteAccessGameService> service) : IShowdownMultiplayerProvider
{
    public void JoinShowdown(LeaderboardGameRoomSetup roomSetup, ShowdownPlayerEntry playerEntry, Action<ShowdownTO> callback,
        Action<Exception> errorCallback) => errorCallback(new NotSupportedException("Only the server can let somebody in"));

    /// <summary>
    /// Loads a showdown. The request is sent in order with the player's commands, so that the answer includes their results.
    /// </summary>
    public void GetShowdownTO(string id, Action<ShowdownTO?> callback, Action<Exception> errorCallback) => service().Execute(
        new RpcCmdPassThrough<SyncShowdown_Resp>(
            new SyncShowdown_Req { roomId = id }, RpcType.SyncShowdown, FlushMode.Immediate, answer => callback(answer?.showdown)));

    public void SetStatus(string leaderboardId, ShowdownPlayerStatus status) { }
}
