using System.Collections;

namespace Kestrine.Game.Commands;

/// <summary>
/// Sends the game's server a read-only request when a signal is dispatched. Each command decides what happens with the answer, which
/// arrives in a later frame, or never.
/// </summary>
public abstract class SignalCommsCommand<TSignalEvent, TReqType, TRespType> : SignalCommand<TSignalEvent>, SingleLifespanCommand
    where TReqType : TesselItem where TRespType : TesselItem
{
    [Inject] protected readonly IReadOnlyGameService gameService = null!;
    [Inject] protected readonly GameConfig gameConfig = null!;

    public TReqType? Request { get; private set; }
    public TRespType? Response { get; private set; }
    protected abstract RpcType RpcType { get; }

    protected void SendRequest(TReqType request)
    {
        if (Request != null) throw new InvalidOperationException("Send request already on route?");
        Request = request;
        Logger.LogCh("comms", "Send Request: ", typeof(TReqType).Name);
        gameService.Execute<TRespType>(RpcType, request, answer => HandleResponse(Response = answer));
    }

    /// <summary>Sends a request and waits for the answer, but no longer than this many seconds.</summary>
    protected IEnumerator SendRequestAndWait(TReqType request, double patience = 30)
    {
        SendRequest(request);
        yield return Routine.WaitUntil(() => Response != null, patience);
    }

    protected abstract void HandleResponse(TRespType response);
}
