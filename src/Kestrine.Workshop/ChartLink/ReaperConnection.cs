/*
 * Carries the state of the link from the service to the rest of the game. ReaperService queues its
 * state changes, some of them on the thread pool; Update empties that queue in order, stores each
 * state and dispatches it with a text to display. Code that starts listening later can ask for the
 * same pair with GetReaperConnectionState. On destruction, NotConnected is reported directly,
 * without the queue.
 */
using static Kestrine.Workshop.ChartLink.ReaperServiceState;

namespace Kestrine.Workshop.ChartLink;

public readonly record struct ReaperConnectionState(StateType State, string Info);

public sealed class ReaperConnectionStateChangedSignal : Signal<ReaperConnectionState>;

public interface IReaperConnection
{
    ReaperConnectionState GetReaperConnectionState();
}

/// <summary>
/// Reports the state of the connection to the workstation. If the connection is lost, the game quits, since there is nothing more to
/// receive.
/// </summary>
public sealed class ReaperConnection : IReaperConnection, IUpdatableBehaviour, IDiDestroyedHandler
{
    [Inject] readonly ReaperService reaperService = null!;
    [Inject] readonly ReaperConnectionStateChangedSignal connectionStateChangedSignal = null!;
    [Inject] readonly IDiUpdater updater = null!;

    StateType state;

    [Inject]
    void Listen() => updater.AddUpdatable(this);

    public void Update()
    {
        while (reaperService.ConnectionState.TryTake(out var newState)) ReaperConnectionStateChange(newState);
    }

    void ReaperConnectionStateChange(StateType state)
    {
        Logger.InfoCh("Reaper", "REAPER SERVICE State Change ", state);
        // Must be stored before the dispatch, because GetReaperConnectionState builds the signal's
        // content from this field.
        this.state = state;
        connectionStateChangedSignal.Dispatch(GetReaperConnectionState());
        // A close by the workstation leads here. A socket error or invalid data gives Finished
        // instead, which is reported but doesn't quit.
        if (state == StateType.LostConnection) Engine.Quit();
    }

    public ReaperConnectionState GetReaperConnectionState() => new(state, state switch
    {
        StateType.WaitingForConnection => "Waiting for connection",
        StateType.Connected => $"Connected {reaperService.ForeignHost}:{reaperService.Port}",
        StateType.LostConnection => "Lost connection to Reaper",
        _ => "NOT CONNECTED",
    });

    public void SetStateNotConnected() => ReaperConnectionStateChange(StateType.NotConnected);

    public void OnDiDestroyed()
    {
        updater.RemoveUpdatable(this);
        SetStateNotConnected();
    }
}
