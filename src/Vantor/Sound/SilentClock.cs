namespace Vantor.Sound;

/// <summary>
/// Time without a device, in frames of the output. It stands still while the game does (its process was stopped, or a frame took long), so
/// that the song goes on where it was.
/// </summary>
public sealed class SilentClock(Func<double> seconds, long from = 0)
{
    const double LongestFrame = 1;

    double start = seconds(), lastRead = seconds();

    public long Frame
    {
        get
        {
            var now = seconds();
            // Leaves out time in which the game stood still: nothing read the clock for long, or the frame took long.
            if (now - lastRead > LongestFrame || Time.Precise - Time.Unscaled > LongestFrame) start += now - lastRead;
            lastRead = now;
            return from + (long)((now - start) * ISoundOutput.Rate);
        }
    }
}
