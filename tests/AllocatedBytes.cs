/// <summary>Measures allocations. Shared by all tests.</summary>
static class AllocatedBytes
{
    /// <summary>
    /// Returns how many bytes this thread allocates while the action runs. A collection that other threads left under way would count, too,
    /// so one is completed first.
    /// </summary>
    public static long Of(Action run)
    {
        GC.Collect();
        var before = GC.GetAllocatedBytesForCurrentThread();
        run();
        return GC.GetAllocatedBytesForCurrentThread() - before;
    }
}
