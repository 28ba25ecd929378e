using System.Collections;
using Kestrine.Model.Rpc;
using Kestrine.Online.Rpc;

namespace Kestrine.Game.Server;

/// <summary>Sends a request, and calls back once: with the response, or with null if there won't be any.</summary>
public sealed class RpcCmdPassThrough<TRespType>(
    TesselItem req, RpcType rpcTypeCode, FlushMode flushMode, Action<TRespType?>? responseCallback = null)
    : AbstractRpcCommand<EmptyReq, TRespType> where TRespType : TesselItem
{
    Action<TRespType?>? responseCallback = responseCallback;

    /// <summary>Creates the response if there is no server.</summary>
    public Func<TRespType>? Mocked { get; init; }
    /// <summary>Delays the mocked response, as a server would. If null, the response isn't delayed.</summary>
    public ICoroutineRunner? MockDelayCoroutine { get; init; }

    public override int RpcTypeCode => (int)rpcTypeCode;
    public override FlushMode FlushMode => flushMode;
    protected override TesselRoot? ResponseRoot => req.Root;

    public override ProtoItem? GetRequestBody() => req;
    protected override void PopulateRequest(EmptyReq request) { }

    protected override void HandleResponse(TRespType? response) => Answer(response);

    public override void HandleMocked()
    {
        if (Mocked == null)
        {
            // Without a callback, no response is needed.
            if (responseCallback != null) base.HandleMocked();
            return;
        }
        var answer = Mocked();
        if (MockDelayCoroutine == null) Answer(answer);
        else MockDelayCoroutine.StartCoroutine(AnswerLater());

        IEnumerator AnswerLater()
        {
            yield return new WaitSeconds(0.01f + 0.49f * Random.Shared.NextSingle());
            Answer(answer);
        }
    }

    public override void HandleCancelled()
    {
        base.HandleCancelled();
        Answer(null);
    }

    protected override void HandleError(RpcError error)
    {
        // The error is reported before the callback gets null, since only the error says why the session ends.
        base.HandleError(error);
        Answer(null);
    }

    void Answer(TRespType? response)
    {
        var callback = responseCallback;
        responseCallback = null;
        callback?.Invoke(response);
    }
}
