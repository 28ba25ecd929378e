using Kestrine.Rules.Rewards;
using Kestrine.Screens.Journey;

namespace Gallery.Scenes;

/// <summary>The star road with no star, in the middle and at its end.</summary>
public abstract class StarRoad(int stars) : Home
{
    bool isOpen;

    public override float Duration => 4;

    protected override void Prepare(DiContainer session)
    {
        var currencies = session.Resolve<UserCurrencies>()!;
        currencies.Set(currencies.StarCurrencyDefinition!, stars, null);
    }

    public override void Update(float time)
    {
        if (isOpen || time < 2) return;
        isOpen = true;
        SceneObject.FindAll<Kestrine.Screens.Home.StarMilestonesHomescreenTotalizer>().First().HandleSelected();
    }
}

public sealed class StarRoadBegins() : StarRoad(0);
public sealed class StarRoadMiddle() : StarRoad(52);
public sealed class StarRoadEnds() : StarRoad(400);
