using System.Runtime.InteropServices;

namespace Vantor;

/// <summary>
/// The C library's heap, from which native libraries allocate, most of all a software graphics driver. What they free stays in this
/// process, as gaps between blocks in use, until the heap is trimmed.
/// </summary>
public static partial class SystemHeap
{
    const int TrimThreshold = -1, MemoryMapThreshold = -3, LargeBlock = 128 << 10;
    const int LargePages = 14, UsualPages = 15;

    /// <summary>
    /// Whether freed memory is given back to the system. Off where a process runs hundreds of games, as tests do: the next one needs the
    /// same memory at once.
    /// </summary>
    public static bool GivesBack { get; set; } = true;

    static (nint Start, nint Length) withLargePages;
    static Thread? clearing;

    /// <summary>
    /// Puts everything that is allocated until <see cref="KeepApart"/> into pages of 2 MB, where the system has them. A software driver
    /// needs thousands of the usual 4 KB pages before the first picture, and each takes time.
    /// </summary>
    public static unsafe void UseLargePages()
    {
        const int Room = 60 << 20, Most = 32 << 20, Page = 2 << 20;
        if (!OperatingSystem.IsLinux()) return;

        try
        {
            _ = SetOption(MemoryMapThreshold, Most);
            _ = SetOption(TrimThreshold, int.MaxValue);

            // The C library keeps both halves once they are freed, and allocates from them. A larger block would be mapped separately.
            var first = (nint)NativeMemory.Alloc(Room / 2);
            var second = (nint)NativeMemory.Alloc(Room / 2);
            var start = (first + Page - 1) & -Page;
            var end = (second > first && second - first < Room ? second : first) + Room / 2;
            withLargePages = (start, end - start);
            _ = Advise(withLargePages.Start, withLargePages.Length, LargePages);
            NativeMemory.Free((void*)second);
            NativeMemory.Free((void*)first);

            // Other threads than the first have heaps of their own, which the C library may give back at any time.
            if (end <= EndOfHeap(0)) ClearAhead(start, end, Page);
        }
        catch (EntryPointNotFoundException) { } // a C library without these options
    }

    /// <summary>
    /// Touches the pages in the background: the system clears a page at the first write, which takes up to a millisecond for 2 MB. Some are
    /// already in use, so their content must not change.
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
    /// From now on, blocks of at least this size, such as pictures, get memory of their own: they take only what is written, and are given
    /// back as soon as they are freed. By default, the C library soon puts them between small blocks that stay, and keeps the gaps.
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
            // Otherwise the system would fill the gaps that were given back with large pages again.
            _ = Advise(withLargePages.Start, withLargePages.Length, UsualPages);
            withLargePages = default;
        }
        catch (EntryPointNotFoundException) { } // a C library that does so by itself
    }

    /// <summary>Gives freed memory back to the system.</summary>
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
