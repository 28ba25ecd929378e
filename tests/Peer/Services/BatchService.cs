namespace Kestrine.Peer;

/// <summary>A service that is asked in batches: all but the login.</summary>
public abstract class BatchService(PeerHost host) : IPeerService
{
    protected PeerHost Host => host;

    public abstract string Name { get; }

    public virtual byte[] Answer(Call call)
    {
        var batch = ProtoItem.FromBytes<BatchRequest>(call.Payload);
        if (host.Clock.FollowsCommands)
        {
            // Another player's command may have been the last one here, or an earlier one of theirs: nobody's time may fall back.
            var lastTime = call.Player is { } player ? host.Players.Get(player).LastTime : default;
            // Who hasn't done anything yet brings a time of their own.
            host.Clock.Note(lastTime == default ? batch.timestamp : lastTime);
        }
        BatchResponse answer = new() { id = batch.id, responses = new Response[batch.requests.Length] };
        RpcError? error = null;
        for (var i = 0; i < batch.requests.Length; i++)
        {
            var request = batch.requests[i];
            Response response = new() { id = request.id, rpcType = request.rpcType };
            // What follows a refused command builds on what the server never did.
            if (error == null)
                try { response.body = Answer(call, request.rpcType, request.body ?? [])?.ToBytes() ?? []; }
                catch (RequestRefusal refusal)
                {
                    Console.Error.WriteLine($"{Name} refused {request.rpcType}: {refusal.Code} {refusal.Message}");
                    error = new() { code = refusal.Code, message = refusal.Message, tokenId = call.Token, name = "REFUSED" };
                }
            response.error = error;
            answer.responses[i] = response;
        }
        answer.serverTime = host.Clock.Now();
        return answer.ToBytes();
    }

    /// <summary>
    /// Nothing is an empty record, of whatever type the client expects.
    /// </summary>
    /// <exception cref="RequestRefusal">Ends the client's session.</exception>
    protected virtual ProtoItem? Answer(Call call, int type, byte[] body) => null;
}

public sealed class RequestRefusal(int code, string message) : Exception(message)
{
    public int Code => code;
}

/// <summary>Speaks for every service that nobody has built.</summary>
sealed class UnknownService : IPeerService
{
    public static readonly UnknownService Instance = new();

    public string Name => "";

    /// <summary>Whoever doesn't send batches gets an empty answer.</summary>
    public byte[] Answer(Call call)
    {
        try
        {
            var batch = ProtoItem.FromBytes<BatchRequest>(call.Payload);
            return new BatchResponse
            {
                id = batch.id, serverTime = DateTime.UtcNow,
                responses = [.. batch.requests.Select(request => new Response { id = request.id, rpcType = request.rpcType, body = [] })],
            }.ToBytes();
        }
        catch (InvalidDataException)
        {
            return [];
        }
    }
}
