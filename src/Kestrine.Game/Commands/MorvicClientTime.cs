namespace Kestrine.Game.Commands;

/// <summary>
/// The clock that commands are stamped with. Once the profile is there, it goes on from the last save, whatever the device's clock does.
/// </summary>
public sealed class MorvicClientTime(IServerTime serverTime) : IMorvicClock
{
    IMorvicClock? continuing;

    /// <summary>The device's time, which may differ from the game's.</summary>
    public DateTime DeviceTime => serverTime.GetCurrentTime();

    public DateTime Now() => continuing?.Now() ?? DeviceTime;

    /// <param name="earliest">Earlier times are taken for a wrong clock, both now and at the last save.</param>
    public void ContinueFrom(PlayerMorvicDataTO saved, DateTime earliest)
    {
        var now = DeviceTime;
        var lastSaved = saved.lastSavedTime > earliest ? saved.lastSavedTime : earliest;
        var start = ContinuingClock.GoOn(lastSaved, saved.deviceTime < earliest ? now : saved.deviceTime, now);
        continuing = new ContinuingClock(new MorvicClientTime(serverTime), start > now ? start : lastSaved);
    }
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
