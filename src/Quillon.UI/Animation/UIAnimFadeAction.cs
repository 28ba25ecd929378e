using Vantor.Animation;
using Vantor.UI;

namespace Quillon.UI.Animation;

/// <summary>Changes how much of the target is seen: of its group, when it has one, or else of its own graphic.</summary>
public sealed class UIAnimFadeAction : UIAnimMotionAction
{
    public enum FadeModes { Absolute, Relative, Multiply }

    [Authored] public float Alpha;
    [Authored] public FadeModes FadeMode;
    CanvasGroup? _group;
    Graphic? _graphic;
    float _original, _start, _end;

    float Current
    {
        get => _group != null ? _group.Alpha : _graphic != null ? _graphic.Color.A : 0;
        set
        {
            if (_group != null) _group.Alpha = value;
            else if (_graphic != null) _graphic.Color = _graphic.Color.WithAlpha(Math.Clamp(value, 0, 1));
        }
    }

    public override void Cache(ObjectActionMap resetMap)
    {
        if (Step.Target == null) return;
        (_group, _graphic) = (Step.Target.Get<CanvasGroup>(), Step.Target.Get<Graphic>());
        _original = Current;
        Register(resetMap, AlphaTag, () => Current = _original);
        if (Direction == StepDirections.FromCurrent) FadeMode = FadeModes.Absolute;
        var setting = FadeMode switch { FadeModes.Relative => _original + Alpha, FadeModes.Multiply => _original * Alpha, _ => Alpha };
        (_start, _end) = Direction == StepDirections.InFrom ? (setting, _original) : (_original, setting);
    }

    public override void Prepare(ObjectActionMap preparationMap)
    {
        if (Step.Target != null) Register(preparationMap, AlphaTag, () => Current = _start);
    }

    public override void Perform(float time, TweenSequence sequence)
    {
        if (Step.Target != null) Insert(sequence, time, Tweens.To(() => Current, alpha => Current = alpha, _end, Step.Duration), _start);
    }
}
