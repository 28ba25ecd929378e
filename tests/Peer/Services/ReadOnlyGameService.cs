namespace Kestrine.Peer;

/// <summary>Answers questions that change no profile.</summary>
public sealed class ReadOnlyGameService(PeerHost host) : BatchService(host)
{
    public override string Name => "readonlygameservice";

    protected override ProtoItem? Answer(Call call, int type, byte[] body)
    {
        var player = Host.Players.Get(call.RequirePlayer());
        return (RpcType)type switch
        {
            RpcType.GetCurrentUserProfile => ReadProfile(player),
            RpcType.LeaderboardWithViews => Host.Boards.GetPage(player, ProtoItem.FromBytes<LeaderboardWithViews_Req>(body)),
            RpcType.Leaderboard => Host.Boards.GetBoard(player, ProtoItem.FromBytes<Leaderboard_Req>(body)),
            RpcType.FriendViews => Host.Boards.GetViews(player, ProtoItem.FromBytes<FriendViews_Req>(body)),
            _ => null,
        };
    }

    static GetCurrentUserProfile_Resp ReadProfile(Player player)
    {
        lock (player.Busy) return new(player.Root) { profile = player.ReadProfile() };
    }
}
