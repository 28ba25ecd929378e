namespace Quillon.UI.Animation;

/// <summary>
/// Stores one callback for each property of each object: the one of the earliest step that changes the property, in whatever order the
/// steps are added.
/// </summary>
public sealed class ObjectActionMap
{
    public readonly record struct TagSettings(float Time, Action Action);

    public Dictionary<object, Dictionary<string, TagSettings>> Tags { get; } = new(ReferenceEqualityComparer.Instance);
    public List<Action> Actions { get; } = [];
    /// <summary>A copy of the actions, cached until they change, since starting an animation must not allocate memory.</summary>
    Action[]? snapshot;

    public void SetTagAction(object target, string tag, float currentTime, Action callback)
    {
        snapshot = null;
        if (!Tags.TryGetValue(target, out var tags)) Tags[target] = tags = [];
        if (tags.TryGetValue(tag, out var known))
        {
            if (known.Time <= currentTime) return;
            Actions.Remove(known.Action);
        }
        tags[tag] = new(currentTime, callback);
        Actions.Add(callback);
    }

    /// <summary>Whether a step that starts before <paramref name="currentTime"/> has set a callback for the property.</summary>
    public bool HasTag(object target, string tag, float currentTime) =>
        Tags.TryGetValue(target, out var tags) && tags.TryGetValue(tag, out var known) && known.Time < currentTime;

    public void InvokeActions()
    {
        // Uses a copy: an action may start another animation of the same sequencer.
        foreach (var action in snapshot ??= [.. Actions]) action();
    }

    public void PrependActions(TweenSequence sequence)
    {
        snapshot = [.. Actions];
        sequence.PrependCallback(() => InvokePrepend(sequence));
    }

    /// <summary>
    /// Invokes the actions only in the first loop, since each later loop continues from the state in which the previous one ended.
    /// </summary>
    public void InvokePrepend(TweenSequence sequence)
    {
        if (sequence.CompletedLoops == 0) InvokeActions();
    }

    public void Clear()
    {
        snapshot = null;
        Actions.Clear();
        Tags.Clear();
    }
}
