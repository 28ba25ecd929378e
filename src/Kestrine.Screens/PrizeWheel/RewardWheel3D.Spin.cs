using System.Collections;
using Vantor.Animation;

namespace Kestrine.Screens.PrizeWheel;

// The spin of the wheel. It ends on a reward that the rules have already given to the player.
public sealed partial class RewardWheel3D
{
    /// <summary>At a lower speed than this, in degrees per second, the wheel counts as standing still.</summary>
    const float LowestSpeed = 0.1f;
    /// <summary>
    /// The wheel stops at a random point within this part of a segment's width, so that it doesn't always hit the middle.
    /// </summary>
    const double LandingWidth = 0.75;
    const float CoinsStay = 1, PrizeStays = 3;

    /// <summary>A tap makes the spin faster by this factor.</summary>
    [Authored] float skipSpeed = 3;
    [Authored] float spinSpeed = 0, spinMinSecs = 0, postSpinLandDelaySecs = 0;
    [Authored] ClipPlayer? spinAni = null;
    /// <summary>
    /// The animations for a spin, one of which is chosen at random. The wheel speeds up until the animation's first event, and slows down
    /// after it.
    /// </summary>
    [Authored] Clip[] spinClips = [];
    [Authored] ClipPlayer? cameraAni = null;
    [Authored] Clip? cameraInClip = null, cameraOutClip = null;
    [Authored] ClipPlayer[] spinOnOffAnis = [];
    [Authored] ParticleSystem[] spinStartVfxs = [];
    [Authored] ClipPlayer? coinEnterPrefab = null, coinIntroOutroAni = null;
    [Authored] Clip[] coinEnterClips = [];
    [Authored] float coinSpawnDelaySecs = 0, coinsCountMulti = 1;

    bool claiming, skippable, coinAnimationComplete;
    /// <summary>
    /// The wheel doesn't turn by itself until this time, so that the pointer stays on the prize while the player looks at it.
    /// </summary>
    double standsUntil;

    /// <summary>
    /// Spins the wheel until it lands on the given reward. It stays there until a moment after <see cref="ZoomCamBackOut"/>. Does nothing
    /// during another spin.
    /// </summary>
    /// <param name="skippable">Whether a tap speeds up the spin.</param>
    public IEnumerator SpinToClaim(BaseRewardTemplate rewardTemplate, int ticketsUsed, bool skippable)
    {
        if (claiming || segments is not { Length: > 0 }) yield break;
        claiming = true;
        this.skippable = skippable && skipSpeed > 1;
        ResetActiveTouch();
        try
        {
            var created = (int)DateUtils.ToUnixMs(playerData.ProfileCreationTime);
            Random random = new(unchecked(randomSetupSeed + (gachaDataTO?.totalClaimCount ?? 0) + created));
            yield return ComeToRest(ticketsUsed);
            while (cameraInClip && CameraPlays(cameraOutClip)) yield return null;
            PlayCamera(cameraInClip);
            foreach (var effect in spinStartVfxs) effect.Play();
            foreach (var animation in spinOnOffAnis) PlayOn(animation);

            var clip = spinAni && spinClips.Length > 0 ? spinClips[random.Next(spinClips.Length)] : null;
            if (clip) yield return SpinUp(clip);
            var target = PrepSegmentToSpinTo(random, rewardTemplate);
            var width = LandingWidth * DegreesPerSegment;
            var landing = (float)(random.NextDouble() * width - width / 2) - target.Degree;
            yield return TurnTowards(target);
            TurnTo(landing);
            this.skippable = false;
            target.Segment.ChosenToLand();
            if (clip) yield return SpinDown();

            TurnTo(landing);
            rotationSpd = 0;
            standsUntil = double.PositiveInfinity;
            Time.Scale = 1;
            target.Segment.Landed();
            yield return new WaitSeconds(postSpinLandDelaySecs);
            foreach (var animation in spinOnOffAnis) Play(animation, -1);
            while (CameraPlays(cameraInClip)) yield return null;
        }
        finally
        {
            RevertTimeScale();
            claiming = false;
            this.skippable = false;
        }
    }

    public void ZoomCamBackOut()
    {
        PlayCamera(cameraOutClip);
        standsUntil = Time.Now + PrizeStays;
    }

    public void RevertTimeScale()
    {
        if (claiming) Time.Scale = 1;
    }

    IEnumerator ComeToRest(int ticketsUsed)
    {
        coinAnimationComplete = ticketsUsed < 1;
        if (!coinAnimationComplete) StartRoutine(ShowCoins(Math.Max(1, (int)MathF.Round(coinsCountMulti * ticketsUsed))));
        while (!coinAnimationComplete || MathF.Abs(rotationSpd) > LowestSpeed)
        {
            if (MathF.Abs(rotationSpd) > LowestSpeed)
            {
                rotationSpd = Approach(rotationSpd, 0, 4);
                Turn(Time.Delta * rotationSpd);
            }
            yield return null;
        }
    }

