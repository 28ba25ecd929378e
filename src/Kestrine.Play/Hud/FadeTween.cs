using Vantor.Animation;

namespace Kestrine.Play.Hud;

/// <summary>Fades something in or out. If the direction changes during a fade, it continues from the current opacity.</summary>
public sealed class FadeTween : ITimeBasedTweenerChangeListener
{
    readonly TimeBasedTweener tweener;
    readonly Action<float> show;

    /// <param name="show">Called with each new alpha, to apply it.</param>
    public FadeTween(Action<float> show, bool visible)
    {
        tweener = new(this);
        this.show = show;
        Jump(visible);
    }

    public bool Visible { get; private set; }
    public float Alpha { get; private set; }

    public void Jump(bool visible)
    {
        tweener.Reset();
        Visible = visible;
        show(Alpha = visible ? 1 : 0);
    }

    public void Fade(bool visible, float duration)
    {
        if (Visible == visible) return;
        Visible = visible;
        tweener.TweenForSystemTime(Alpha, visible ? 1 : 0, duration, Ease.OutQuad);
    }

    public void Tick() => tweener.Tick(0);

    void ITimeBasedTweenerChangeListener.TimeBasedTweenerChanged(TimeBasedTweener tweener, float progress, float value) =>
        show(Alpha = value);
    void ITimeBasedTweenerChangeListener.TimeBasedTweenerComplete(TimeBasedTweener tweener) { }
}

/// <summary>Enlarges an object at once, and then shrinks it back to its normal size.</summary>
public sealed class PulseTween : ITimeBasedTweenerChangeListener
{
    readonly TimeBasedTweener tweener;
    readonly float from;
    SceneObject? target;

    public PulseTween(float from)
    {
        tweener = new(this);
        this.from = from;
    }

    public void Play(SceneObject? target, float duration)
    {
        this.target = target;
        tweener.TweenForSystemTime(from, 1, duration, Ease.OutQuad);
    }

    public void Tick() => tweener.Tick(0);

    void ITimeBasedTweenerChangeListener.TimeBasedTweenerChanged(TimeBasedTweener tweener, float progress, float value)
    {
        if (target) target.LocalScale = new(value, value, 1);
    }

    void ITimeBasedTweenerChangeListener.TimeBasedTweenerComplete(TimeBasedTweener tweener) { }
}
