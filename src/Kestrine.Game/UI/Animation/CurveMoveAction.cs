using Vantor.Animation;

namespace Kestrine.Game.UI.Animation;

/// <summary>Moves the step's target along a curved path between two markers.</summary>
public sealed class CurveMoveAction : UIAnimMotionAction
{
    [Authored] SceneObject? from = null, to = null;
    [Authored] Curve curve = Curve.Linear(0, 0, 1, 1);
    [Authored] Curve curve2 = Curve.Linear(0, 0, 1, 1);
    /// <summary>Whether each run takes a random path between <see cref="curve"/> and <see cref="curve2"/>.</summary>
    [Authored] bool randomBetween = false;

    Vector3 way, originalPosition, startPosition, endPosition;
    float progress, blend;
    bool isCached;

    public SceneObject? From { get => from; set => from = value; }
    public SceneObject? To { get => to; set => to = value; }

    public override void Cache(ObjectActionMap resetMap)
    {
        isCached = from && to && Step.Target;
        if (!isCached) return;
        way = to!.Position - from!.Position;
        blend = randomBetween ? Random.Shared.NextSingle() : 0;
        originalPosition = Step.Target!.Position;
        (startPosition, endPosition) = Direction switch
        {
            StepDirections.InFrom => (from.Position, to.Position),
            StepDirections.OutTo => (to.Position, from.Position),
            _ => (originalPosition, to.Position),
        };
        Register(resetMap, LocalPositionTag, () => Place(originalPosition));
    }

    public override void Prepare(ObjectActionMap preparationMap)
    {
        if (isCached && Step.Target)
            Register(preparationMap, LocalPositionTag, () => Place(startPosition));
    }

    public override void Perform(float time, TweenSequence sequence)
    {
        if (!isCached) return;
        var tween = Tweens.To(() => progress, Show, 1, Step.Duration);
        tween.StartValue = 0;
        sequence.Insert(time, SetStepSettings(tween, Ease));
    }

    void Show(float value)
    {
        progress = value;
        var height = BulgingPath.GetHeight(value, curve, curve2, blend);
        Place(startPosition + (endPosition - startPosition) * value + BulgingPath.GetOffset(way, height));
    }

    void Place(Vector3 position)
    {
        if (Step.Target)
            Step.Target.Position = position;
    }
}
