/*
 * Computes the volume from the frame number alone, so frames can be rendered repeatedly.
 */
namespace Vantor.Sound;

/// <summary>A volume that changes gradually from one value to another.</summary>
readonly record struct GainRamp(long Start, int Length, float From, float To)
{
    public static readonly GainRamp Full = new(0, 1, 1, 1);

    public float At(long frame) =>
        frame >= Start + Length ? To
        : frame <= Start ? From
        : From + (To - From) * (frame - Start) / Length;

    /// <summary>
    /// Starts at the volume reached by then, so interrupting a ramp causes no jump; zero seconds
    /// still takes 240 frames.
    /// </summary>
    public GainRamp Towards(float gain, long start, double seconds) =>
        new(start, Math.Max(Passage.ShortFade, (int)(seconds * ISoundOutput.Rate)), At(start), gain);
}
