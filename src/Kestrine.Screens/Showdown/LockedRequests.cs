using System.Collections;
using Kestrine.Game.Commands;

namespace Kestrine.Screens.Showdown;

static class LockedRequests
{
    /// <summary>
    /// Seconds to wait for an answer. By then, the connection to an unreachable server has been given up, and the session with it.
    /// </summary>
    const double MaxSeconds = 60;

    /// <summary>Sends a request, and locks the input until the answer has come, or the time has run out.</summary>
    /// <param name="isDue">
    /// Checked right before the request is sent. If it returns false, nothing is sent, since the rules' refusal would end the session.
    /// </param>
    public static IEnumerator RequestWithLock(
        this IMorvicClient client, EventBus eventBus, string lockId, MorvicRpcRequest request, Action<MorvicRpcResponse?> onAnswer,
        Action<Transaction>? onTransaction = null, Func<bool>? isDue = null)
    {
        var hasAnswered = false;
        using (eventBus.LockInteraction(lockId))
        {
            // The server is asked one thing at a time.
            yield return Routine.WaitUntil(() => !client.WaitingForRpcResult, MaxSeconds);
            if (client.WaitingForRpcResult) yield break;
            if (isDue?.Invoke() == false) yield break;
            client.RequestAndCaptureEvents<Transaction>(request, transaction => onTransaction?.Invoke(transaction), answer =>
            {
                hasAnswered = true;
                onAnswer(answer.Response);
            });
            yield return Routine.WaitUntil(() => hasAnswered, MaxSeconds);
        }
    }
}
