/// <summary>Waits for what happens on other threads. Shared by all tests and the gallery.</summary>
static class Eventually
{
    /// <summary>The longest wait, measured in this process's CPU time, so that tests don't fail on a busy machine.</summary>
    static readonly TimeSpan Limit = TimeSpan.FromMinutes(1);

    /// <summary>Repeats a step, usually a frame, until the condition is true. Returns false if that takes too long.</summary>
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
