using Kestrine.Online.Rpc;

namespace Kestrine.Game.Server;

/// <summary>The rooms are the server's: here one can only look into them. What a command does there, it does on the server.</summary>
sealed class ServerRooms(Func<WriteAccessGameService> service) : IShowdownMultiplayerProvider
{
    public void JoinShowdown(LeaderboardGameRoomSetup roomSetup, ShowdownPlayerEntry playerEntry, Action<ShowdownTO> callback,
        Action<Exception> errorCallback) => errorCallback(new NotSupportedException("Only the server can let somebody in"));

    /// <summary>With the commands, so that it answers what the player has done before.</summary>
    public void GetShowdownTO(string id, Action<ShowdownTO?> callback, Action<Exception> errorCallback) => service().Execute(
        new RpcCmdPassThrough<SyncShowdown_Resp>(
            new SyncShowdown_Req { roomId = id }, RpcType.SyncShowdown, FlushMode.Immediate, answer => callback(answer?.showdown)));

    public void SetStatus(string leaderboardId, ShowdownPlayerStatus status) { }
}
