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

/// <summary>The season's songs, what a locked reward is, and the pass: looked at, then bought.</summary>
public sealed class SeasonPass : Season
{
    /// <summary>What hasn't come yet is tapped a little later.</summary>
    readonly Queue<(float Time, Func<bool> TryDo)> steps = [];

    public override float Duration => 17;

    protected override void Prepare(DiContainer session)
    {
        base.Prepare(session);
        var currencies = session.Resolve<UserCurrencies>()!;
        currencies.Set(Config.GameConfig.CommonCurrencies.HardCurrency!, 450, null);
        steps.Enqueue((7, () => Tap("Songs")));
        steps.Enqueue((8.5f, () =>
        {
            var dialog = SceneObject.FindAll<SeasonBoxDetailsDialog>().FirstOrDefault(dialog => dialog.CanClose());
            if (dialog) dialog.Close();
            return dialog;
        }));
        steps.Enqueue((9.5f, () =>
        {
            SceneObject.FindAll<Season_LevelRewardElement>().First(reward => reward.Status == UserSeasons.LevelStatus.NotReached && reward.LevelRewardPointer.GetReward() is GachaBoxRewardTemplate).Get<UIButton>()!.OnTapped();
            return true;
        }));
        steps.Enqueue((11, () => Tap("Pass")));
        steps.Enqueue((13, () => Tap("Buy")));
    }

    static bool Tap(string name)
    {
        var button = SceneObject.FindAll<UIButton>().FirstOrDefault(button => button.Name == name);
        if (button) button.OnTapped();
        return button;
    }

    public override void Update(float time)
    {
        foreach (var dialog in SceneObject.FindAll<Kestrine.Screens.Shop.ShopItemDetailsDialog>().Where(dialog => dialog.CanClose())) dialog.Close();
        if (time < 6) base.Update(time);
        if (steps.Count > 0 && time > steps.Peek().Time && steps.Peek().TryDo()) steps.Dequeue();
    }
}

/// <summary>All levels reached, and some of the bonus levels.</summary>
public sealed class SeasonBonus : Season
{
    protected override int Points => 12_000;
}
