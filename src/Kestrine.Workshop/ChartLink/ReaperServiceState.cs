namespace Kestrine.Workshop.ChartLink;

/// <summary>The states that the workstation's connection went through: queued by its threads, and read by the main thread.</summary>
public sealed class ReaperServiceState
{
    public enum StateType { NotConnected, WaitingForConnection, Connected, Finished, ConnectionError, LostConnection }

    readonly Queue<StateType> stateChangeQueue = new();

    public void StateChanged(StateType newState)
    {
        lock (stateChangeQueue) stateChangeQueue.Enqueue(newState);
    }

    public bool TryTake(out StateType state)
    {
        lock (stateChangeQueue) return stateChangeQueue.TryDequeue(out state);
    }
}
