using System.Runtime.InteropServices;

namespace Vantor;

/// <summary>
/// Controls the C library's heap, in which native libraries such as software graphics drivers allocate memory. Memory that they free stays
/// in this process, as gaps between used blocks, until the heap is trimmed.
/// </summary>
public static partial class SystemHeap
{
    const int TrimThreshold = -1, MemoryMapThreshold = -3, LargeBlock = 128 << 10;
    const int LargePages = 14, UsualPages = 15;

    /// <summary>
    /// Whether freed memory is returned to the system. Turned off in processes that run hundreds of games, as tests do: the next game needs
    /// the same memory at once.
    /// </summary>
    public static bool GivesBack { get; set; } = true;

    static (nint Start, nint Length) withLargePages;
    static Thread? clearing;

    /// <summary>
    /// Makes the system use pages of 2 MB, if it has them, for all memory that is allocated until <see cref="KeepApart"/>. A software
    /// driver needs thousands of the usual 4 KB pages before the first picture, and each takes time.
    /// </summary>
    public static unsafe void UseLargePages()
    {
        const int Room = 60 << 20, Most = 32 << 20, Page = 2 << 20;
        if (!OperatingSystem.IsLinux()) return;

        try
        {
            _ = SetOption(MemoryMapThreshold, Most);
            _ = SetOption(TrimThreshold, int.MaxValue);

            // The memory is allocated in two halves: after they are freed, the C library keeps their memory for later blocks. It would map
            // a single larger block separately.
            var first = (nint)NativeMemory.Alloc(Room / 2);
            var second = (nint)NativeMemory.Alloc(Room / 2);
            var start = (first + Page - 1) & -Page;
            var end = (second > first && second - first < Room ? second : first) + Room / 2;
            withLargePages = (start, end - start);
            _ = Advise(withLargePages.Start, withLargePages.Length, LargePages);
            NativeMemory.Free((void*)second);
            NativeMemory.Free((void*)first);

            // The pages are only accessed if they are in the first thread's heap. The C library may return the heaps of other threads to
            // the system at any time.
            if (end <= EndOfHeap(0)) ClearAhead(start, end, Page);
        }
        catch (EntryPointNotFoundException) { } // a C library without these options
    }

    /// <summary>
    /// Writes to all pages of a memory range in the background. The system clears each page at the first write, which takes up to a
    /// millisecond for 2 MB. Some pages are already in use, so their content must not change.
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
    /// Makes the C library allocate each new block of at least this size, such as a picture, separately from its heap. Such a block takes
    /// only as much memory as is written, and returns it to the system when it is freed.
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
            // Without this, the system would use large pages again for memory that was returned to it.
            _ = Advise(withLargePages.Start, withLargePages.Length, UsualPages);
            withLargePages = default;
        }
        catch (EntryPointNotFoundException) { } // a C library that always allocates large blocks separately
    }

    /// <summary>Returns freed memory to the system.</summary>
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
