/*
 * Holds a stereo sound as two arrays of equal length, on which the instruments add up their notes.
 * Add and Scale change the sound in place, whereas Cut and Mono return a new one and leave this
 * one alone.
 */
namespace Composer.Synthesis;

/// <summary>Two channels of samples at 48 kHz.</summary>
public sealed class Stereo(int length)
{
    public const int Rate = 48000;
    public readonly float[] Left = new float[length];
    public readonly float[] Right = new float[length];
    public int Length => Left.Length;

    /// <summary>
    /// Samples of the other sound beyond the end of this one are dropped, as the length is fixed.
    /// </summary>
    public void Add(Stereo other, float gain)
    {
        var n = Math.Min(Length, other.Length);
        for (var i = 0; i < n; i++)
        {
            Left[i] += other.Left[i] * gain;
            Right[i] += other.Right[i] * gain;
        }
    }

    public void Scale(double gain)
    {
        for (var i = 0; i < Length; i++)
        {
            Left[i] *= (float)gain;
            Right[i] *= (float)gain;
        }
    }

    /// <summary>
    /// The end is exclusive, and both limits must lie within the sound, or the copy throws.
    /// </summary>
    public Stereo Cut(int start, int end)
    {
        var part = new Stereo(end - start);
        Array.Copy(Left, start, part.Left, 0, part.Length);
        Array.Copy(Right, start, part.Right, 0, part.Length);
        return part;
    }

    /// <summary>Returns the sound of a single speaker, which plays both channels.</summary>
    public Stereo Mono()
    {
        var mono = new Stereo(Length);
        for (var i = 0; i < Length; i++) mono.Left[i] = mono.Right[i] = 0.5f * (Left[i] + Right[i]);
        return mono;
    }
}
