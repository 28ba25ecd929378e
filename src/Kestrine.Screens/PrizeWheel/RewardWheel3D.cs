using Kestrine.Game.Sound;
using Kestrine.Screens.PrizeStage;

namespace Kestrine.Screens.PrizeWheel;

/// <summary>
/// A wheel with rewards on its segments. It turns slowly by itself or is turned by hand, and reports taps on a reward. It doesn't decide
/// what the player wins, but lands on a given reward.
/// </summary>
public sealed partial class RewardWheel3D : Component
{
    sealed class RewardSegmentData
    {
        public required BaseRewardTemplate Reward;
        public required float Degree;
        public required RewardWheelSegment Segment;
    }

    [Inject] readonly VantorFactory vantorFactory = null!;
    [Inject] readonly IMorvicPlayerData playerData = null!;
    [Inject] readonly InteractionLocker interactionLocker = null!;
    [Inject] readonly DeviceProfile device = null!;
    [Inject] readonly EventBus eventBus = null!;
    [Inject] readonly GameConfig gameConfig = null!;
    [Inject] readonly InputController inputController = null!;

    [Authored] Image3DRender? image3DRender = null;
    /// <summary>The first template is for rewards that can be won only once. The following ones are for the tiers that repeat.</summary>
    [Authored] RewardWheelSegment[] tieredSegmentPrefabs = [];
    [Authored] int numSegments = 32;
    [Authored] SceneObject? rotationRoot = null;

    /// <summary>The speed at which the wheel turns by itself, in degrees per second.</summary>
    [Authored] float idealRotation = -0.1f;
    /// <summary>How quickly a faster or a slower wheel returns to <see cref="idealRotation"/>. A higher value is quicker.</summary>
    [Authored] float rotationSlowDownSpeed = 1, rotationSpeedUpSpeed = 0.5f;

    /// <summary>Segments are drawn only if they face this direction. If it is zero, all of them are drawn.</summary>
    [Authored] Vector3 renderFilterForward;
    [Authored] float renderFilterDot = 0;

    TieredGachaDataTO? gachaDataTO;
    RewardSegmentData[]? segments;
    int randomSetupSeed;
    float rotationSpd;

    /// <summary>Called when the player taps a reward.</summary>
    public Action<BaseRewardTemplate>? RewardClicked { get; set; }
    public TieredGachaRewardsSet? RewardsSet { get; private set; }
    public int NumSegments => numSegments;
    public float DegreesPerSegment => 360f / numSegments;
    /// <summary>The wheel's rotation in degrees, from 0 to 360.</summary>
    public float Rotation => rotationRoot ? GetYaw(rotationRoot) : 0;

    protected override void OnCreated()
    {
        foreach (var prefab in tieredSegmentPrefabs) prefab.Object.Active = false;
        HideCoins();
    }

    /// <summary>Creates the wheel's segments. This is possible only once: for another layout, create a new wheel.</summary>
    /// <param name="renderImgOptional">
    /// The image that shows the wheel. If null, the wheel's camera draws directly onto the screen, behind the UI.
    /// </param>
    /// <param name="raycastTarget">A graphic that covers the wheel and receives its touches.</param>
    public void Setup(
        RawImage? renderImgOptional, Graphic? raycastTarget, TieredGachaRewardsSet gachaRewards, TieredGachaDataTO? gachaData,
        int? randomSeedOpt = null)
    {
        if (segments != null) throw new InvalidOperationException("Already drawn.");
        if (image3DRender) image3DRender.SetTargetRawImage(renderImgOptional);
        RewardsSet = gachaRewards;
        gachaDataTO = gachaData;
        uiRaycastTarget = raycastTarget;
        if (tieredSegmentPrefabs.Length == 0 || numSegments <= 0) return;

        randomSetupSeed = randomSeedOpt ?? gachaRewards.displayRandomSeed;
        List<RewardSegmentData> drawn = [];
        var degree = 0f;
        foreach (var field in WheelLayout.Create(gachaRewards, numSegments, randomSetupSeed))
        {
            if (field is { } filled) drawn.Add(Draw(filled.Reward, GetPrefab(filled.Tier), degree));
            degree += DegreesPerSegment;
        }
        segments = [.. drawn];
    }

    RewardWheelSegment GetPrefab(TieredGachaRewardTier tier) => tier == RewardsSet!.uniqueTier ? tieredSegmentPrefabs[0]
        : tieredSegmentPrefabs[Math.Min(Math.Max(0, Array.IndexOf(RewardsSet.repeatableTiers, tier)) + 1, tieredSegmentPrefabs.Length - 1)];

    RewardSegmentData Draw(BaseRewardTemplate reward, RewardWheelSegment prefab, float degree)
    {
        var segment = vantorFactory.InstantiateFromPrefab(prefab, prefab.Object.Parent)!;
        segment.Populate(RewardsSet!, gachaDataTO, reward);
        segment.Object.Active = true;
        segment.Object.LocalAngles = new(0, degree, 0);
        return new() { Reward = reward, Degree = degree, Segment = segment };
    }

    /// <summary>Updates the prizes on the wheel, since the player may have got some of them in the meantime.</summary>
    public void RefreshRewards()
    {
        foreach (var data in segments ?? []) data.Segment.Refresh();
    }

    protected override void OnEnabled()
    {
        rotationSpd /= 2;
        AddInputListener();
    }

    protected override void OnDisabled()
    {
        inputController.RemoveInputListener(this);
        RevertTimeScale();
        standsUntil = 0;
    }

    protected override void OnUpdate()
    {
        if (claiming)
        {
            if (skippable && KeyNavigation.IsHurryAskedFor) Time.Scale = skipSpeed;
        }
        else if (touchedRotation != null) Drag();
        else if (Time.Now >= standsUntil) Idle();
        FilterByFacing();
    }

    void Idle()
    {
        var isTooFast = MathF.Abs(rotationSpd) > MathF.Abs(idealRotation) || MathF.Sign(rotationSpd) != MathF.Sign(idealRotation);
        rotationSpd = Approach(rotationSpd, idealRotation, isTooFast ? rotationSlowDownSpeed : rotationSpeedUpSpeed);
        Turn(Time.Delta * rotationSpd);
    }

    void FilterByFacing()
    {
        if (renderFilterForward.LengthSquared() <= 0.1f || segments == null) return;
        foreach (var data in segments)
            data.Segment.Object.Active = Vector3.Dot(data.Segment.Object.Forward, renderFilterForward) >= renderFilterDot;
    }

    void Turn(float degrees)
    {
        if (rotationRoot) rotationRoot.LocalAngles = rotationRoot.LocalAngles with { Y = rotationRoot.LocalAngles.Y + degrees };
    }

    void TurnTo(float yaw)
    {
        if (rotationRoot) rotationRoot.Rotation = Angles.ToRotation(new(0, yaw, 0));
    }

    static float GetYaw(SceneObject o) => Angles.FromRotation(o.Rotation).Y;
    /// <summary>Moves a value towards another one. The rate is the share of the remaining distance that is covered per second.</summary>
    static float Approach(float from, float to, float rate) => float.Lerp(from, to, Math.Clamp(rate * Time.Delta, 0, 1));

    void Post(AudioTrigger? trigger) => eventBus.Fire(new PostAudioTrigger(trigger));
}
