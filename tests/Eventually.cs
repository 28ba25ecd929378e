/// <summary>Shared by all tests and the gallery: waits for what other threads bring.</summary>
static class Eventually
{
    /// <summary>Measured in CPU time of this process: by the clock, tests would fail when they have to share the processor.</summary>
    static readonly TimeSpan Limit = TimeSpan.FromMinutes(1);

    /// <summary>Repeats a step, usually a frame, until something holds. False when it never comes to that.</summary>
    public static bool Comes(Func<bool> condition, Action step)
    {
        for (var start = Environment.CpuUsage.TotalTime; !condition(); step())
            if (Environment.CpuUsage.TotalTime - start > Limit) return false;
        return true;
    }

    public static void Await(Func<bool> condition, Action step, string complaint = "It never came to that.")
    {
        if (!Comes(condition, step)) throw new TimeoutException(complaint);
    }
}
