using System.Runtime.InteropServices;

namespace Vantor;

/// <summary>
/// The C library's store of memory: from here libraries take theirs, most of all a driver that draws by the processor. What they free stays
/// in this process, as gaps between what is in use, until somebody asks for it.
/// </summary>
public static partial class SystemHeap
{
    const int TrimThreshold = -1, MemoryMapThreshold = -3, LargeBlock = 128 << 10;
    const int LargePages = 14, UsualPages = 15;

    /// <summary>Off where games come and go by the hundred: the next one takes the same memory again at once.</summary>
    public static bool GivesBack { get; set; } = true;

    static (nint Start, nint Length) withLargePages;
    static Thread? clearing;

    /// <summary>
    /// What is asked for until <see cref="KeepApart"/> lies in pages of 2 MB, where the system has such ones. A driver that draws by the processor
    /// needs thousands of the usual 4 KB before the first picture, and each holds it up.
    /// </summary>
    public static unsafe void UseLargePages()
    {
        const int Room = 60 << 20, Most = 32 << 20, Page = 2 << 20;
        if (!OperatingSystem.IsLinux()) return;
        try
        {
            _ = SetOption(MemoryMapThreshold, Most);
            _ = SetOption(TrimThreshold, int.MaxValue);
            // The C library keeps both halves, and hands them out from now on. It would lay a larger block apart.
            var (first, second) = ((nint)NativeMemory.Alloc(Room / 2), (nint)NativeMemory.Alloc(Room / 2));
            var start = (first + Page - 1) & -Page;
            var end = (second > first && second - first < Room ? second : first) + Room / 2;
            withLargePages = (start, end - start);
            _ = Advise(withLargePages.Start, withLargePages.Length, LargePages);
            NativeMemory.Free((void*)second);
            NativeMemory.Free((void*)first);
            // Other threads than the first have a store of their own, which the C library may give back at any time.
            if (end <= EndOfHeap(0)) ClearAhead(start, end, Page);
        }
        catch (EntryPointNotFoundException) { } // a C library that does without
    }

    /// <summary>
    /// The system clears a page when somebody first writes to it. For one of 2 MB that takes up to a millisecond, for which nobody should wait. Some are
    /// in use by now: nothing changes in them.
    /// </summary>
    static unsafe void ClearAhead(nint start, nint end, int step)
    {
        clearing = new(() =>
        {
            for (var page = start; page < end; page += step) Interlocked.Add(ref *(int*)page, 0);
        });
        clearing.Start();
    }

    /// <summary>
    /// From now on, blocks of that size, such as pictures, have memory of their own: they take only what is written, and go back as soon as
    /// they are freed. By itself the C library soon puts them between small ones that stay, and keeps the gaps.
    /// </summary>
    public static void KeepApart(int bytes = LargeBlock)
    {
        if (!GivesBack || !OperatingSystem.IsLinux()) return;
        clearing?.Join();
        try
        {
            _ = SetOption(MemoryMapThreshold, bytes);
            _ = SetOption(TrimThreshold, LargeBlock);
            if (withLargePages.Length == 0) return;
            // Otherwise the system fills up each gap that was given back there.
            _ = Advise(withLargePages.Start, withLargePages.Length, UsualPages);
            withLargePages = default;
        }
        catch (EntryPointNotFoundException) { } // a C library that does so by itself
    }

    /// <summary>Gives the gaps back to the system.</summary>
    public static void Trim()
    {
        if (!GivesBack || !OperatingSystem.IsLinux()) return;
        clearing?.Join();
        try { _ = Trim(0); }
        catch (EntryPointNotFoundException) { } // a C library that trims by itself
    }

    [LibraryImport("libc", EntryPoint = "mallopt")]
    private static partial int SetOption(int option, int value);

    [LibraryImport("libc", EntryPoint = "madvise")]
    private static partial int Advise(nint start, nint length, int advice);

    [LibraryImport("libc", EntryPoint = "sbrk")]
    private static partial nint EndOfHeap(nint growth);

    [LibraryImport("libc", EntryPoint = "malloc_trim")]
    private static partial int Trim(nuint keep);
}
