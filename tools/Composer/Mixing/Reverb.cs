using Composer.Synthesis;

namespace Composer.Mixing;

/// <summary>A hall: eight delay lines that feed each other through a matrix that keeps their energy.</summary>
public sealed class Reverb(double seconds, double darkness)
{
    static readonly int[] Lengths = [1753, 1933, 2287, 2579, 2903, 3181, 3517, 3863];
    const int Early = 1100; // samples before the first reflection: keeps the attack clear

    public Stereo Play(Stereo dry)
    {
        var wet = new Stereo(dry.Length);
        var lines = Lengths.Select(length => new float[length]).ToArray();
        var at = new int[8];
        Span<double> heard = stackalloc double[8], damped = stackalloc double[8], feedback = stackalloc double[8];
        for (var k = 0; k < 8; k++) feedback[k] = Math.Pow(10, -3.0 * Lengths[k] / (seconds * Stereo.Rate));
        Diffuser[] left = [new(229, 0.7f), new(173, 0.7f), new(613, 0.6f), new(449, 0.6f)];
        Diffuser[] right = [new(241, 0.7f), new(163, 0.7f), new(641, 0.6f), new(421, 0.6f)];

        for (var i = Early; i < dry.Length; i++)
        {
            double inL = dry.Left[i - Early], inR = dry.Right[i - Early];
            foreach (var smear in left) inL = smear.Next(inL);
            foreach (var smear in right) inR = smear.Next(inR);

            double sum = 0;
            for (var k = 0; k < 8; k++)
            {
                damped[k] += (1 - darkness) * (lines[k][at[k]] - damped[k]);
                heard[k] = damped[k] * feedback[k];
                sum += heard[k];
            }

            for (var k = 0; k < 8; k++)
            {
                // A Householder matrix: every delay line gets the output of all lines.
                var input = k % 2 == 0 ? inL : inR;
                lines[k][at[k]] = (float)(heard[k] - sum * 0.25 + input * (k < 4 ? 0.5 : -0.5));
                at[k]++;
                if (at[k] == Lengths[k]) at[k] = 0;
            }

            wet.Left[i] = (float)(heard[0] + heard[2] - heard[4] + heard[6]);
            wet.Right[i] = (float)(heard[1] - heard[3] + heard[5] + heard[7]);
        }
        return wet;
    }

    /// <summary>Spreads a click over many small ones without colouring it, so that drums don't ring.</summary>
    sealed class Diffuser(int length, float amount)
    {
        readonly float[] line = new float[length];
        int at;

        public double Next(double input)
        {
            double old = line[at], into = input - amount * old;
            line[at] = (float)into;
            at++;
            if (at == length) at = 0;
            return old + amount * into;
        }
    }
}
