namespace Quillon.UI.Animation.Actions;

public sealed class UIAnimPunchAction : UIAnimSwingAction
{
    [Authored] public Vector3 Amount;
    /// <summary>Swings per second.</summary>
    [Authored] public int Vibrato = 1;
    /// <summary>How far it swings to the other side, 0 to 1.</summary>
    [Authored] public float Elasticity = 1;
    [Authored] public Ease Ease = Ease.InOutQuad;

    protected override Tween Animate(float duration) =>
        SetStepSettings(Tweens.Punch(() => Value, v => Value = v, Amount, duration, Vibrato, Elasticity), Ease);
}
