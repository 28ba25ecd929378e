namespace Composer.Synthesis;

/// <summary>White noise that is the same at every rendering.</summary>
public struct Noise(uint seed)
{
    uint state = seed * 2654435761u | 1;

    public double Next()
    {
        state ^= state << 13;
        state ^= state >> 17;
        state ^= state << 5;
        return state / 2147483648.0 - 1;
    }
}
