namespace Kestrine.Workshop.ChartLink;

/// <summary>What became of the link, told by its threads and read by the main one.</summary>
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
