using Kestrine.Screens.PrizeWheel;

namespace Gallery.Scenes;

/// <summary>The wheel of the showdown turns by itself, then lands on a banner.</summary>
public sealed class PrizeWheel : GalleryScene
{
    RewardWheel3D wheel = null!;
    bool isSpinning;

    public override float Duration => 9;

    public override void Build() => wheel = new WheelInterface().Wheel;

    public override void Update(float time)
    {
        if (isSpinning || time < 1) return;
        isSpinning = true;
        wheel.StartRoutine(wheel.SpinToClaim(wheel.RewardsSet!.uniqueTier!.rewards[1], 1, skippable: false));
    }
}

/// <summary>The wheel as a showdown's player finds it, with a ticket, which they spend. Then they look at the other prizes, and at what tickets cost.</summary>
public class WheelDialog : Events
{
    SongLeaderboardEvent_ClaimRewardsDialog? dialog;
    int done;

    public override float Duration => 19;

    public override void Update(float time)
    {
        // Some spins take longer.
        (float Time, Func<bool> TryDo)[] steps =
        [
            (1, Open), (3, () => Press("Spin")), (11, () => Press("Continue")), (12.5f, () => Press("Rewards")), (14, () => Press("Cross")),
            (15.5f, () => Press("Spin")),
        ];
        if (done < steps.Length && time > steps[done].Time && steps[done].TryDo()) done++;
    }

    bool Open()
    {
        var menus = SessionContext.Current!.Container.Resolve<Kestrine.Game.Start.ContextHolder>()!.FrontendContext!.Container;
        var showdown = menus.Resolve<Kestrine.Rules.LiveOps.UserLiveOpsEvents>()!.ActiveEvents.OfType<Kestrine.Rules.LiveOps.LiveOpsLeaderboardEvent>().First();
        menus.Resolve<ScreenManager>()!.RequestScreen<SongLeaderboardEvent_ClaimRewardsDialog>(loaded =>
        {
            dialog = loaded!;
            dialog.Setup(showdown, forceClaimAll: false, null);
            dialog.Enter();
        });
        return true;
    }

    /// <summary>Of the dialog on top.</summary>
    static bool Press(string name)
    {
        var top = SceneObject.FindAll<UIDialog>().Where(dialog => dialog.IsActiveAndEnabled && dialog.State == ScreenState.Active).MaxBy(dialog => dialog.Object.SiblingIndex);
        var button = top ? top.GetAllInChildren<UIButton>().FirstOrDefault(button => button.Object.Name == name) : null;
        if (!button) return false;
        button.OnTapped();
        return true;
    }
}
