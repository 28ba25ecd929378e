namespace Quillon.UI.Animation;

/// <summary>
/// A subscription to the events of a tag. It can be ended through this token, and ends when the object for which it was registered is
/// destroyed.
/// </summary>
public readonly record struct SequencerSubscriptionToken(string? eventTag, Action<AnimSequencer.EventData>? eventAction)
{
    static readonly Dictionary<object, List<SequencerSubscriptionToken>> EventTokens = new(ReferenceEqualityComparer.Instance);

    static SequencerSubscriptionToken() => Engine.Resetting += EventTokens.Clear;

    public void Unsubscribe() => AnimSequencer.Unsubscribe(eventTag, eventAction);

    public void Register(object reference)
    {
        if (!EventTokens.TryGetValue(reference, out var tokens))
        {
            tokens = [];
            EventTokens[reference] = tokens;
            if (reference is SceneObject o) o.Destroyed += Unregister;
        }
        tokens.Add(this);
    }

    public static void Unregister(object reference)
    {
        if (!EventTokens.Remove(reference, out var tokens)) return;
        foreach (var token in tokens) token.Unsubscribe();
    }
}
