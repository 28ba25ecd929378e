/*
 * Returns only the repeats, without the dry sound: each side is fed by what the other put out one
 * delay earlier, so repeats cross over.
 */
using Composer.Synthesis;

namespace Composer.Mixing;

/// <summary>An echo whose repeats move from side to side and lose treble.</summary>
public sealed class Echo(double seconds, double feedback)
{
    public Stereo Play(Stereo dry)
    {
        var wet = new Stereo(dry.Length);
        var delay = (int)(seconds * Stereo.Rate);
        Filter darkL = default, darkR = default, thinL = default, thinR = default;
        darkL.Set(3800, 0.7);
        darkR.Set(3800, 0.7);
        thinL.Set(320, 0.7);
        thinR.Set(320, 0.7);
        for (var i = delay; i < dry.Length; i++)
        {
            var mono = 0.5 * (dry.Left[i - delay] + dry.Right[i - delay]);
            // The filters are inside the feedback loop, so each further repeat passes through them
            // again.
            wet.Left[i] = (float)thinL.HighPass(darkL.LowPass(mono + feedback * wet.Right[i - delay]));
            wet.Right[i] = (float)thinR.HighPass(darkR.LowPass(feedback * wet.Left[i - delay] + 0.35 * mono));
        }
        return wet;
    }
}
