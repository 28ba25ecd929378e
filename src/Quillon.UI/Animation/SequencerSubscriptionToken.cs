namespace Quillon.UI.Animation;

/// <summary>Ends a subscription to tagged events: by hand, or with the object that it is registered for.</summary>
public readonly record struct SequencerSubscriptionToken(string? eventTag, Action<AnimSequencer.EventData>? eventAction)
{
    static readonly Dictionary<object, List<SequencerSubscriptionToken>> EventTokens = new(ReferenceEqualityComparer.Instance);

    static SequencerSubscriptionToken() => Engine.Resetting += EventTokens.Clear;

    public void Unsubscribe() => AnimSequencer.Unsubscribe(eventTag, eventAction);

    public void Register(object reference)
    {
        if (!EventTokens.TryGetValue(reference, out var tokens))
        {
            EventTokens[reference] = tokens = [];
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
