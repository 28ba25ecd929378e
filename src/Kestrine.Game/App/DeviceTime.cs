namespace Kestrine.Game.App;

/// <summary>Between commands the rules' time is simply now.</summary>
public sealed class DeviceTime : IMorvicTime
{
    DateTime? executionTimestamp;

    public DateTime Now() => Time.UtcNow;

    public DateTime ExecutionTimestamp
    {
        get => executionTimestamp ?? Now();
        set => executionTimestamp = value;
    }
}
