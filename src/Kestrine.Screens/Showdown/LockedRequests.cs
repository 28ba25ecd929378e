using System.Collections;
using Kestrine.Game.Commands;

namespace Kestrine.Screens.Showdown;

static class LockedRequests
{
    /// <summary>
    /// How many seconds to wait for an answer. After that time, the connection to an unreachable server has been closed, and the session
    /// has ended.
    /// </summary>
    const double MaxSeconds = 60;

    /// <summary>Sends a request, and locks the input until the answer arrives or the time limit is reached.</summary>
    /// <param name="isDue">
    /// Called right before the request is sent. If it returns false, the request isn't sent, since the session would end if the rules
    /// refused it.
    /// </param>
    public static IEnumerator RequestWithLock(
        this IMorvicClient client, EventBus eventBus, string lockId, MorvicRpcRequest request, Action<MorvicRpcResponse?> onAnswer,
        Action<Transaction>? onTransaction = null, Func<bool>? isDue = null)
    {
        var hasAnswered = false;
        using (eventBus.LockInteraction(lockId))
        {
            // The server can handle only one request at a time.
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
