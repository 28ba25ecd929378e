using Kestrine.Game.Sound;
using Kestrine.Screens.Rewards;

namespace Kestrine.Screens.PrizeWheel;

/// <summary>Shows a segment of the wheel with its reward.</summary>
public sealed class RewardWheelSegment : Component
{
    [Inject] readonly EventBus eventBus = null!;
    [Inject] readonly TieredGachasSystem tieredGachasSystem = null!;

    [Authored] RewardElement rewardElement = null!;
    /// <summary>Visible if the reward can be won only once, and the player already has it.</summary>
    [Authored] SceneObject? claimedGO = null;
    [Authored] float touchCollisionRadius = 0;
    [Authored] ParticleSystem[] landedVfxs = [];
    [Authored] uint landTargetAudioTrigger = 0, landedAudioTrigger = 0;

    TieredGachaRewardsSet gachaRewards = null!;
    TieredGachaDataTO? gachaData;
    /// <summary>
    /// The segment's original reward. If the player already has everything that it gives, a replacement is shown instead.
    /// </summary>
    public BaseRewardTemplate? RewardTemplate { get; private set; }

    public void Populate(TieredGachaRewardsSet gachaRewards, TieredGachaDataTO? gachaData, BaseRewardTemplate rewardTemplate)
    {
        this.gachaRewards = gachaRewards;
        this.gachaData = gachaData;
        RewardTemplate = rewardTemplate;
        Refresh();
    }

    public void Refresh()
    {
        rewardElement.Setup(tieredGachasSystem.FindRewardToShow(gachaRewards, RewardTemplate!));
        UpdateClaimedState();
    }

    public void UpdateClaimedState()
    {
        if (claimedGO && RewardTemplate != null)
            claimedGO.Active = !tieredGachasSystem.UniqueRewardClaimable(gachaRewards, gachaData, RewardTemplate);
    }

    /// <param name="worldPoint">The touched point on the wheel. Its Y is 0.</param>
    public bool IsTouchPositionWithinTouchRadius(Vector3 worldPoint) =>
        Vector3.Distance(rewardElement.Object.Position with { Y = 0 }, worldPoint) < touchCollisionRadius * Object.WorldScale.X;

    /// <summary>Called when the wheel begins to slow down towards this segment.</summary>
    public void ChosenToLand() => Post(landTargetAudioTrigger);

    public void Landed()
    {
        foreach (var effect in landedVfxs) effect.Play();
        Post(landedAudioTrigger);
        UpdateClaimedState();
    }

    void Post(uint sound)
    {
        if (sound != 0) eventBus.Fire(new PostAudioTrigger(Config.AudioConfig.GetAudioTriggerById(sound)));
    }
}
