namespace Kestrine.Peer;

/// <summary>Answers questions that change no profile.</summary>
public sealed class ReadOnlyGameService(PeerHost host) : BatchService(host)
{
    public override string Name => "readonlygameservice";

    protected override ProtoItem? Answer(Call call, int type, byte[] body) => (RpcType)type switch
    {
        RpcType.GetCurrentUserProfile => ReadProfile(Host.Players.Get(call.RequirePlayer())),
        _ => null,
    };

    static GetCurrentUserProfile_Resp ReadProfile(Player player)
    {
        lock (player.Busy) return new(player.Root) { profile = player.ReadProfile() };
    }
}
