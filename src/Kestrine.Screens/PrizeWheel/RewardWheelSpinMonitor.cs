using Kestrine.Game.Sound;
using Vantor.Animation;

namespace Kestrine.Screens.PrizeWheel;

/// <summary>Makes the wheel heard: a tick for each field that passes, and its speed for the sound engine.</summary>
public sealed class RewardWheelSpinMonitor : Component
{
    readonly record struct WheelUpdateData(float RotationBefore, float RotationAfter, float Duration);

    /// <summary>What the speed and the direction are taken from.</summary>
    const int MAX_WHEEL_UPDATES = 3;

    [Inject] readonly EventBus eventBus = null!;
    [Inject] readonly GameConfig gameConfig = null!;

    [Authored] SceneObject? spinner = null;
    [Authored] RewardWheel3D? rewardWheel3D = null;
    [Authored] uint segmentChangeAudioTriggerId = 0;
    /// <summary>Every field knocks against it.</summary>
    [Authored] ClipPlayer? pointer = null;
    [Authored] float MaxRotationRTPC = 100;
    /// <summary>Degrees a second; faster sounds the same.</summary>
    [Authored] float MaxRotationToConvertToRTPC = 800;

    readonly List<WheelUpdateData> wheelUpdates = new(MAX_WHEEL_UPDATES + 1);
    float previousWheelRotation;
    int lastSegmentIndex = -1;

    /// <summary>Fields begin half of their width before their middle.</summary>
    float WheelRotation =>
        spinner && rewardWheel3D ? (Angles.FromRotation(spinner.Rotation).Y + rewardWheel3D.DegreesPerSegment / 2) % 360 : 0;

    protected override void OnStarted() => previousWheelRotation = WheelRotation;

    protected override void OnUpdate()
    {
        if (!spinner || !rewardWheel3D) return;
        var rotation = WheelRotation;
        wheelUpdates.Add(new(previousWheelRotation, rotation, Time.Delta));
        if (wheelUpdates.Count > MAX_WHEEL_UPDATES) wheelUpdates.RemoveAt(0);
        previousWheelRotation = rotation;
        if (gameConfig.Audio.PrizeWheelSpinSpeed is { } parameter)
            eventBus.Fire(new PostAudioRTPC(
                parameter, MaxRotationRTPC * Math.Min(MaxRotationToConvertToRTPC, GetSpeed()) / MaxRotationToConvertToRTPC));
        Tick((int)(rotation / rewardWheel3D.DegreesPerSegment));
    }

    /// <summary>Frames that pass 0 look like steps back, and don't count.</summary>
    float GetSpeed()
    {
        var direction = wheelUpdates.Sum(static update => update.RotationAfter > update.RotationBefore ? 1 : -1) >= 0 ? 1 : -1;
        return wheelUpdates.Where(update => update.Duration > 0 && (update.RotationAfter - update.RotationBefore) * direction >= 0)
            .Select(static update => MathF.Abs(update.RotationAfter - update.RotationBefore) / update.Duration).DefaultIfEmpty().Average();
    }

    void Tick(int segment)
    {
        if (segment == lastSegmentIndex) return;
        var isFirst = lastSegmentIndex == -1;
        lastSegmentIndex = segment;
        if (isFirst) return;
        if (segmentChangeAudioTriggerId != 0)
            eventBus.Fire(new PostAudioTrigger(Config.AudioConfig.GetAudioTriggerById(segmentChangeAudioTriggerId)));
        if (pointer) pointer.Play();
    }
}
