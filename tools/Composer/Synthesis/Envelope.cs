namespace Composer.Synthesis;

/// <summary>Attack, decay, sustain, release with exponential decays. A function of time, so it has no state.</summary>
public readonly record struct Envelope(double Attack, double Decay, double Sustain, double Release)
{
    public double At(double time, double held)
    {
        if (time < held) return Held(time);
        var released = time - held;
        return Held(held) * Math.Exp(-5 * released / Release);
    }

    /// <summary>How many seconds after its release the sound can still be heard.</summary>
    public double Tail => Release * 1.6;

    double Held(double time) =>
        time < Attack ? time / Attack : Sustain + (1 - Sustain) * Math.Exp(-4 * (time - Attack) / Decay);
}
