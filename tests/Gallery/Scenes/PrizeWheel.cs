using Kestrine.Game.Start;
using Kestrine.Rules.LiveOps;
using Kestrine.Screens.PrizeWheel;
using Kestrine.Screens.Rewards;

namespace Gallery.Scenes;

/// <summary>The showdown's prize wheel, which first turns by itself, and then lands on a banner.</summary>
public sealed class PrizeWheel : GalleryScene
{
    public override float Duration => 9;

    public override void Build()
    {
        var wheel = new WheelFixture().Wheel;
        At(1, () => wheel.StartRoutine(wheel.SpinToClaim(wheel.RewardsSet!.uniqueTier!.rewards[1], 1, skippable: false)));
    }
}

/// <summary>
/// The prize wheel of a showdown. The player spends their ticket, and then looks at the other prizes and at the price of tickets.
/// </summary>
public class WheelDialog : Events
{
    SongLeaderboardEvent_ClaimRewardsDialog? dialog;
    int done;

    public override float Duration => 19;

    public override void Update(float time)
    {
        // Each step is repeated until its button appears, since some spins take longer.
        (float Time, Func<bool> TryDo)[] steps =
        [
            (1, Open), (3, () => Press("Spin")), (11, () => Press("Continue")), (12.5f, () => Press("Rewards")), (14, () => Press("Cross")),
            (15.5f, () => Press("Spin")),
        ];
        if (done < steps.Length && time > steps[done].Time && steps[done].TryDo()) done++;
    }

    static DiContainer Menus => SessionContext.Current!.Container.Resolve<ContextHolder>()!.FrontendContext!.Container;
    internal static LiveOpsLeaderboardEvent Showdown =>
        Menus.Resolve<UserLiveOpsEvents>()!.ActiveEvents.OfType<LiveOpsLeaderboardEvent>().First();

    bool Open()
    {
        Menus.Resolve<ScreenManager>()!.RequestScreen<SongLeaderboardEvent_ClaimRewardsDialog>(loaded =>
        {
            dialog = loaded!;
            dialog.Setup(Showdown, forceClaimAll: false, null);
            dialog.Enter();
        });
        return true;
    }

    /// <summary>Presses a button of the topmost dialog. Returns false if the dialog has no such button.</summary>
    static bool Press(string name)
    {
        var top = SceneObject.FindAll<UIDialog>().Where(
            dialog => dialog.IsActiveAndEnabled && dialog.State == ScreenState.Active).MaxBy(dialog => dialog.Object.SiblingIndex);
        var button = top ? top.GetAllInChildren<UIButton>().FirstOrDefault(button => button.Object.Name == name) : null;
        if (!button) return false;
        button.OnTapped();
        return true;
    }
}

/// <summary>All dialogs of the showdown's prize wheel.</summary>
public sealed class WheelDialogs : EventDialogs
{
    protected override Action[] Dialogs { get; } =
    [
        static () =>
            Show<SongLeaderboardEvent_ClaimRewardsDialog>(static dialog => dialog.Setup(WheelDialog.Showdown, forceClaimAll: false, null)),
        static () => Show<SongLeaderboardEvent_RewardsDialog>(static dialog => dialog.Setup(WheelDialog.Showdown)),
        static () =>
            Show<SongLeaderboardEvent_RewardInfoDialog>(static dialog => dialog.Setup(WheelDialog.Showdown, Prizes.uniqueTier!.rewards[0])),
        static () =>
            Show<SongLeaderboardEvent_RewardInfoDialog>(
                static dialog => dialog.Setup(WheelDialog.Showdown, Prizes.repeatableTiers[^1].rewards[0])),
        static () => Show<SongLeaderboardEvent_BuyGachaTicketsDialog>(static dialog => dialog.Setup(WheelDialog.Showdown, static _ => { })),
        static () =>
            Show<ReplacementRewardDialog>(
                static dialog => dialog.Setup(Prizes.uniqueTier!.rewards[0], Prizes.repeatableTiers[0].rewards[0])),
        static () =>
            Show<ReplacementRewardDialog>(
                static dialog => dialog.Setup(Prizes.repeatableTiers[^1].rewards[0], Prizes.repeatableTiers[0].rewards[0])),
    ];

    static TieredGachaRewardsSet Prizes => WheelDialog.Showdown.Template.gachaRewards!;
}
