namespace Kestrine.Game.UI.Animation;

/// <summary>
/// An animation step with actions of any type. The actions are sorted by type, whatever their order in the template. This matters if
/// several actions change the same property: the first one sets its starting value.
/// </summary>
public sealed class FlowMotionStep : AnimSequencerStep
{
    static readonly Type[] order =
    [
        typeof(UIAnimAnimationAction), typeof(UIAnimColorAction), typeof(UIAnimEventAction), typeof(UIAnimFadeAction),
        typeof(UIAnimFillAmountAction), typeof(UIAnimFlyAction), typeof(UIAnimHideAction), typeof(UIAnimMoveRelativeAction),
        typeof(UIAnimMoveToObjectAction), typeof(UIAnimMoveBetweenAction), typeof(UIAnimParticleAction), typeof(UIAnimPunchAction),
        typeof(UIAnimResizeAction), typeof(UIAnimRotateAction), typeof(UIAnimScaleAction), typeof(UIAnimSequencerAction),
        typeof(UIAnimShakeAction), typeof(UIAnimShowAction), typeof(UIAnimCustomAction),
        typeof(UIAnimGradientAction), typeof(UIAnimMaterialPropertyAction), typeof(UIAnimColorableAction), typeof(UIAnimFadeableAction),
        typeof(CurveMoveAction), typeof(UIAnimAudioAction),
    ];

    public void Add(UIAnimAction action) => actions.Add(action);

    public override void Initialise()
    {
        nonSerializedActions.Clear();
        nonSerializedActions.AddRange(actions.Where(action => action.Enabled).OrderBy(action => Array.IndexOf(order, action.GetType())));
        base.Initialise();
    }
}
