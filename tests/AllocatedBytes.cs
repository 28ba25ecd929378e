/// <summary>Measures allocations. Shared by all tests.</summary>
static class AllocatedBytes
{
    /// <summary>
    /// Returns the number of bytes that this thread allocates while the action runs. A garbage collection that is still running would
    /// distort the number, so one is completed first.
    /// </summary>
    public static long Of(Action run)
    {
        GC.Collect();
        var before = GC.GetAllocatedBytesForCurrentThread();
        run();
        return GC.GetAllocatedBytesForCurrentThread() - before;
    }
}
