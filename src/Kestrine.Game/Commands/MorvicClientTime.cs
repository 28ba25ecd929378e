namespace Kestrine.Game.Commands;

/// <summary>
/// The clock that commands are stamped with. Once the profile is there, it goes on from the last save, whatever the device's clock does.
/// </summary>
public sealed class MorvicClientTime(IServerTime serverTime) : IMorvicClock
{
    IMorvicClock? continuing;

    public DateTime Now() => continuing?.Now() ?? serverTime.GetCurrentTime();

    public void ContinueFrom(DateTime lastSaved) => continuing = new ContinuingClock(new MorvicClientTime(serverTime), lastSaved);
}

/// <summary>Between commands the rules' time goes on, since screens ask them what has ended by now.</summary>
public sealed class MorvicClientTimeVantorUpdater : Component
{
    public IMorvicTime? ClientTime;

    protected override void OnUpdate()
    {
        if (ClientTime is { } time) time.ExecutionTimestamp = MorvicTime.GetTesselSafeTime(time.Now());
    }
}
