using Kestrine.Model.Accounts;

namespace Kestrine.Peer;

/// <summary>
/// Gives out tickets. Whoever brings a user's name is that player; whoever brings a device's credential, the one that it was given to;
/// everybody else is new.
/// </summary>
public sealed class UserService(PeerHost host) : IPeerService
{
    static readonly TimeSpan credentialLifetime = TimeSpan.FromDays(10_000);

    public string Name => "userservice";

    public byte[] Answer(Call call)
    {
        var request = ProtoItem.FromBytes<BaseReq>(call.Payload);
        BaseResp answer = new() { id = request.id, type = request.type, status = ReqRepStatus.OK };
        switch (request.type)
        {
            case ReqRepType.AllInOneLogin: LogIn(request.reqAllInOneLogin ?? new(), answer); break;
            case ReqRepType.RefreshTicket: Refresh(request.authenticationTicket, answer); break;
            default: answer.status = ReqRepStatus.NOT_FOUND; break;
        }
        return answer.ToBytes();
    }

    void LogIn(ReqAllInOneLogin request, BaseResp answer)
    {
        var player = request.username.Length > 0 ? request.username
            : request.veskor.Length > 0 ? host.Tickets.FindPlayer(request.veskor) : Guid.NewGuid().ToString();
        if (player == null)
        {
            answer.status = ReqRepStatus.LOOKUP_DETACHED;
            return;
        }
        var (ticket, expiry) = host.Tickets.Issue(player);
        answer.clide = player;
        answer.respAllInOneLogin = new()
        {
            authenticationTicket = ticket, clide = player, expiryTime = expiry,
            veskor = host.Tickets.Issue(player, credentialLifetime).Ticket,
        };
    }

    void Refresh(string current, BaseResp answer)
    {
        if (host.Tickets.FindPlayer(current) is not { } player)
        {
            answer.status = ReqRepStatus.INVALID_TOKEN;
            return;
        }
        var (ticket, expiry) = host.Tickets.Issue(player);
        answer.respRefreshTicket = new() { authenticationTicket = ticket, expiryTime = expiry };
    }
}
