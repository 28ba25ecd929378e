namespace Kestrine.Screens.PrizeWheel;

/// <summary>Answers the events of clips, which only mark moments in them.</summary>
public sealed class AnimationEventFunctionCatcher : Component
{
    public Action<string>? Callback { get; set; }

    public void OnAnimationFunction() { }
    public void OnAnimationFunctionWithStr(string value) => Callback?.Invoke(value);
}
