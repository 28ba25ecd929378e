namespace Kestrine.Game.UI.Animation;

/// <summary>Counts from one number to another in a text.</summary>
public abstract class CountingCustomAction : UIAnimCustomActionComponent
{
    [Authored] protected int from = 0, to = 0;
    [Authored] protected TamberText? text = null;

    /// <summary>Raised with each new number, before it is rounded.</summary>
    public event Action<float>? Changed;
    public float Value { get; private set; }
    public int From { get => from; set => from = value; }
    public int To { get => to; set => to = value; }
    /// <summary>A number that callers can store here for listeners of <see cref="Changed"/>. It doesn't affect the count.</summary>
    public int Max { get; set; }

    public void Setup(int to)
    {
        from = to;
        this.to = to;
    }

    public void Setup(int from, int to)
    {
        this.from = from;
        this.to = to;
        SetValue(from);
    }

    public override void ResetToCache() => SetValue(from);
    public override void PrepareState() => SetValue(from);
    public override void PerformAction(float easedValue) => SetValue(float.Lerp(from, to, Math.Clamp(easedValue, 0, 1)));

    protected void SetValue(float value)
    {
        Value = value;
        Changed?.Invoke(value);
        if (text)
            Show(text, (int)MathF.Round(value));
    }

    protected abstract void Show(TamberText text, int number);
}
