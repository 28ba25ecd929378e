/*
 * Turns a text file of curves into a lookup by id. The static constructor registers a loader with
 * Assets, which decodes the file as UTF-8 and passes the curves that Parse yields to the
 * constructor. This keeps them in the order of the file and indexes them by id.
 */
using System.Globalization;
using System.Text;

namespace Quillon.UI.Animation;

/// <summary>
/// Curves that many animations share. They are written in a file under content/animation/, one per line: "3 Bouncy 0,0 0.6,1.1 1,1".
/// </summary>
public sealed class CurveStore : Asset
{
    public sealed record CurveSetting(int Id, string Name, Curve Curve);

    readonly Dictionary<int, CurveSetting> curveSettingMap;

    static CurveStore() =>
        Assets.Register<CurveStore>(static (_, file) => new(Parse(Encoding.UTF8.GetString(file))), "animation", ".curves");

    public CurveStore(IEnumerable<CurveSetting> curveSettings)
    {
        CurveSettings = [.. curveSettings];
        // Throws if two curves have the same id, so ids must be unique within a file.
        curveSettingMap = CurveSettings.ToDictionary(c => c.Id);
    }

    public IReadOnlyList<CurveSetting> CurveSettings { get; }
    /// <summary>
    /// Null if no curve has this id.
    /// </summary>
    public CurveSetting? this[int id] => curveSettingMap.GetValueOrDefault(id);

    static IEnumerable<CurveSetting> Parse(string text)
    {
        foreach (var line in text.Split('\n', StringSplitOptions.TrimEntries | StringSplitOptions.RemoveEmptyEntries))
        {
            // Splits into at most three parts, so that the points keep their spaces: "3 Bouncy 0,0
            // 1,1" gives "3", "Bouncy" and "0,0 1,1". A name therefore can't contain a space.
            var words = line.Split(' ', 3);
            if (words.Length < 3) throw new FormatException($"A curve is an id, a name and its points, not \"{line}\".");
            yield return new(int.Parse(words[0], CultureInfo.InvariantCulture), words[1], Curve.Parse(words[2]));
        }
    }
}
