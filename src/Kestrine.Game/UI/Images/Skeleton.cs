using System.Globalization;
using System.Text.Json;

namespace Kestrine.Game.UI.Images;

/// <summary>
/// Pictures on bones, which animations rotate, move and scale. One file describes the skeleton, another the pictures' regions in the
/// texture.
/// </summary>
public sealed class Skeleton
{
    static readonly JsonSerializerOptions options = new() { PropertyNameCaseInsensitive = true, IncludeFields = true };

    /// <summary>
    /// A bone, placed relative to its parent, which must come earlier in the list. Rotations are in degrees, anticlockwise.
    /// </summary>
    public sealed record Bone(
        string Name, string? Parent = null, float X = 0, float Y = 0, float Rotation = 0, float ScaleX = 1, float ScaleY = 1);

    /// <summary>A place for a picture on a bone. Later slots lie on top.</summary>
    public sealed record Slot(string Name, string Bone);

    /// <summary>The picture that a skin shows in a slot: a region of the texture, positioned relative to the bone.</summary>
    public sealed record Picture(string Region, float Width, float Height, float X = 0, float Y = 0, float Rotation = 0);

    /// <summary>
    /// The animation of a bone. Each key is a list of numbers: the time in seconds, and then the values. They are added to the bone's own
    /// values, but scales are multiplied.
    /// </summary>
    public sealed record Moves(float[][]? Rotate = null, float[][]? Move = null, float[][]? Scale = null);

    sealed record Description(
        Bone[] Bones, Slot[] Slots, Dictionary<string, Dictionary<string, Picture>> Skins,
        Dictionary<string, Dictionary<string, Moves?>>? Animations = null);

    public readonly record struct Quad(Vector2 A, Vector2 B, Vector2 C, Vector2 D, Rect UV);

    readonly Description description;
    readonly Dictionary<string, Rect> regions;
    readonly int[] parents;
    readonly int[] slotBones;
    readonly Matrix3x2[] placements;

    /// <exception cref="FormatException">The files are invalid or incomplete.</exception>
    public Skeleton(string json, string atlas, int textureWidth, int textureHeight)
        : this(Read(json), ReadAtlas(atlas, textureWidth, textureHeight)) { }

    Skeleton(Description description, Dictionary<string, Rect> regions)
    {
        this.description = description;
        this.regions = regions;
        placements = new Matrix3x2[description.Bones.Length];
        parents = [.. description.Bones.Select((bone, i) => bone.Parent == null ? -1 : FindBone(bone.Parent, i))];
        slotBones = [.. description.Slots.Select(slot => FindBone(slot.Bone, description.Bones.Length))];
    }

    /// <summary>
    /// Returns a skeleton with the pictures of this one on the bones of <paramref name="rig"/>, matched by name. Pictures without a
    /// matching bone are left out.
    /// </summary>
    public Skeleton Combine(Skeleton rig) => new(rig.description with
    {
        Slots = Array.FindAll(description.Slots, slot => Array.Exists(rig.description.Bones, bone => bone.Name == slot.Bone)),
        Skins = description.Skins,
    }, regions);

    static Description Read(string json)
    {
        Description description;
        try { description = JsonSerializer.Deserialize<Description>(json, options) ?? throw new FormatException("An empty skeleton"); }
        catch (JsonException e) { throw new FormatException("The skeleton can't be read: " + e.Message, e); }
        if (description is not { Bones: not null, Slots: not null, Skins: not null })
            throw new FormatException("The skeleton lacks something");
        return description;
    }

    /// <summary>Reads the texture's regions. Each line has a region's name, and then its left, top, width and height in pixels.</summary>
    static Dictionary<string, Rect> ReadAtlas(string atlas, int width, int height)
    {
        Dictionary<string, Rect> regions = [];
        foreach (var line in atlas.Split('\n', StringSplitOptions.RemoveEmptyEntries | StringSplitOptions.TrimEntries))
        {
            var words = line.Split(' ', StringSplitOptions.RemoveEmptyEntries);
            if (words.Length != 5) throw new FormatException($"No region: {line}");
            var numbers = words[1..].Select(static word => float.Parse(word, CultureInfo.InvariantCulture)).ToArray();
            regions[words[0]] = new(
                numbers[0] / width, 1 - (numbers[1] + numbers[3]) / height, numbers[2] / width, numbers[3] / height);
        }
        return regions;
    }

