using System.Net.Sockets;
using Kestrine.Model.Accounts;
using Kestrine.Model.Rpc;
using Kestrine.Online.Gateway;
using Quillon.Serialisation;

namespace PlayerYear;

/// <summary>Lives a life at a server: one question at a time, and an answer to each.</summary>
public sealed class Server : IDisposable
{
    readonly TcpClient connection;
    readonly byte[] lengthBuffer = new byte[4];
    readonly string ticket;
    int calls;

    public Server(int port, string player)
    {
        connection = new("127.0.0.1", port) { NoDelay = true };
        BaseReq login = new() { type = ReqRepType.AllInOneLogin, reqAllInOneLogin = new() { username = player } };
        ticket = ProtoItem.FromBytes<BaseResp>(Send("userservice", login.ToBytes(), "")).respAllInOneLogin!.authenticationTicket;
    }

    public byte[] Ask(string service, RpcType type, ProtoItem request)
    {
        BatchRequest batch = new() { id = 1, requests = [new() { id = 2, rpcType = (int)type, body = request.ToBytes() }] };
        var answer = ProtoItem.FromBytes<BatchResponse>(Send(service, batch.ToBytes(), ticket)).responses[0];
        return answer.error is { } error ? throw new InvalidOperationException($"The server refused: {error.code} {error.message}")
            : answer.body ?? [];
    }

    byte[] Send(string service, byte[] payload, string authentication)
    {
        ClientServerMessageHeader header = new() { service = service, tokenid = $"{++calls}", authentication = authentication };
        var stream = connection.GetStream();
        stream.Write(Frames.Write(header, payload));
        var (reply, answer) = Frames.Split<ServerClientMessageHeader>(Frames.Read(stream, lengthBuffer).AsTask().GetAwaiter().GetResult());
        return reply.status == GatewayStatus.GW_OK ? answer : throw new InvalidOperationException($"The gateway refused: {reply.status}");
    }

    public void Dispose() => connection.Dispose();
}
