using Kestrine.Model.LiveOps;
using Kestrine.Play.Touch;
using Kestrine.Screens.PrizeWheel;
using Kestrine.Screens.Rewards;
using Vantor;

namespace Gallery;

/// <summary>The showdown's prize wheel without its dialog.</summary>
public sealed class WheelFixture
{
    readonly RewardWheelSegment[] segments;

    public WheelFixture()
    {
        PlayerFixture player = new(static container =>
        {
            container.Bind<RewardElementTexts>().Lazy();
            container.Bind<AudioInfoSystem>().FromInstance(new AudioInfoSystem());
            container.Bind<AudioInfoDataProvider>().Lazy();
            container.Bind<DeviceProfile>().Lazy();
            container.BindFromFactory<iInputControllerImplementation, InputControllerFactory>();
            container.Bind<InputController>();
        });
        Wheel = player.Get<VantorFactory>().InstantiateFromPrefab<RewardWheel3D>(
            Assets.Load<Template>("screens/prize_wheel/wheel")!.Original)!;
        Wheel.Setup(null, null, Rewards, null);
        segments = Wheel.GetAllInChildren<RewardWheelSegment>();
    }

    public RewardWheel3D Wheel { get; }
    public static TieredGachaRewardsSet Rewards =>
        Config.LiveOpsEventConfig.LiveOpsEvents.OfType<LiveOpsLeaderboardEventTemplate>().First().gachaRewards!;
    /// <summary>The wheel's rewards, clockwise as seen from above.</summary>
    public IEnumerable<BaseRewardTemplate> Layout => segments.Select(segment => segment.RewardTemplate!);

    /// <summary>
    /// The reward at the pointer, and the pointer's distance from the middle of the reward's field, as a fraction of the field's width.
    /// </summary>
    public (BaseRewardTemplate Reward, float Off) AtPointer
    {
        get
        {
            var nearest = segments.MinBy(GetAngle)!;
            return (nearest.RewardTemplate!, GetAngle(nearest) / Wheel.DegreesPerSegment);
        }
    }

    static float GetAngle(RewardWheelSegment segment) =>
        MathF.Abs(MathF.IEEERemainder(Angles.FromRotation(segment.Object.Rotation).Y, 360));
}
