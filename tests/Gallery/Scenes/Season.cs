using Kestrine.Game.Commands;
using Kestrine.Model.Commands;
using Kestrine.Rules.Boxes;
using Kestrine.Rules.Rewards;
using Kestrine.Rules.Seasons;
using Kestrine.Rules.Songs;
using Kestrine.Screens.Season;

namespace Gallery.Scenes;

/// <summary>The season after some evenings: levels are reached, and their rewards wait.</summary>
public class Season : Homecoming
{
    readonly Queue<Action> taps = [];

    public override float Duration => 10;
    protected virtual int Points => 700;

    protected override void Prepare(DiContainer session)
    {
        var (client, currencies, seasonCmds) = (session.Resolve<IMorvicClient>()!, session.Resolve<UserCurrencies>()!, session.Resolve<Season_SeasonCmds>()!);
        var root = Config.GameConfig.Root;
        // The season waits for these.
        currencies.Set(currencies.StarCurrencyDefinition!, 12, null);
        while (session.Resolve<StarMilestonesSystem>()!.GetFirstClaimableMilestone(12) is { } milestone)
            client.Execute(new ClaimStarMilestone_MorvicAudit(milestone.Root) { milestone = milestone });
        client.Execute(new Season_UpdateSeason_MorvicAudit(root));
        seasonCmds.RewardPoints(Points, null!);
        client.Execute(new MarkTransactionStepSeen_MorvicAudit(root) { uids = [.. session.Resolve<UserTransactions>()!.GetAllSteps().Select(step => step.Uid)] });

        taps.Enqueue(() => SceneObject.FindAll<SeasonHomeScreenElement>().First().Object.GetInChildren<UIButton>()!.OnTapped());
        taps.Enqueue(() => SceneObject.FindAll<Season_LevelRewardElement>().Last(reward => reward.Status == UserSeasons.LevelStatus.CanClaim && reward.LevelRewardPointer.GetReward() is CurrencyRewardTemplate)
            .Get<UIButton>()!.OnTapped());
    }

    public override void Update(float time)
    {
        if (time > (taps.Count == 2 ? 2 : 8) && taps.TryDequeue(out var tap)) tap();
    }
}

/// <summary>A season that is over, and after it the dialog that sells a level of the new one.</summary>
public sealed class SeasonEnds : Season
{
    protected override int Points => 330;

    protected override void Prepare(DiContainer session)
    {
        base.Prepare(session);
        var seasons = session.Resolve<UserSeasons>()!;
        seasons.Data.season = seasons.Seasons.First(season => season != seasons.ActiveSeason);
    }

    public override void Update(float time)
    {
        if (time < 6) return;
        foreach (var dialog in SceneObject.FindAll<SeasonEndedDialog>().Where(dialog => dialog.CanClose())) dialog.OnBackButton();
    }
}

/// <summary>The price of the next level, in German.</summary>
public sealed class SeasonLevelSold : Season
{
    bool asked;

    protected override int Points => 10;

    protected override void Prepare(DiContainer session)
    {
        Lang.Language = Vantor.Text.Font.Language = "de";
        base.Prepare(session);
    }

    public override void Update(float time)
    {
        if (time < 6) base.Update(time);
        else if (!asked)
        {
            asked = true;
            SceneObject.FindAll<SeasonDialog>().First().OnSkipLevelClicked();
        }
    }
}
