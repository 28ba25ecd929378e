namespace Quillon.UI.Animation.Custom;

/// <summary>Passes the progress to a callback. If the ease overshoots, this can be outside 0 to 1.</summary>
public sealed class LerpFunctionCustomAction : UIAnimCustomActionComponent
{
    Action<float>? action;

    public void Setup(Action<float>? callback) => action = callback;
    public void DoAction(float value) => action?.Invoke(value);

    public override void ResetToCache() => DoAction(0);
    public override void PrepareState() => DoAction(0);
    public override void PerformAction(float easedValue) => DoAction(easedValue);
}
