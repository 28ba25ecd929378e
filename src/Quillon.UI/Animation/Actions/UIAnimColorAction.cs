/*
 * Animates the target's colour, with the base class choosing the range and the order of calls. Its
 * Cache runs Find first, which sets the helper that Value and Animate then rely on; a target
 * without a colour is left alone.
 */
namespace Quillon.UI.Animation.Actions;

public class UIAnimColorAction : UIAnimPropertyAction<Color>
{
    [Authored] public Color Color = Color.White;
    MaterialHelper helper = null!;

    protected virtual MaterialHelper CreateHelper(SceneObject target) => PropertyHelperFactory.Create(target);

    protected sealed override string Tag => ColorTag;
    protected sealed override Color Value { get => helper.Color; set => helper.Color = value; }

    protected sealed override bool Find(SceneObject target)
    {
        helper = CreateHelper(target);
        return helper.HasColor;
    }

    protected sealed override Color GetSetting(Color original) => Color;
    protected sealed override ValueTween<Color>? Animate(Color end, float duration) => helper.DOColor(end, duration);

    public override bool ValidateAction(List<ValidationResult> results)
    {
        if (!base.ValidateAction(results)) return false;
        // Makes its own helper, as the field is set only once Find has run.
        WarnOfColorlessTarget(CreateHelper(Step.Target!), results);
        return true;
    }
}
