using System.Runtime.InteropServices;

namespace Bench;

/// <summary>The processor time that this thread has used: other work on the machine doesn't count.</summary>
static partial class ProcessorTime
{
    public static double Milliseconds
    {
        get
        {
            const int ThisThread = 3;
            clock_gettime(ThisThread, out var time);
            return time.Seconds * 1e3 + time.Nanoseconds / 1e6;
        }
    }

    record struct TimeSpec(long Seconds, long Nanoseconds);

    [LibraryImport("libc")] private static partial int clock_gettime(int clock, out TimeSpec time);
}