    IEnumerator SpinUp(Clip clip)
    {
        Post(gameConfig.Audio.PrizeWheelSpinUp);
        var pause = clip.Events.Count > 0 ? clip.Events[0].Time : clip.Length / 2;
        spinAni!.Speed = 1;
        spinAni.Play(clip);
        while (Plays(spinAni) && spinAni.ClipTime < pause) yield return null;
        spinAni.Speed = 0;
        spinAni.ClipTime = pause;
    }

    IEnumerator SpinDown()
    {
        Post(gameConfig.Audio.PrizeWheelSpinDown);
        spinAni!.Speed = 1;
        while (Plays(spinAni))
        {
            Time.Scale = Approach(Time.Scale, 1, 0.5f);
            yield return null;
        }
    }

    /// <summary>
    /// Turns the wheel at full speed until the segment reaches the pointer. The remaining degrees are counted down, since the wheel may
    /// skip the exact position between two frames.
    /// </summary>
    IEnumerator TurnTowards(RewardSegmentData target)
    {
        if (spinSpeed == 0 || !rotationRoot) yield break;
        for (var time = 0f; time < spinMinSecs; time += Time.Delta)
        {
            Turn(spinSpeed * Time.Delta);
            yield return null;
        }
        var yaw = GetYaw(target.Segment.Object);
        for (var way = spinSpeed > 0 ? 360 - yaw : yaw; way > 0; way -= MathF.Abs(spinSpeed) * Time.Delta)
        {
            Turn(spinSpeed * Time.Delta);
            yield return null;
        }
    }

    RewardSegmentData PrepSegmentToSpinTo(Random random, BaseRewardTemplate reward)
    {
        var fitting = Array.FindAll(segments!, data => ReferenceEquals(data.Reward, reward));
        if (fitting.Length > 0) return fitting[random.Next(fitting.Length)];
        Logger.WarnWithCode("PrizeWheel", ErrorCodes.TierdGachasSystem_WheelSegementNotFound,
            $"Unable to find the correct segment with reward [{reward}], we'll try make it up.");
        var other = Array.Find(segments!, data => data.Reward.GetType() == reward.GetType()) ?? segments![0];
        other.Reward = reward;
        other.Segment.Populate(RewardsSet!, gachaDataTO, reward);
        return other;
    }

    // Coins

    void HideCoins()
    {
        if (coinEnterPrefab) coinEnterPrefab.Object.Active = false;
        if (coinIntroOutroAni) coinIntroOutroAni.Object.Active = false;
    }

    /// <summary>Shows the tickets for the spin flying onto the wheel as coins, one after another.</summary>
    IEnumerator ShowCoins(int count)
    {
        List<ClipPlayer> coins = [];
        try
        {
            if (!coinEnterPrefab || coinEnterClips.Length == 0) yield break;
            if (coinIntroOutroAni) coinIntroOutroAni.Object.Active = true;
            Play(coinIntroOutroAni, 1);
            Post(gameConfig.Audio.PrizeWheelCoinSpend);

            for (var i = 0; i < count; i++)
            {
                var coin = vantorFactory.InstantiateFromPrefab(coinEnterPrefab, coinEnterPrefab.Object.Parent)!;
                coins.Add(coin);
                coin.Object.Active = true;
                coin.Play(coinEnterClips[i % coinEnterClips.Length]);
                yield return new WaitSeconds(coinSpawnDelaySecs);
            }

            while (coins.Exists(Plays)) yield return null;
            Play(coinIntroOutroAni, -1);
            coinAnimationComplete = true;
            yield return new WaitSeconds(CoinsStay);
        }
        finally
        {
            // This is set even if the routine is stopped. Otherwise the spin would wait for the coins for ever.
            coinAnimationComplete = true;
            foreach (var coin in coins) if (coin) coin.Object.Destroy();
        }
    }

    // Clips

    static bool Plays(ClipPlayer? animation) => animation && animation.IsActiveAndEnabled && animation.IsPlaying;

    static void Play(ClipPlayer? animation, float speed)
    {
        if (!animation) return;
        animation.Speed = speed;
        animation.Play();
    }

    /// <summary>
    /// Plays an animation forwards from its current position, since it may still be playing backwards after the last spin.
    /// </summary>
    static void PlayOn(ClipPlayer animation)
    {
        var time = animation.ClipTime;
        Play(animation, 1);
        animation.ClipTime = time;
    }

    /// <summary>
    /// Whether the camera's current animation is the given clip. It isn't enough that the camera plays some clip, since one of the clips
    /// may repeat for ever.
    /// </summary>
    bool CameraPlays(Clip? clip) => clip && Plays(cameraAni) && cameraAni!.Current == clip;

    void PlayCamera(Clip? clip)
    {
        if (cameraAni && clip) cameraAni.Play(clip);
    }
}
