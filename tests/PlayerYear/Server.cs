using System.Net.Sockets;
using Kestrine.Model.Accounts;
using Kestrine.Model.Rpc;
using Kestrine.Online.Gateway;
using Quillon.Serialisation;

namespace PlayerYear;

/// <summary>A simulated player's connection to the test server: sends one request at a time, and waits for its answer.</summary>
public sealed class Server : IDisposable
{
    TcpClient connection;
    byte[] lastCommand = [];
    readonly byte[] lengthBuffer = new byte[4];
    int calls;

    public string Clide { get; }
    /// <summary>Tells the server which player a request comes from.</summary>
    public string Ticket { get; set; }
    /// <summary>Messages that the server sent by itself while an answer was awaited.</summary>
    public List<byte[]> Pushed { get; } = [];

    public Server(int port, string player)
    {
        connection = Connect(port);
        BaseReq login = new() { type = ReqRepType.AllInOneLogin, reqAllInOneLogin = new() { username = player } };
        var answer = ProtoItem.FromBytes<BaseResp>(Send("userservice", login.ToBytes(), "")).respAllInOneLogin
            ?? throw new InvalidOperationException("Somebody has that name already");
        (Ticket, Clide) = (answer.authenticationTicket, answer.clide);
    }

    /// <summary>Sends a request about accounts, with this player's ticket. Such requests aren't put into batches.</summary>
    public BaseResp AskAccounts(BaseReq request)
    {
        request.authenticationTicket = Ticket;
        return ProtoItem.FromBytes<BaseResp>(Send("userservice", request.ToBytes(), ""));
    }

    public byte[] Ask(string service, RpcType type, ProtoItem request) => Ask(service, (int)type, request);

    public byte[] Ask(string service, int type, ProtoItem request)
    {
        BatchRequest batch = new() { id = 1, requests = [new() { id = 2, rpcType = type, body = request.ToBytes() }] };
        var answer = ProtoItem.FromBytes<BatchResponse>(Send(service, batch.ToBytes(), Ticket)).responses[0];
        return answer.error is { } error ? throw new InvalidOperationException($"The server refused: {error.code} {error.message}")
            : answer.body ?? [];
    }

    /// <summary>Sends the last command again over a new connection, as a client does that never received the answer.</summary>
    public byte[] CommandAgain(int port)
    {
        connection.Dispose();
        connection = Connect(port);
        return Exchange(lastCommand);
    }

    static TcpClient Connect(int port) => new("127.0.0.1", port) { NoDelay = true };

    public byte[] Send(string service, byte[] payload, string authentication)
    {
        ClientServerMessageHeader header = new() { service = service, tokenid = $"{++calls}", authentication = authentication };
        var frame = Frames.Write(header, payload);
        if (service == "gameservice") lastCommand = frame;
        return Exchange(frame);
    }

    byte[] Exchange(byte[] frame)
    {
        var stream = connection.GetStream();
        stream.Write(frame);
        var (reply, answer) = Read();
        for (; reply.tokenid.StartsWith("push-", StringComparison.Ordinal); (reply, answer) = Read()) Pushed.Add(answer);
        return reply.status == GatewayStatus.GW_OK ? answer : throw new InvalidOperationException($"The gateway refused: {reply.status}");
    }

    (ServerClientMessageHeader, byte[]) Read() =>
        Frames.Split<ServerClientMessageHeader>(Frames.Read(connection.GetStream(), lengthBuffer).AsTask().GetAwaiter().GetResult());

    public void Dispose() => connection.Dispose();
}
