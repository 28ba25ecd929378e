using Kestrine.Game.Sound;
using Vantor.Animation;

namespace Kestrine.Screens.PrizeWheel;

/// <summary>Plays a tick for each segment that passes the pointer, and tells the sound engine how fast the wheel turns.</summary>
public sealed class RewardWheelSpinMonitor : Component
{
    readonly record struct WheelUpdateData(float RotationBefore, float RotationAfter, float Duration);

    /// <summary>The number of recent frames from which the speed and the direction are calculated.</summary>
    const int MAX_WHEEL_UPDATES = 3;

    [Inject] readonly EventBus eventBus = null!;
    [Inject] readonly GameConfig gameConfig = null!;

    [Authored] SceneObject? spinner = null;
    [Authored] RewardWheel3D? rewardWheel3D = null;
    [Authored] uint segmentChangeAudioTriggerId = 0;
    /// <summary>Played when a segment passes the pointer.</summary>
    [Authored] ClipPlayer? pointer = null;
    [Authored] float MaxRotationRTPC = 100;
    /// <summary>Above this speed, in degrees per second, the wheel's sound no longer changes.</summary>
    [Authored] float MaxRotationToConvertToRTPC = 800;

    readonly List<WheelUpdateData> wheelUpdates = new(MAX_WHEEL_UPDATES + 1);
    float previousWheelRotation;
    int lastSegmentIndex = -1;

    /// <summary>
    /// The wheel's rotation plus half a segment. With this offset, the tick sounds where two segments meet, and not in the middle of one.
    /// </summary>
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

    /// <summary>
    /// Returns the speed in degrees per second. When the rotation passes 0, it seems to jump back, so that frame is ignored.
    /// </summary>
    float GetSpeed()
    {
        var balance = wheelUpdates.Sum(static update => update.RotationAfter > update.RotationBefore ? 1 : -1);
        var direction = balance >= 0 ? 1 : -1;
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
