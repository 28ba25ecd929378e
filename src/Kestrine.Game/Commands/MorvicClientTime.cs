namespace Kestrine.Game.Commands;

/// <summary>
/// The clock for commands' time stamps. After the profile is loaded, the clock continues from the last save, even if the device's clock was
/// changed.
/// </summary>
public sealed class MorvicClientTime(IServerTime serverTime) : IMorvicClock
{
    IMorvicClock? continuing;

    /// <summary>The device's time, which may differ from the game's.</summary>
    public DateTime DeviceTime => serverTime.GetCurrentTime();

    public DateTime Now() => continuing?.Now() ?? DeviceTime;

    /// <param name="earliest">The earliest plausible time. If the save contains an earlier one, the device's clock was wrong.</param>
    public void ContinueFrom(PlayerMorvicDataTO saved, DateTime earliest)
    {
        var now = DeviceTime;
        var lastSaved = saved.lastSavedTime > earliest ? saved.lastSavedTime : earliest;
        var start = ContinuingClock.GoOn(lastSaved, saved.deviceTime < earliest ? now : saved.deviceTime, now);
        continuing = new ContinuingClock(new MorvicClientTime(serverTime), start > now ? start : lastSaved);
    }
}

/// <summary>Advances the rules' time between commands, since screens ask the rules which things have ended by now.</summary>
public sealed class MorvicClientTimeVantorUpdater : Component
{
    public IMorvicTime? ClientTime;

    protected override void OnUpdate()
    {
        if (ClientTime is { } time) time.ExecutionTimestamp = MorvicTime.GetTesselSafeTime(time.Now());
    }
}
