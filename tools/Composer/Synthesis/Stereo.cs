namespace Composer.Synthesis;

/// <summary>Two channels of samples at 48 kHz.</summary>
public sealed class Stereo(int length)
{
    public const int Rate = 48000;
    public readonly float[] Left = new float[length];
    public readonly float[] Right = new float[length];
    public int Length => Left.Length;

    public void Add(Stereo other, float gain)
    {
        int n = Math.Min(Length, other.Length);
        for (int i = 0; i < n; i++)
        {
            Left[i] += other.Left[i] * gain;
            Right[i] += other.Right[i] * gain;
        }
    }

    public void Scale(double gain)
    {
        for (int i = 0; i < Length; i++)
        {
            Left[i] *= (float)gain;
            Right[i] *= (float)gain;
        }
    }
}
