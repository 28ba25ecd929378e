namespace Kestrine.Peer;

/// <summary>Base class for services whose requests come in batches.</summary>
public abstract class BatchService(PeerHost host) : IPeerService
{
    protected PeerHost Host => host;

    public abstract string Name { get; }

    public virtual byte[] Answer(Call call)
    {
        var batch = ProtoItem.FromBytes<BatchRequest>(call.Payload);
        if (host.Clock.FollowsCommands)
        {
            // The thread's clock may still show the time of another player's command, or of an earlier one by this player. So it is set to
            // the time of this player's last command.
            var lastTime = call.Player is { } player ? host.Players.Get(player).LastTime : default;
            // If the player hasn't sent any command yet, the batch's own time is used.
            host.Clock.Note(lastTime == default ? batch.timestamp : lastTime);
        }
        BatchResponse answer = new() { id = batch.id, responses = new Response[batch.requests.Length] };
        RpcError? error = null;
        for (var i = 0; i < batch.requests.Length; i++)
        {
            var request = batch.requests[i];
            Response response = new() { id = request.id, rpcType = request.rpcType };
            // Requests that follow a refused one are refused, too, since they may depend on it.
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

    /// <summary>Answers one request of a batch. Null stands for an empty record, of whatever type the client expects.</summary>
    /// <exception cref="RequestRefusal">Ends the client's session.</exception>
    protected virtual ProtoItem? Answer(Call call, int type, byte[] body) => null;
}

public sealed class RequestRefusal(int code, string message) : Exception(message)
{
    public int Code => code;
}

/// <summary>Answers calls to services that this server doesn't have.</summary>
sealed class UnknownService : IPeerService
{
    public static readonly UnknownService Instance = new();

    public string Name => "";

    /// <summary>Answers each request of a batch with an empty record, and anything else with an empty answer.</summary>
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
