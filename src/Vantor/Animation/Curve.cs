using System.Globalization;

namespace Vantor.Animation;

public record struct CurveKey(float Time, float Value, float InTangent = 0, float OutTangent = 0);
public enum CurveWrap : byte { Default = 0, Once = 1, Loop = 2, PingPong = 4, ClampForever = 8 }

/// <summary>A curve of a value over time, which runs through keys with tangents. Between the keys, it is a cubic Hermite curve.</summary>
public sealed class Curve
{
    readonly CurveKey[] keys;

    public Curve(params ReadOnlySpan<CurveKey> keys)
    {
        this.keys = keys.ToArray();
        Array.Sort(this.keys, static (a, b) => a.Time.CompareTo(b.Time));
    }

    public IReadOnlyList<CurveKey> Keys => keys;
    public CurveWrap Before { get; set; }
    public CurveWrap After { get; set; }
    /// <summary>The time of the last key.</summary>
    public float Duration => keys.Length == 0 ? 0 : keys[^1].Time;

    /// <summary>
    /// Returns the value at this time. After a key with an infinite tangent, the value stays the same until the next key.
    /// </summary>
    public float Evaluate(float time)
    {
        if (keys.Length == 0) return 0;
        time = Wrap(time);
        if (time <= keys[0].Time) return keys[0].Value;
        if (time >= keys[^1].Time) return keys[^1].Value;

        int low = 0, high = keys.Length - 1;
        while (high - low > 1)
        {
            var middle = (low + high) / 2;
            if (keys[middle].Time <= time) low = middle; else high = middle;
        }
        ref var a = ref keys[low];
        ref var b = ref keys[high];
        if (float.IsInfinity(a.OutTangent) || float.IsInfinity(b.InTangent)) return a.Value;
        float length = b.Time - a.Time, t = (time - a.Time) / length, t2 = t * t, t3 = t2 * t;
        return (2 * t3 - 3 * t2 + 1) * a.Value + (t3 - 2 * t2 + t) * length * a.OutTangent
            + (3 * t2 - 2 * t3) * b.Value + (t3 - t2) * length * b.InTangent;
    }

    float Wrap(float time)
    {
        float start = keys[0].Time, length = Duration - start;
        var wrap = time < start ? Before
            : time > Duration ? After
            : CurveWrap.Default;
        if (length <= 0 || wrap is not (CurveWrap.Loop or CurveWrap.PingPong)) return time;
        var turns = (time - start) / length;
        var whole = MathF.Floor(turns);
        var part = turns - whole;
        if (wrap == CurveWrap.PingPong && whole % 2 != 0) part = 1 - part;
        return start + part * length;
    }

    public static Curve Linear(float t0, float v0, float t1, float v1)
    {
        var slope = t1 == t0 ? 0 : (v1 - v0) / (t1 - t0);
        return new(new(t0, v0, slope, slope), new CurveKey(t1, v1, slope, slope));
    }

    /// <summary>
    /// Parses a curve as it is written in templates: points like "0,0 0.6,1.1 1,1" with smooth tangents between them, or
    /// "time,value,in,out" with given tangents.
    /// </summary>
    public static Curve Parse(string text)
    {
        var points = text.Split(' ', StringSplitOptions.RemoveEmptyEntries);
        var keys = new CurveKey[points.Length];
        for (var i = 0; i < keys.Length; i++)
        {
            var n = Array.ConvertAll(points[i].Split(','), x => float.Parse(x, CultureInfo.InvariantCulture));
            keys[i] = n.Length switch
            {
                2 => new(n[0], n[1], float.NaN, float.NaN),
                4 => new(n[0], n[1], n[2], n[3]),
                _ => throw new FormatException($"A curve's point has two or four numbers, not \"{points[i]}\"."),
            };
            if (i > 0 && keys[i].Time <= keys[i - 1].Time) throw new FormatException($"A curve's times must grow: \"{text}\".");
        }

        for (var i = 0; i < keys.Length; i++)
        {
            if (!float.IsNaN(keys[i].InTangent)) continue;
            // The tangent is the slope between the key's two neighbours. At an end of the curve, it is the slope to the only neighbour.
            CurveKey a = keys[Math.Max(i - 1, 0)], b = keys[Math.Min(i + 1, keys.Length - 1)];
            var slope = b.Time == a.Time ? 0 : (b.Value - a.Value) / (b.Time - a.Time);
            keys[i] = keys[i] with { InTangent = slope, OutTangent = slope };
        }

        return new(keys);
    }
}