    int FindBone(string name, int before)
    {
        var index = Array.FindIndex(description.Bones, 0, before, bone => bone.Name == name);
        return index >= 0 ? index : throw new FormatException($"There is no bone {name}");
    }

    public bool HasSkin(string skin) => description.Skins.ContainsKey(skin);
    public bool HasAnimation(string animation) => description.Animations?.ContainsKey(animation) == true;

    /// <summary>
    /// Returns the pictures to draw at a time. The animation repeats after its last key. With an unknown animation, the skeleton doesn't
    /// move.
    /// </summary>
    public IEnumerable<Quad> Draw(string skin, string animation, float time)
    {
        var moves = description.Animations?.GetValueOrDefault(animation);
        var length = moves is { Count: > 0 }
            ? moves.Values.Max(static bone => Math.Max(Math.Max(End(bone?.Rotate), End(bone?.Move)), End(bone?.Scale))) : 0;
        Pose(moves, length > 0 ? time % length : 0);

        if (!description.Skins.TryGetValue(skin, out var pictures)) yield break;
        for (var i = 0; i < description.Slots.Length; i++)
        {
            if (!pictures.TryGetValue(description.Slots[i].Name, out var picture)) continue;
            if (!regions.TryGetValue(picture.Region, out var uv)) continue;

            var placement = Place(picture.X, picture.Y, picture.Rotation, 1, 1) * placements[slotBones[i]];
            Vector2 half = new(picture.Width / 2, picture.Height / 2), other = new(half.X, -half.Y);
            yield return new(
                Vector2.Transform(-half, placement), Vector2.Transform(-other, placement), Vector2.Transform(half, placement),
                Vector2.Transform(other, placement), uv);
        }
    }

    void Pose(Dictionary<string, Moves?>? moves, float time)
    {
        for (var i = 0; i < placements.Length; i++)
        {
            var bone = description.Bones[i];
            var move = moves?.GetValueOrDefault(bone.Name);
            var own = Place(
                bone.X + At(move?.Move, time, 1, 0), bone.Y + At(move?.Move, time, 2, 0), bone.Rotation + At(move?.Rotate, time, 1, 0),
                bone.ScaleX * At(move?.Scale, time, 1, 1), bone.ScaleY * At(move?.Scale, time, 2, 1));
            placements[i] = parents[i] < 0 ? own : own * placements[parents[i]];
        }
    }

    static Matrix3x2 Place(float x, float y, float degrees, float scaleX, float scaleY) =>
        Matrix3x2.CreateScale(scaleX, scaleY) * Matrix3x2.CreateRotation(degrees * (MathF.PI / 180)) * Matrix3x2.CreateTranslation(x, y);

    static float End(float[][]? keys) => keys is [.., [var time, ..]] ? time : 0;

    /// <summary>Interpolates linearly between two keys. The value is constant before the first and after the last.</summary>
    static float At(float[][]? keys, float time, int value, float usual)
    {
        if (keys is not { Length: > 0 }) return usual;
        var next = Array.FindIndex(keys, key => Get(key, 0, 0) > time);
        if (next == 0) return Get(keys[0], value, usual);
        if (next < 0) return Get(keys[^1], value, usual);
        var from = keys[next - 1];
        var to = keys[next];
        var start = Get(from, 0, 0);
        var end = Get(to, 0, 0);
        var first = Get(from, value, usual);
        var last = Get(to, value, usual);
        return first + (last - first) * ((time - start) / (end - start));
    }

    static float Get(float[] key, int index, float usual) => index < key.Length ? key[index] : usual;
}
