/// <summary>Shared by all tests.</summary>
static class Garbage
{
    /// <summary>
    /// How many bytes this thread allocates meanwhile. Others' threads don't count, but a collection that they left under way would, when
    /// it ends.
    /// </summary>
    public static long Of(Action run)
    {
        GC.Collect();
        var before = GC.GetAllocatedBytesForCurrentThread();
        run();
        return GC.GetAllocatedBytesForCurrentThread() - before;
    }
}
