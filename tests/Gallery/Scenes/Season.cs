using Kestrine.Game.Commands;
using Kestrine.Rules.Boxes;
using Kestrine.Rules.Player;
using Kestrine.Rules.Rewards;
using Kestrine.Rules.Seasons;
using Kestrine.Rules.Songs;
using Kestrine.Screens.Season;

namespace Gallery.Scenes;

/// <summary>The season of a player who has reached some levels, and hasn't taken their rewards yet.</summary>
public class Season : Homecoming
{
    /// <summary>The scene's steps, each with its time. A step that returns false is retried in the next frame.</summary>
    protected readonly Queue<(float Time, Func<bool> TryDo)> Steps = [];

    public override float Duration => 10;
    protected virtual int Points => 700;

    protected override void Prepare(DiContainer session)
    {
        var (client, currencies, seasonCmds) =
            (session.Resolve<IMorvicClient>()!, session.Resolve<UserCurrencies>()!, session.Resolve<Season_SeasonCmds>()!);
        var root = Config.GameConfig.Root;
        // Marks the league's announcement as seen. The home screen would show it before the season.
        session.Resolve<UserFtueFlags>()!.SetFlag(Array.Find(Config.GameConfig.FtueFlags, static flag => flag.idLabel == "league-open"));
        // The season is only open to players with enough stars.
        currencies.Set(currencies.StarCurrencyDefinition!, 12, null);
        while (session.Resolve<StarMilestonesSystem>()!.GetFirstClaimableMilestone(12) is { } milestone)
            client.Execute(new ClaimStarMilestone_MorvicAudit(milestone.Root) { milestone = milestone });
        client.Execute(new Season_UpdateSeason_MorvicAudit(root));
        seasonCmds.RewardPoints(Points, null!);
        client.Execute(new MarkTransactionStepSeen_MorvicAudit(
            root) { uids = [.. session.Resolve<UserTransactions>()!.GetAllSteps().Select(step => step.Uid)] });

        Steps.Enqueue((2, TryOpen));
        PlanVisit();
    }

    /// <summary>Adds the steps that follow after the season has opened.</summary>
    protected virtual void PlanVisit() => Steps.Enqueue((8, static () =>
    {
        SceneObject.FindAll<Season_LevelRewardElement>().Last(static reward => reward.Status == UserSeasons.LevelStatus.CanClaim
            && reward.LevelRewardPointer.GetReward() is CurrencyRewardTemplate)
            .Get<UIButton>()!.OnTapped();
        return true;
    }));

    /// <summary>
    /// Taps the season's button on the home screen. Returns whether the season is open; the home screen may have to show something else
    /// first.
    /// </summary>
    static bool TryOpen()
    {
        if (SceneObject.FindAll<SeasonDialog>().Any(static dialog => dialog.State == ScreenState.Active)) return true;
        SceneObject.FindAll<SeasonHomeScreenElement>().First().Object.GetInChildren<UIButton>()!.OnTapped();
        return false;
    }

    public override void Update(float time)
    {
        if (Steps.Count > 0 && time > Steps.Peek().Time && Steps.Peek().TryDo()) Steps.Dequeue();
    }
}

/// <summary>The end of a season: the player gets the rewards that they haven't taken yet.</summary>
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

/// <summary>The dialog that sells the season's next level, in German.</summary>
public sealed class SeasonLevelSold : Season
{
    protected override int Points => 10;

    protected override void Prepare(DiContainer session)
    {
        Lang.Language = Vantor.Text.Font.Language = "de";
        base.Prepare(session);
    }

    protected override void PlanVisit() => Steps.Enqueue((6, static () =>
    {
        SceneObject.FindAll<SeasonDialog>().First().OnSkipLevelClicked();
        return true;
    }));
}

/// <summary>The season's songs, the explanation of a locked reward, and the season pass, which the player buys.</summary>
public sealed class SeasonPass : Season
{
    public override float Duration => 17;

    protected override void Prepare(DiContainer session)
    {
        base.Prepare(session);
        var currencies = session.Resolve<UserCurrencies>()!;
        currencies.Set(Config.GameConfig.CommonCurrencies.HardCurrency!, 450, null);
        session.Resolve<UserBeatmaps>()!.SubCmd_UnlockSong(
            session.Resolve<UserSeasons>()!.ActiveSeason!.beatmaps[0], BeatmapRewardSource.VinylRecordBox, null, null);
    }

    protected override void PlanVisit()
    {
        Steps.Enqueue((7, () => Tap("Songs")));
        Steps.Enqueue((7.7f, ScrollDown<SeasonBoxDetailsDialog>));
        Steps.Enqueue((8.7f, () =>
        {
            var dialog = SceneObject.FindAll<SeasonBoxDetailsDialog>().FirstOrDefault(dialog => dialog.CanClose());
            if (dialog) dialog.Close();
            return dialog;
        }));
        Steps.Enqueue((9.5f, () =>
        {
            SceneObject.FindAll<Season_LevelRewardElement>().First(reward => reward.Status == UserSeasons.LevelStatus.NotReached
                && reward.LevelRewardPointer.GetReward() is GachaBoxRewardTemplate).Get<UIButton>()!.OnTapped();
            return true;
        }));
        Steps.Enqueue((11, () => Tap("Pass")));
        Steps.Enqueue((12, ScrollDown<SeasonPurchasePremiumPassDialog>));
        Steps.Enqueue((13, () => Tap("Buy")));
    }

    static bool ScrollDown<T>() where T : UIDialog
    {
        var dialog = SceneObject.FindAll<T>().FirstOrDefault();
        if (dialog) dialog.Object.GetInChildren<ScrollView>()!.NormalizedPosition = Vector2.Zero;
        return dialog;
    }

    static bool Tap(string name)
    {
        var button = SceneObject.FindAll<UIButton>().FirstOrDefault(button => button.Name == name);
        if (button) button.OnTapped();
        return button;
    }

    public override void Update(float time)
    {
        foreach (var dialog in SceneObject.FindAll<Kestrine.Screens.Shop.ShopItemDetailsDialog>().Where(dialog => dialog.CanClose()))
            dialog.Close();
        base.Update(time);
    }
}

/// <summary>The season of a player with the season pass, who has reached all levels and some of the bonus levels.</summary>
public sealed class SeasonBonus : Season
{
    protected override int Points => 12_000;

    protected override void Prepare(DiContainer session)
    {
        base.Prepare(session);
        session.Resolve<UserSeasons>()!.Data.premiumPassActive = true;
    }
}
