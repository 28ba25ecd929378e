using System.Globalization;
using System.Text;

namespace Vantor.Animation;

/// <summary>
/// An animation of an object and its descendants: each property follows a curve. Clips are text files under content/clips/:
/// <code>
/// length 1.5                              the last key's time unless given
/// loop
/// Panel/Icon position.y 0,0 0.5,40 1.5,0  object (. is the root), property, curve
/// . alpha 0,0 0.2,1
/// at 0.5 Ring bell                        calls Ring("bell") on the ClipPlayer's object
/// </code>
/// </summary>
public sealed class Clip : Asset
{
    internal readonly record struct Track(string Path, ClipProperty Property, Curve Curve);
    public readonly record struct Event(float Time, string Method, string? Argument);

    static Clip() => Assets.Register<Clip>(static (id, file) => Parse(id, Encoding.UTF8.GetString(file)), "clips", ".clip");

    readonly List<Track> tracks = [];
    readonly List<Event> events = [];
    ClipPose? pose;

    public float Length { get; private set; }
    public bool Loop { get; set; }
    /// <summary>The clip's events in the order of their times.</summary>
    public IReadOnlyList<Event> Events => events;
    internal IReadOnlyList<Track> Tracks => tracks;

    /// <summary>Applies the clip's pose at this time to an object and its descendants.</summary>
    public void Sample(SceneObject root, float time)
    {
        if (pose is null || !ReferenceEquals(pose.Root, root)) pose = new ClipPose(this, root);
        pose.Apply(time);
    }

    public static Clip Parse(string name, string text)
    {
        var clip = new Clip { Name = name };
        float? length = null;
        var number = 0;
        foreach (var line in text.Split('\n'))
        {
            number++;
            var words = line.Split(' ', 3, StringSplitOptions.TrimEntries | StringSplitOptions.RemoveEmptyEntries);
            if (words.Length == 0 || words[0].StartsWith('#')) continue;

            try
            {
                if (words is ["loop"]) clip.Loop = true;
                else if (words is ["length", var seconds]) length = float.Parse(seconds, CultureInfo.InvariantCulture);
                else if (words is ["at", var time, var call])
                    clip.AddEvent(float.Parse(time, CultureInfo.InvariantCulture), call.Split(' ', 2));
                else if (words is [var path, var property, var curve])
                    clip.tracks.Add(new(path, ClipProperty.Find(property), Curve.Parse(curve)));
                else throw new FormatException("A line is \"object property curve\", \"at time method\", \"length seconds\" or \"loop\".");
            }
            catch (FormatException e)
            {
                throw new FormatException($"{name}({number}): {e.Message}", e);
            }
        }

        clip.Length = length ?? clip.tracks.Select(t => t.Curve.Duration).Concat(clip.events.Select(e => e.Time)).DefaultIfEmpty().Max();
        return clip;
    }

    void AddEvent(float time, string[] call)
    {
        events.Add(new(time, call[0], call.Length > 1 ? call[1] : null));
        events.Sort(static (a, b) => a.Time.CompareTo(b.Time));
    }
}

/// <summary>
/// A clip, and the objects of one tree that it animates. The objects are searched for only once, and missing ones are ignored.
/// </summary>
sealed class ClipPose
{
    readonly Clip clip;
    readonly SceneObject?[] targets;

    public ClipPose(Clip clip, SceneObject root)
    {
        this.clip = clip;
        Root = root;
        targets = new SceneObject?[clip.Tracks.Count];
        for (var i = 0; i < targets.Length; i++) targets[i] = clip.Tracks[i].Path == "." ? root : root.Find(clip.Tracks[i].Path);
    }

    public SceneObject Root { get; }

    /// <summary>Sets the objects' values at this time. If the weight is less than 1, they are mixed with the current values.</summary>
    public void Apply(float time, float weight = 1)
    {
        for (var i = 0; i < targets.Length; i++)
        {
            var target = targets[i];
            if (target == null) continue;
            var track = clip.Tracks[i];
            var value = track.Curve.Evaluate(time);
            track.Property.Set(target, weight >= 1 ? value : float.Lerp(track.Property.Get(target), value, weight));
        }
    }
}
