namespace Composer.Scores;

/// <summary>
/// The balance of low and high frequencies that a mix should have: "colour folk -3 2" is that of folk, with 3 dB less at the low end and
/// 2 dB more at the high end. So songs of different styles don't sound like one another, and no song sounds dull or thin for its style.
/// </summary>
public sealed class Colour
{
    const int Middle = 5; // the octave around 1 kHz, which stays the same when low or high ones change

    /// <summary>The balance that all songs have in common, in decibels per octave band.</summary>
    static readonly double[] usual = [-6, 6, 6.5, 4, 2, 0, -2.5, -5, -9, -17];

    /// <summary>How each style differs from the usual balance.</summary>
    static readonly Dictionary<string, double[]> styles = new()
    {
        ["plain"] = [0, 0, 0, 0, 0, 0, 0, 0, 0, 0],
        ["pop"] = [-1, 0, -1, -2, -1, 0, 1, 2, 3, 2],
        ["dance"] = [1, 4, 1, -3, -3, -1, 0, 1, 2, 1],
        ["trap"] = [4, 6, 2, -3, -4, -2, 0, 1, 1, 0],
        ["lofi"] = [0, 1, 4, 4, 2, 0, -4, -6, -7, -7],
        ["night"] = [1, 3, 4, 1, -2, -3, -3, -2, -1, 0],
        ["folk"] = [-4, -5, -1, 3, 3, 1, 0, 0, -1, -1],
        ["ballad"] = [-4, -3, 1, 4, 3, 0, -2, -4, -4, -3],
        ["rock"] = [-2, -2, 0, 0, 1, 2, 3, 1, -2, -3],
        ["metal"] = [-1, 2, 2, -1, -3, -1, 3, 4, 0, -3],
        ["soul"] = [0, 2, 3, 3, 1, 0, -2, -3, -3, -3],
        ["reggae"] = [2, 6, 4, 0, -1, -1, -3, -3, -3, -3],
        ["jazz"] = [-3, -1, 2, 2, 0, 0, 0, -1, 1, 2],
        ["latin"] = [-2, -2, -2, -1, 0, 2, 2, 2, 3, 2],
        ["chip"] = [-4, -4, -3, 0, 2, 3, 3, 3, 0, -3],
        ["orchestra"] = [-3, -3, 0, 3, 4, 2, -1, -3, -4, -4],
    };

    public static Colour Plain { get; } = Read(["plain"]);

    /// <summary>The levels of ten octaves from 22 Hz up, in decibels relative to the octave around 1 kHz.</summary>
    public IReadOnlyList<double> Octaves { get; }

    Colour(double[] octaves) => Octaves = octaves;

    public static Colour Read(string[] words)
    {
        if (!styles.TryGetValue(words[0], out var style))
            throw new FormatException($"No such colour: {words[0]}. There are {string.Join(", ", styles.Keys)}");
        var low = words.Length > 1 ? ScoreReader.Number(words[1]) : 0;
        var high = words.Length > 2 ? ScoreReader.Number(words[2]) : 0;
        return new([.. style.Select((level, octave) => usual[octave] + level
            + (octave < Middle ? low * (Middle - octave) / Middle : high * (octave - Middle) / (usual.Length - 1 - Middle)))]);
    }
}
