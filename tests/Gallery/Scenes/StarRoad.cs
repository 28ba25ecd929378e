using Kestrine.Game.Commands;
using Kestrine.Rules.Boxes;
using Kestrine.Rules.Rewards;

namespace Gallery.Scenes;

/// <summary>The star road of a player with this many stars.</summary>
public abstract class StarRoad(int stars) : Home
{
    public override float Duration => 4;

    protected override void Prepare(DiContainer session)
    {
        var currencies = session.Resolve<UserCurrencies>()!;
        currencies.Set(currencies.StarCurrencyDefinition!, stars, null);
        At(2, static () => SceneObject.FindAll<Kestrine.Screens.Journey.StarMilestonesHomescreenTotalizer>().First().HandleSelected());
    }
}

/// <summary>The home screen of a player on the longest way between two venues.</summary>
public sealed class HomeOnLongWay : AmongRivals
{
    protected override double Score => 0;

    protected override void Prepare(DiContainer session)
    {
        base.Prepare(session);
        var currencies = session.Resolve<UserCurrencies>()!;
        currencies.Set(currencies.StarCurrencyDefinition!, 287, null);
        Homecoming.SeeRewards(session, stars: 287);
    }
}

public sealed class StarRoadBegins() : StarRoad(0);
public sealed class StarRoadMiddle() : StarRoad(52);
public sealed class StarRoadEnds() : StarRoad(480);

/// <summary>The player taps the star counter, and learns how to earn stars.</summary>
public sealed class StarsExplained() : StarRoad(52)
{
    protected override void Prepare(DiContainer session)
    {
        base.Prepare(session);
        At(3.2f, static () =>
            SceneObject.FindAll<Kestrine.Screens.Journey.StarMilestonesScreen>()[0].Object.Find("Stars")!.Get<UIButton>()!.OnTapped());
    }
}

/// <summary>A new venue is unlocked on the home screen.</summary>
public sealed class StarRoadNewVenue() : StarRoad(StarsOf("rooftop"))
{
    public override float Duration => 9;

    protected override void Prepare(DiContainer session)
    {
        base.Prepare(session);
        var client = session.Resolve<IMorvicClient>()!;
        foreach (var milestone in session.Resolve<UserStarMilestones>()!.StarMilestones.Where(
            static milestone => milestone.starsRequired > 0 && milestone.starsRequired <= StarsOf("rooftop")))
            client.Execute(new ClaimStarMilestone_MorvicAudit(milestone.Root) { milestone = milestone });
        client.Execute(new MarkTransactionStepSeen_MorvicAudit(Config.GameConfig.Root)
        {
            uids = [.. session.Resolve<UserTransactions>()!.GetAllSteps().Where(step => step is not VenueUnlockedTransactionStep)
                .Select(step => step.Uid)],
        });
    }

    // No tap is needed, since the home screen shows the new venue by itself.
    public override void Update(float time) { }
}
