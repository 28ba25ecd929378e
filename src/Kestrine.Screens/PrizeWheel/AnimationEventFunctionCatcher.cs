namespace Kestrine.Screens.PrizeWheel;

/// <summary>Receives the events of animation clips. Events without a text have no effect: they only mark a moment in the clip.</summary>
public sealed class AnimationEventFunctionCatcher : Component
{
    public Action<string>? Callback { get; set; }

    public void OnAnimationFunction() { }
    public void OnAnimationFunctionWithStr(string value) => Callback?.Invoke(value);
}
