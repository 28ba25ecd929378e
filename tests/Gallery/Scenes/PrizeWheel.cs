using Kestrine.Game.Sound;
using Kestrine.Model.LiveOps;
using Kestrine.Play.Touch;
using Kestrine.Screens.PrizeWheel;
using Kestrine.Screens.Rewards;

namespace Gallery.Scenes;

/// <summary>The wheel of the showdown turns by itself, then lands on a banner.</summary>
public sealed class PrizeWheel : GalleryScene
{
    RewardWheel3D wheel = null!;
    bool isSpinning;

    public override float Duration => 9;

    public override void Build()
    {
        PlayerInterface player = new(static container =>
        {
            container.Bind<RewardElementTexts>().Lazy();
            container.Bind<DeviceSettings>().FromInstance(new DeviceSettings());
            container.Bind<KestrineFeatureScaling>();
            container.Bind<AudioInfoSystem>().FromInstance(new AudioInfoSystem());
            container.Bind<AudioInfoDataProvider>().Lazy();
            container.Bind<DeviceProfile>().Lazy();
            container.BindFromFactory<iInputControllerImplementation, InputControllerFactory>();
            container.Bind<InputController>();
        });
        wheel = player.Get<VantorFactory>().InstantiateFromPrefab<RewardWheel3D>(Assets.Load<Template>("screens/prize_wheel/wheel")!.Original)!;
        var showdown = Config.LiveOpsEventConfig.LiveOpsEvents.OfType<LiveOpsLeaderboardEventTemplate>().First();
        wheel.Setup(null, null, showdown.gachaRewards!, null);
    }

    public override void Update(float time)
    {
        if (isSpinning || time < 1) return;
        isSpinning = true;
        wheel.StartRoutine(wheel.SpinToClaim(wheel.RewardsSet!.uniqueTier!.rewards[1], 1, skippable: false));
    }
}

/// <summary>The wheel as a showdown's player finds it, with three tickets. They spend one.</summary>
public class WheelDialog : Events
{
    SongLeaderboardEvent_ClaimRewardsDialog? dialog;
    int done;

    public override float Duration => 4.5f;
    protected virtual string? Language => null;

    public override void Build()
    {
        base.Build();
        if (Language == null) return;
        Lang.Language = Vantor.Text.Font.Language = Language;
        AppContext.Instance.Container.Resolve<LocalisationSystem>()!.DispatchLocalisationChangedEvent();
    }

    public override void Update(float time)
    {
        var menus = SessionContext.Current!.Container.Resolve<Kestrine.Game.Start.ContextHolder>()!.FrontendContext!.Container;
        if (done == 0 && time > 1)
        {
            done++;
            var rules = menus.Resolve<Kestrine.Rules.LiveOps.UserLiveOpsEvents>()!;
            var showdown = rules.ActiveEvents.OfType<Kestrine.Rules.LiveOps.LiveOpsLeaderboardEvent>().First();
            menus.Resolve<ScreenManager>()!.RequestScreen<SongLeaderboardEvent_ClaimRewardsDialog>(loaded =>
            {
                dialog = loaded!;
                dialog.Setup(showdown, forceClaimAll: false, null);
                dialog.Enter();
            });
        }
        if (done == 1 && time > 3)
        {
            done++;
            dialog!.GetAllInChildren<UIButton>().First(button => button.Object.Name == "Spin").OnTapped();
        }
    }
}
