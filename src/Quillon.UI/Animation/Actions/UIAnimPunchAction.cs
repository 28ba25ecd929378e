namespace Quillon.UI.Animation.Actions;

public sealed class UIAnimPunchAction : UIAnimSwingAction
{
    [Authored] public Vector3 Amount;
    /// <summary>The number of swings per second.</summary>
    [Authored] public int Vibrato = 1;
    /// <summary>How far the target swings to the opposite side, relative to its swing towards <see cref="Amount"/>: from 0 to 1.</summary>
    [Authored] public float Elasticity = 1;
    [Authored] public Ease Ease = Ease.InOutQuad;

    protected override Tween Animate(float duration) =>
        SetStepSettings(Tweens.Punch(() => Value, v => Value = v, Amount, duration, Vibrato, Elasticity), Ease);
}
