using System.Collections;
using Kestrine.Game.Commands;

namespace Kestrine.Screens.Showdown;

static class LockedRequests
{
    /// <summary>By then a server that is away has been given up, and the session with it.</summary>
    const double MaxSeconds = 60;

    /// <summary>Keeps touches away until the answer has come. The routine ends with it, or without one.</summary>
    /// <param name="isDue">Nothing is asked when it is too late by then: the rules' refusal would end the session.</param>
    public static IEnumerator RequestWithLock(
        this IMorvicClient client, EventBus eventBus, string lockId, MorvicRpcRequest request, Action<MorvicRpcResponse?> onAnswer,
        Action<Transaction>? onTransaction = null, Func<bool>? isDue = null)
    {
        var hasAnswered = false;
        using (eventBus.LockInteraction(lockId))
        {
            // The server is asked one thing at a time.
            for (var deadline = Time.Unscaled + MaxSeconds; client.WaitingForRpcResult;)
            {
                if (Time.Unscaled >= deadline) yield break;
                yield return null;
            }
            if (isDue?.Invoke() == false) yield break;
            client.RequestAndCaptureEvents<Transaction>(request, transaction => onTransaction?.Invoke(transaction), answer =>
            {
                hasAnswered = true;
                onAnswer(answer.Response);
            });
            for (var deadline = Time.Unscaled + MaxSeconds; !hasAnswered && Time.Unscaled < deadline;) yield return null;
        }
    }
}
