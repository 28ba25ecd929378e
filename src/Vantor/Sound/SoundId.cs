namespace Vantor.Sound;

/// <summary>Calculates the ids of events, switches, states and parameters from their names.</summary>
public static class SoundId
{
    public static uint Of(ReadOnlySpan<char> name)
    {
        var hash = 2166136261;
        foreach (var c in name) hash = (hash ^ char.ToLowerInvariant(c)) * 16777619;
        return hash == 0 ? 1 : hash;
    }
}
