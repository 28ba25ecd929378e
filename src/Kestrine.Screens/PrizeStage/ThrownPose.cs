using System.Collections;
using Vantor.Animation;

namespace Kestrine.Screens.PrizeStage;

/// <summary>Position, size and angle of an object that flies out of a box.</summary>
public readonly record struct ThrownPose(Vector3 Place, float Size, float Angle)
{
    public const float FlightTime = 0.36f;

    public static ThrownPose Of(SceneObject thing) => new(thing.Position, thing.LocalScale.X, thing.LocalAngles.Z);

    public IEnumerator Throw(SceneObject thing, ThrownPose to, Ease ease, PrizeShowControls pace, float duration = FlightTime)
    {
        // The path is a curve that first leads up and to the side.
        var way = to.Place - Place;
        var from = this;
        var over = Place + 0.3f * way + new Vector3(-0.4f * way.X, 0.55f * Math.Abs(way.Y), 0);
        for (var time = 0f; time < 1; time += pace.Delta / duration)
        {
            Show(ease.Evaluate(time));
            yield return null;
        }
        Show(1);

        void Show(float part)
        {
            thing.Position = Vector3.Lerp(Vector3.Lerp(from.Place, over, part), Vector3.Lerp(over, to.Place, part), part);
            thing.LocalScale = new(float.Lerp(from.Size, to.Size, part));
            thing.LocalAngles = new(0, 0, float.Lerp(from.Angle, to.Angle, part));
        }
    }
}
