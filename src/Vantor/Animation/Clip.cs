namespace Vantor.Animation;

/// <summary>Named properties of objects in a tree, each following a curve.</summary>
public sealed class Clip : Asset
{
    public float Length => throw null!;
    public bool Loop { get; set; }
    /// <summary>Puts the tree below this object into the pose of that time.</summary>
    public void Sample(SceneObject root, float time) => throw null!;
}

/// <summary>Plays clips on its object: one current, others fading out.</summary>
public sealed class ClipPlayer : Component
{
    [Authored] public Clip[] Clips = [];
    [Authored] public bool PlayOnStart;
    public bool IsPlaying => throw null!;
    public Clip? Current => throw null!;
    public float ClipTime { get => throw null!; set => throw null!; }
    public float Speed { get => throw null!; set => throw null!; }
    public bool Play(string? clip = null, float fade = 0) => throw null!;
    public void Stop() => throw null!;
}
