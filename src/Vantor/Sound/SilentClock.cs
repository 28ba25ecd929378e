namespace Vantor.Sound;

/// <summary>
/// Counts sound frames (see <see cref="ISoundOutput"/>) by the time that passes, for when there is no sound device. The clock stops while
/// the process is suspended, or while the game takes more than a second for one picture.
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
            // Time isn't counted if the game didn't run: if more than a second has passed since the last call, or since the frame began.
            if (now - lastRead > LongestFrame || Time.Precise - Time.Unscaled > LongestFrame) start += now - lastRead;
            lastRead = now;
            return from + (long)((now - start) * ISoundOutput.Rate);
        }
    }
}
